#pragma once

#include <string>
#include <string_view>

#include "client/ui/ButtonsDialogContent.h"

namespace zandrel {

/// Says several things, each beside a mark of its own.
class BulletedDialogContent final : public ButtonsDialogContent {
public:
    static const Template LOOK;

    /// Each line of the text says one; a "- " before it is not shown.
    void Initialize(std::string_view bulletText, std::vector<ButtonData> buttonDatas,
                    std::function<void()> onCancel = {});
    void AddBullet(std::string_view text);

    SceneObject* bulletParent = nullptr;
};

}  // namespace zandrel
