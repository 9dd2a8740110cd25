#pragma once

#include <memory>
#include <string>

#include "client/app/ClientManager.h"
#include "client/map/MinimapObjectTracker.h"
#include "client/map/SpawnPins.h"
#include "client/map/ViewerOnMap.h"
#include "client/map/ZoneOnMap.h"
#include "client/ui/UIState.h"
#include "core/Signal.h"

namespace zandrel {

class ArenaPicture;
struct ChangePlayerStateEvent;

/// What the maps of a match show, and which of them is seen: a small one in the corner, a large one in the middle, or
/// none but a button. Small screens have no room for the small one.
class MinimapManager final : public ClientManagerBehaviour {
public:
    enum class Size { HIDDEN, SMALL, LARGE };

    MinimapManager();

    /// Once a map lies, and when much of it has changed.
    void PrepareBoxMinimap();
    /// Nothing of the last match is left.
    void ResetState();

    void ShowMiniMap();
    void HideMinimap() { SetSize(Size::HIDDEN); }
    /// What the key, the button and a click on a map do: nothing, the small one, the large one, nothing.
    void CycleMinimapMode();
    Size GetSize() const { return size; }
    Signal<> SizeChanged;

    /// Who is out still has a map to watch the others with.
    static bool HasMap(UIState state) { return state == UIState::PLAYING || state == UIState::DEATH; }
    bool GetMinimapVisible() const;
    bool IsMinimapExpanded() const { return size == Size::LARGE; }
    bool IsInSpawnSelectionMode() const;
    Signal<bool> MinimapVisibilityChangedEvent;

    /// Nothing is left to do then: `spawnPins` moves everybody's pins.
    void LocalPlayerSpawnChanged(const ChangePlayerStateEvent& /*event*/) {}

    /// How players call the map of that file.
    std::string GetLocalizedMapName(const std::string& fileName) const;

    /// What of the arena lies in the middle of the small map.
    Vector2 PlaceOfViewer() const;

    ArenaPicture& arenaPicture;
    ZoneOnMap zone;
    ViewerOnMap viewer;
    MinimapObjectTracker objectTracker;
    SpawnPins spawnPins;

    void OnFrame() override;

private:
    void SetSize(Size newSize);

    Size size = Size::HIDDEN;
    bool waitsForRoom = false;  // nothing but the size of the window hides the small one
    bool wasVisible = false;
    Subscription toggles;
    Subscription featureChanges;
    Subscription sizes;  // of the screen
    Subscription matchEvents;
};

}  // namespace zandrel
