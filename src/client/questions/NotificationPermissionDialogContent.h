#pragma once

#include <functional>

#include "client/ui/DialogContent.h"

namespace zandrel {

/// Asks whether the game may send messages to the device, before the device itself asks.
class NotificationPermissionDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    void OnCreated() override;
    void YesPressed();
    void OnClose(bool isCancel) override;

    std::function<void()> OnOkayPressed;
};

}  // namespace zandrel
