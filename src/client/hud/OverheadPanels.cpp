/*
 * Keeps a panel for each tracked object that moves and a bar for buildings that need one, in two
 * maps keyed by the owner's SceneObject. Signals from the object manager create, refresh and
 * remove them, and network events bring in player names. All of them lie on one world canvas,
 * which OnLateFrame scales to the HUD before it spreads out names that would overlap. An entry is
 * filled as soon as it is inserted, so code that walks the maps uses the pointers unchecked.
 */
#include "client/hud/OverheadPanels.h"

#include <algorithm>
#include <vector>

#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/hud/HealthBar.h"
#include "client/hud/MovingObjectUI.h"
#include "client/objects/BuildableBehavior.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/Scaveno.h"
#include "client/player/ClientMovingObjectHandler.h"
#include "client/ui/Bar.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "protocol/Events.h"

namespace zandrel {

void OverheadPanels::OnCreated() {
    auto& canvas = object.Add<Canvas>(Canvas::Place::WORLD);
    canvas.catchesPointer = false;
    canvas.SetLayer("Interface");
    canvas.SetOrder(-1);

    ClientObjectManager& objects = *gameManager.objectManager;
    objects.TrackingStarted.Add([this](SceneObject& tracked, ObjectType) { OnTrackingStarted(tracked); });
    objects.TrackingStopped.Add([this](SceneObject& tracked) { OnTrackingStopped(tracked); });
    objects.BuildingChanged.Add([this](BuildableBehavior& building) { OnBuildingChanged(building); });
    gameManager.networkManager->EventApplied.Add([this](const UpdateEvent& event) { OnEventApplied(event); });
    // What panels and bars show can depend on whom the camera's player follows, so all existing
    // ones are refreshed at once.
    gameManager.PlayerToFollowChangedEvent.Add([this] {
        for (const auto& [owner, panel] : panels)
            panel->UpdateTeamName();
        for (const auto& [owner, bar] : bars)
            bar->UpdateVisuals();
    });
}

// The screen's own canvas tells how large a unit is in the world.
void OverheadPanels::OnLateFrame() {
    constexpr float LARGER_ON_PHONES = 1.15F;
    // If one HUD unit measures 0.01 in the world, this canvas gets a scale of 0.01, or 0.0115 on a
    // small screen.
    const float unit = gameManager.uiManager->Layer(ScreenLayer::HUD).transform.Scale().y;
    const float scale = gameManager.screenManager->IsScreenSmall() ? unit * LARGER_ON_PHONES : unit;
    if (transform.LocalScale().y != scale) transform.SetLocalScale(scale);
    // Comes after the scaling, because it divides world positions by the scale of this canvas.
    KeepNamesApart();
}

/// Of fighters who stand side by side, whoever came later into the match has the name above the other's. No name lies
/// behind somebody's health either.
void OverheadPanels::KeepNamesApart() {
    std::vector<MovingObjectUI*> named;
    std::vector<Rectangle> placed;
    // World position in panel units, so that it can be compared with text and bar sizes. It stands
    // for the upper edge of the health bar: the real offset of 24 is the same for all panels and
    // is left out throughout.
    const auto footOf = [this](const MovingObjectUI& panel) {
        return panel.transform.Position().Flat() / transform.Scale().y;
    };
    // A first pass collects the bars of all named panels, so that a name also avoids the bars of
    // players who come later in the list. Panels that show no name contribute no bar.
    for (const auto& [id, player] : gameManager.allPlayersObjectIds) {
        MovingObjectUI* panel = FindPanel(id);
        if (!panel || !panel->ShowsName()) continue;
        named.push_back(panel);
        const Vector2 foot = footOf(*panel);
        const Vector2 bar = panel->health->rect.Size();
        placed.push_back({foot.x - bar.x / 2, foot.y - bar.y, bar.x, bar.y});
    }
    for (MovingObjectUI* panel : named) {
        const Vector2 foot = footOf(*panel);
        const Text& text = *panel->playerNameText;
        const float line = text.object.Rect().Height();
        // The level, when shown, takes a second line in the same column, so both are kept clear
        // together.
        const float height = panel->levelText->object.IsActive() ? 2 * line : line;
        Rectangle name{foot.x - text.PreferredWidth() / 2, foot.y, text.PreferredWidth(), height};
        const auto covers = [&name](const Rectangle& other) { return name.Overlaps(other); };
        // Each hit raises the name to the top of what it overlapped, and the search restarts,
        // since the new place may be taken too. It ends because the name only rises, provided that
        // Overlaps does not count touching edges. Two fighters on one spot with lines of 18: the
        // first name takes 0 to 18, the second moves from 0 to 18 and is lifted by 18.
        for (auto other = placed.begin(); (other = std::ranges::find_if(placed, covers)) != placed.end();)
            name.y = other->y + other->height;
        // Computed afresh from the foot on each frame, so a name sinks back to 0 once its
        // neighbour has left.
        panel->LiftName(name.y - foot.y);
        placed.push_back(name);
    }
}

SceneObject& OverheadPanels::Spawn(const Template& look) {
    return gameManager.scaveno->Spawn(look, {}, 0, {}, &object);
}

// --- Who comes and goes ---------------------------------------------------------------------------------------------

void OverheadPanels::OnTrackingStarted(SceneObject& tracked) {
    auto* moving = tracked.Find<ClientMovingObjectHandler>();
    if (!moving) return;
    // A reference into the map: a new owner gets a null entry that is filled right away, while an
    // owner already known keeps its panel and only has the target set again.
    MovingObjectUI*& panel = panels[&tracked];
    if (!panel) panel = Spawn(MovingObjectUI::LOOK).Find<MovingObjectUI>();
    panel->SetTarget(*moving);
}

void OverheadPanels::OnTrackingStopped(SceneObject& tracked) {
    if (const auto found = panels.find(&tracked); found != panels.end()) {
        // Despawned before the erase, which invalidates `found`.
        gameManager.scaveno->Despawn(&found->second->object);
        panels.erase(found);
    }
    if (const auto found = bars.find(&tracked); found != bars.end()) {
        gameManager.scaveno->Despawn(&found->second->object);
        bars.erase(found);
    }
}

// An unknown ID and an object without a panel both give null, so callers must check.
MovingObjectUI* OverheadPanels::FindPanel(int serverID) const {
    const Ref<SceneObject>* owner = gameManager.allGameObjects.Find(serverID);
    const auto found = owner ? panels.find(owner->Get()) : panels.end();
    return found == panels.end() ? nullptr : found->second;
}

HealthBar* OverheadPanels::GetBar(BuildableBehavior& building) {
    // Asked before the map is touched, or `bars` would gain an entry without a bar.
    if (!building.ShowsHealthBar()) return nullptr;
    HealthBar*& bar = bars[&building.object];
    if (!bar) {
        bar = Spawn(HealthBar::LOOK).Find<HealthBar>();
        bar->SetTarget(building);
    }
    return bar;
}

const SceneObject* OverheadPanels::FindOffering(Vector2 place) const {
    // The map has no fixed order, so where several bars match, any of them may be the one
    // returned.
    const auto found = std::ranges::find_if(bars, [place](const auto& each) { return each.second->IsActionAt(place); });
    return found == bars.end() ? nullptr : found->first;
}

/// Most of what stands is never hit or improved, and needs none.
void OverheadPanels::OnBuildingChanged(BuildableBehavior& building) {
    const auto& numbers = building.object.Get<ClientObjectNetworkHandler>();
    // A bar once made stays until tracking stops, even if health is full again. Without one, full
    // health at level 1 makes none, while 99 of 100 or level 2 does.
    if (const auto found = bars.find(&building.object); found != bars.end()) {
        found->second->UpdateVisuals();
    } else if (numbers.GetStatistic(StatisticType::HEALTH) != building.MaxHealth() || numbers.GetMetaLevel() > 1) {
        GetBar(building);
    }
}

// --- What the server tells of them ----------------------------------------------------------------------------------

void OverheadPanels::OnEventApplied(const UpdateEvent& event) {
    // Names may arrive for players who have no panel at the moment; those are passed over.
    if (const auto* data = event.As<SharedPlayerDataEvent>()) {
        MovingObjectUI* panel = FindPanel(data->serverObjectID);
        if (panel) panel->SetPlayerNameText(gameManager.GetPlayerNameFromID(data->serverObjectID));
    }
}

}  // namespace zandrel
