#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class FigureImage;
class Image;
class LumoLocalizedText;
class Text;
enum class UIState;

/// The way into a match: somebody walks to the arena, and there is something to learn meanwhile.
class LoadingPanelController final : public ClientManagerBehaviour {
public:
    /// A match on this machine is there at once. Nobody could read so fast.
    static constexpr float SHORTEST_SECONDS = 1.6F;

    void OnCreated() override;
    void OnFrame() override;

private:
    void Build();
    void Show();
    void Hide();
    bool IsAwaited() const;
    void ShowNextTip();

    // Laid out by `Build`.
    SceneObject* scenery = nullptr;
    FigureImage* guardian = nullptr;
    Image* thing = nullptr;  // in the guardian's place
    Text* tipText = nullptr;
    LumoLocalizedText* stateText = nullptr;
    Text* modeTitle = nullptr;
    Image* modeIcon = nullptr;

    std::size_t tipIndex = 0;
    float shownFor = 0;
    Subscription interfaceStates;
    Subscription overlayStates;
};

}  // namespace zandrel
