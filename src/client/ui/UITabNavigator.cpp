/*
 * Puts a form's order into the interface's shared tab order while the component is enabled, and
 * turns Enter into a click on the form's button.
 */
#include "client/ui/UITabNavigator.h"

#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Navigation.h"

namespace zandrel {

void UITabNavigator::SetupSelectables(const std::vector<Control*>& ordered, Button* pressedByEnter) {
    orderedSelectables.assign(ordered.begin(), ordered.end());
    buttonForEnter = pressedByEnter;
    if (IsActive()) OnEnabled();
}

void UITabNavigator::OnEnabled() {
    scene.System<Interface>().tabOrder = orderedSelectables;
}

void UITabNavigator::OnFrame() {
    auto& interface = scene.System<Interface>();
    if (!scene.input.WentDown("Submit") || dynamic_cast<Button*>(interface.Focus())) return;
    if (!buttonForEnter || !IsReachable(interface, *buttonForEnter)) return;
    // The focus moves before the click, so that whatever the click itself focuses keeps the focus.
    if (!orderedSelectables.empty()) interface.SetFocus(orderedSelectables.back().Get());
    buttonForEnter->Click();
}

void UITabNavigator::OnDisabled() {
    auto& order = scene.System<Interface>().tabOrder;
    // Another navigator may have replaced the shared order since then, and its order has to stay.
    if (order == orderedSelectables) order.clear();
}

}  // namespace zandrel
