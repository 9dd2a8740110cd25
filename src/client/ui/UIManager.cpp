#include "client/ui/UIManager.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/app/SafeArea.h"
#include "client/app/ScreenManager.h"
#include "client/ui/FormField.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"

namespace zandrel {

namespace {

/// Whatever fills the screen ends where the keyboard of a phone begins.
class EndsAboveKeyboard final : public ClientManagerBehaviour {
public:
    void OnLateFrame() override {
        const float hidden = FieldAboveKeyboard(object) ? object.Parent()->Rect().Height() / 2 : 0;
        if (std::exchange(lastHidden, hidden) != hidden) object.Rect().SetOffsetMin({0, hidden});
    }

private:
    float lastHidden = 0;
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
    Layer(ScreenLayer::PANELS).Add<EndsAboveKeyboard>();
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
