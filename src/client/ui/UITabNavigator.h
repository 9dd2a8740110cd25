#pragma once

#include <vector>

#include "core/Ref.h"
#include "engine/scene/Component.h"

namespace zandrel {

class Button;
class Control;

/// Leads the Tab key through a form in an order of its own while the form is there, and lets Enter select the last one
/// of that order and press the form's button:
///
///     content.Add<UITabNavigator>().SetupSelectables({&email, &password, &signIn.button}, &signIn.button);
///
/// Without one, Tab goes through everything on the screen as it is laid out.
class UITabNavigator final : public Component {
public:
    /// `pressedByEnter` may be none. Another button that has the focus is pressed instead.
    void SetupSelectables(const std::vector<Control*>& ordered, Button* pressedByEnter = nullptr);

    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    std::vector<Ref<Control>> orderedSelectables;
    Ref<Button> buttonForEnter;
};

}  // namespace zandrel
