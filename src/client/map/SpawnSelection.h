#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "engine/scene/Vector2.h"
#include "engine/ui/PointerListener.h"

namespace zandrel {

class FigureImage;
class Image;
class MapView;
class SceneObject;
class Text;

/// Before a match: the player taps the map where to start, and sees where the others will.
class SpawnSelection final : public ClientManagerBehaviour, public PointerListener {
public:
    void OnCreated() override;
    void OnFrame() override;
    void OnPointerClick(PointerEvent& event) override;

private:
    void Build();
    void BuildPanel();
    void Refresh();
    void Open();
    /// Panel and map side by side, as large as the screen allows.
    void Arrange();
    void ShowTimeLeft();
    /// Asks the server for the nearest place where a player can stand.
    void Choose(Vector2 place);

    // Set by `Build`.
    SceneObject* panel = nullptr;
    SceneObject* mapFrame = nullptr;
    MapView* view = nullptr;
    Image* land = nullptr;
    FigureImage* guardian = nullptr;
    Image* modeIcon = nullptr;
    Text* modeName = nullptr;
    Text* mapName = nullptr;
    Text* timeLeft = nullptr;
    SceneObject* prompt = nullptr;

    Vector2 arrangedFor;  // the size of the screen
    int secondsShown = -1;
    Subscription stateChanges;
};

}  // namespace zandrel
