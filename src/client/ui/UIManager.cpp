/*
 * Sets up the layers of the interface and keeps the two states that say what is on screen.
 * OnCreated makes the layers and registers the canvas as the main one. ChangeUIState and
 * ChangeOverlayState store the new state before they raise their event, so listeners already find
 * it in place. On the way to a screen around a match, KeepPicture first lays a picture of the old
 * screen on top and fades it out over the new one.
 */
#include "client/ui/UIManager.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "accounts/CustomMetricsManager.h"
#include "client/app/GameManager.h"
#include "client/app/PerformanceManager.h"
#include "client/app/SafeArea.h"
#include "client/app/ScreenManager.h"
#include "client/ui/FormField.h"
#include "core/LoggerBase.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Texture.h"
#include "engine/draw/View.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RawImage.h"

namespace zandrel {

namespace {

/// Whatever fills the screen ends where the keyboard of a phone begins.
class EndsAboveKeyboard final : public ClientManagerBehaviour {
public:
    void OnLateFrame() override {
        // While a field needs it, the lower half of the parent is given up, whatever the
        // keyboard's real height: 360 of 720. The offset is written only when that changes.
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
        // The backdrop alone gets no safe area, so that it reaches the very edges of the screen.
        if (index != static_cast<std::size_t>(ScreenLayer::BACKDROP)) layer.Add<SafeArea>(*gameManager.screenManager);
        layers[index] = &layer;
    }
    // Comes after the loop, which creates the layers.
    Layer(ScreenLayer::PANELS).Add<EndsAboveKeyboard>();
    gameManager.screenManager->SetMainCanvas(canvas);
}

void UIManager::KeepPicture() {
    constexpr float SECONDS = 0.2F;
    const PerformanceManager* quality = gameManager.performanceManager;
    // Without a renderer, or with dialog animations off, the screens change at once.
    if (!scene.renderer || !quality || !quality->IsLobbyFeatureEnabled(LobbyFeature::DIALOG_ANIMATIONS)) return;
    // One picture a frame is enough: a second change in the same frame would stack another over
    // it.
    if (std::exchange(lastPicture, scene.time.frame) == scene.time.frame) return;
    const std::shared_ptr<Texture> picture = Texture::MakeTarget(scene.screen.width, scene.screen.height);
    std::vector<View> views = scene.Paint();
    // Views with a target of their own do not go to the screen. The others are turned to the
    // picture instead.
    std::erase_if(views, [](const View& view) { return view.target != nullptr; });
    for (View& view : views)
        view.target = picture;
    Guard(Log(), "UIManager.KeepPicture", [&] { scene.renderer->Draw(views); });
    // Made after the layers, so it covers them. It takes no touches, which reach the new screen
    // during the fade, and it destroys itself at the end.
    SceneObject& before = object.Child("Before");
    before.Rect().Stretch();
    auto& shown = before.Add<RawImage>(picture);
    shown.catchesPointer = false;
    FadeTo(shown, 0, SECONDS).SetEase(Ease::OUT_QUAD).OnComplete([&before] { before.Destroy(); });
}

/// Within a match, all that changes lies over the same arena.
void UIManager::ChangeUIState(UIState newState) {
    constexpr std::array AROUND_MATCHES{UIState::LOBBY, UIState::CONNECTING, UIState::ENDING_SCREEN,
                                        UIState::FAILED_TO_CONNECT};
    // Must come before the event, whose listeners may change what is shown; afterwards the picture
    // would hold the new screen.
    if (newState != uiState && std::ranges::find(AROUND_MATCHES, newState) != AROUND_MATCHES.end()) KeepPicture();
    const UIState before = std::exchange(uiState, newState);
    // The flag is touched only on the way to the lobby, so the first arrival there is logged and
    // later ones are not.
    if (newState == UIState::LOBBY && !std::exchange(hasShownLobby, true))
        gameManager.customMetricsManager->LogEvent("loading/lobby_loaded");
    UIStateChangedEvent.Raise(before, newState);
}

void UIManager::ChangeOverlayState(OverlayState newState) {
    // Setting the same overlay again raises nothing, unlike ChangeUIState, which raises its event
    // even then.
    if (newState == overlayState) return;
    overlayState = newState;
    OverlayStateChangedEvent.Raise(newState);
}

}  // namespace zandrel
