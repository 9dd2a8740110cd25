#pragma once

#include "client/ui/DialogContent.h"

namespace zandrel {

/// Says what key doublers are good for when some have come.
class KeyDoublerDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    void Initialize(int count) const;

    SceneObject* goods = nullptr;
    Text* total = nullptr;
};

}  // namespace zandrel
