#include "client/ui/UIManager.h"

#include <algorithm>
#include <utility>

#include "client/app/GameManager.h"
#include "client/app/SafeArea.h"
#include "client/app/ScreenManager.h"
#include "client/controls/InputManager.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Style.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

/// The keyboard of a phone covers the lower half of its screen: whoever writes there sees the field above it, with what
/// stands around.
class AboveKeyboard final : public ClientManagerBehaviour {
public:
    void OnLateFrame() override {
        const float shift = FindShift();
        if (std::exchange(lastShift, shift) != shift) object.Rect().SetShift({0, shift});
    }

private:
    float FindShift() const {
        const Control* focus = scene.System<Interface>().Focus();
        const bool writes = dynamic_cast<const TextField*>(focus) && focus->object.IsBelow(object);
        if (!writes || !gameManager.screenManager->IsScreenSmall() || !gameManager.inputManager->PlaysByTouch())
            return 0;
        const Vector2 corner = focus->transform.ToWorld(focus->rect.Area().Min());
        const float free = object.transform.ToLocal(corner).y - object.Rect().Area().Centre().y;
        return std::max(0.0F, style::GAP - free);
    }

    float lastShift = 0;
};

}  // namespace

void UIManager::OnCreated() {
    auto& canvas = object.Add<Canvas>();
    canvas.SetLayer("Interface");
    for (std::size_t index = 0; index < layers.size(); ++index) {
        SceneObject& layer = object.Child("Layer");
        layer.Rect().Stretch();
        if (index != static_cast<std::size_t>(ScreenLayer::BACKDROP)) layer.Add<SafeArea>(*gameManager.screenManager);
        layers[index] = &layer;
    }
    for (const ScreenLayer writtenOn : {ScreenLayer::PANELS, ScreenLayer::DIALOGS})
        Layer(writtenOn).Add<AboveKeyboard>();
    gameManager.screenManager->SetMainCanvas(canvas);
}

void UIManager::ChangeUIState(UIState newState) {
    const UIState before = std::exchange(uiState, newState);
    UIStateChangedEvent.Raise(before, newState);
}

void UIManager::ChangeOverlayState(OverlayState newState) {
    if (newState == overlayState) return;
    overlayState = newState;
    OverlayStateChangedEvent.Raise(newState);
}

}  // namespace zandrel
