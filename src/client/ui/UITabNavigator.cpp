#include "client/ui/UITabNavigator.h"

#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"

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
    if (scene.input.WentDown("Submit") && buttonForEnter && !dynamic_cast<Button*>(scene.System<Interface>().Focus())) {
        buttonForEnter->Click();
    }
}

void UITabNavigator::OnDisabled() {
    auto& order = scene.System<Interface>().tabOrder;
    if (order == orderedSelectables) order.clear();
}

}  // namespace zandrel
