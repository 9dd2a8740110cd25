/*
 * Shows the goal light, its trail and the swinging arrows of a lesson, and answers where the
 * player is to look. `ShowGoal` and `ShowEnemy` create the pictures as children of this object and
 * keep plain pointers to them, which `OnFrame` uses to place them. The children and those pointers
 * have to go together, which is what `Clear` does. It also takes back the positions given to the
 * `TeammateIndicatorManager`.
 */
#include "client/tutorial/TutorialMarks.h"

#include <algorithm>
#include <cmath>

#include "client/app/GameManager.h"
#include "client/arena/TileMapManager.h"
#include "client/hud/TeammateIndicatorManager.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/player/PlayerHandler.h"
#include "client/tutorial/TutorialManager.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Style.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr float ABOVE = 1.7F;  // cells

SpriteRenderer& AddPicture(SceneObject& parent, const char* name, const char* layer) {
    auto& picture = parent.Child(name).Add<SpriteRenderer>(name);
    picture.SetLayer(layer);
    return picture;
}

/// On the ground, but over a closed roof, under which nobody would see it.
void PlaceOnGround(const GameManager& hub, SpriteRenderer& picture, Vector2 place) {
    picture.transform.SetPosition({place.x, place.y, 0});
    // Chosen anew on each call, so a roof that opens or closes moves the picture to the other
    // layer with the next frame.
    picture.SetLayer(hub.tileMapManager->IsUnderClosedRoof(place) ? "Projectiles" : "Decorations");
}

}  // namespace

void TutorialMarks::PointThere(Vector2 place) const {
    gameManager.object.FindBelow<TeammateIndicatorManager>()->AddTutorialPosition(place);
}

void TutorialMarks::AddArrow(Vector2 place) {
    SpriteRenderer& arrow = AddPicture(object, "arrows/arrow", "Projectiles");
    arrow.color = style::MARK;
    arrow.transform.SetLocalRotation(-90);
    // The place is kept without the lift. `OnFrame` adds the lift to it afresh, so the swing does
    // not add up.
    arrows.push_back({&arrow.object, place});
}

// Replaces what was shown before, whereas `ShowEnemy` adds to it.
void TutorialMarks::ShowGoal(Vector2 place, bool showArrowOffscreen) {
    constexpr int STEPS = 6;
    Clear();
    goal = &AddPicture(object, "effects/goal", "Decorations");
    goal->SetOrder(-2);  // below a chest that was opened
    goal->transform.SetPosition({place.x, place.y, 0});
    AddArrow(place);
    // The chevrons get their places in `ShowTrail`. The last of the six lies 1 + 5 * 0.85 = 5.25
    // cells from the player, so a trail to a farther goal ends on the way.
    for (int step = 0; step < STEPS; ++step)
        trail.push_back(&AddPicture(object, "arrows/chevron", "Decorations"));
    if (showArrowOffscreen) PointThere(place);
}

void TutorialMarks::ShowEnemy(Vector2 place, bool staysThere) {
    if (staysThere) AddArrow(place);
    PointThere(place);
}

void TutorialMarks::Clear() {
    object.DestroyChildren();
    goal = nullptr;
    arrows.clear();
    trail.clear();
    gameManager.object.FindBelow<TeammateIndicatorManager>()->ClearTutorialPositions();
}

std::optional<Vector2> TutorialMarks::Spot() const {
    if (!gameManager.tutorialManager->IsTutorialActive()) return std::nullopt;
    return arrows.empty() ? NearestEnemy() : std::optional(arrows.back().place);
}

std::optional<Vector2> TutorialMarks::NearestEnemy() const {
    const PlayerHandler* own = gameManager.localPlayer;
    if (!own || !own->PhysicsComponent()) return std::nullopt;
    const GameData& data = *Shared().gameData;
    const Vector2 from = own->Position();
    std::optional<Vector2> nearest;
    for (const auto& [id, body] : gameManager.clientPhysicsComponents) {
        const bool canFight = data.IsPlayerType(body->objectType) || data.IsAIObjectType(body->objectType);
        const int team = body->GetTeamID();
        // A body without a team counts as an opponent, even for a player without one. That is why
        // the player's own body has to be excluded separately below: at distance 0 it would win.
        const bool isOther = team == SharedGameManager::NO_TEAM_ID || team != own->PhysicsComponent()->GetTeamID();
        if (body == own->PhysicsComponent() || !canFight || !isOther) continue;
        const Vector2 place = body->transform.Position().Flat();
        if (!nearest || (place - from).Length() < (*nearest - from).Length()) nearest = place;
    }
    return nearest;
}

void TutorialMarks::OnFrame() {
    constexpr float SWING = 0.16F;  // cells
    constexpr float SPEED = 5;
    // Swings between 1.54 and 1.86 cells above the place.
    const float lift = ABOVE + SWING * std::sin(static_cast<float>(scene.time.now) * SPEED);
    for (const Arrow& arrow : arrows)
        arrow.object->transform.SetPosition({arrow.place.x, arrow.place.y + lift, 0});
    if (!goal) return;
    // The place stays the same; only the layer may change.
    PlaceOnGround(gameManager, *goal, goal->transform.Position().Flat());
    ShowTrail();
}

/// Chevrons from the player to the light, over which a wave runs.
void TutorialMarks::ShowTrail() {
    constexpr float FIRST = 1;  // from the player
    constexpr float GAP = 0.85F;
    constexpr float RADIUS = 1.2F;  // of the light
    constexpr float SCALE = 0.55F;
    if (!gameManager.localPlayer) return;
    const Vector2 from = gameManager.localPlayer->Position();
    const Vector2 way = goal->transform.Position().Flat() - from;
    for (std::size_t step = 0; step < trail.size(); ++step) {
        SpriteRenderer& chevron = *trail[step];
        const float distance = FIRST + GAP * static_cast<float>(step);
        // Each chevron is one radian behind the one before it, so the wave runs away from the
        // player.
        const float wave = std::sin(static_cast<float>(scene.time.now) * 6 - static_cast<float>(step));
        PlaceOnGround(gameManager, chevron, from + way.Normalized() * distance);
        chevron.transform.SetRight(way);
        chevron.transform.SetLocalScale(SCALE);
        // Hidden once it would reach the light. With the goal 4 cells away the limit is 2.8: the
        // chevrons at 1, 1.85 and 2.7 show, those from 3.55 on do not.
        chevron.color.a = distance < way.Length() - RADIUS ? 0.6F + 0.35F * wave : 0;
    }
}

}  // namespace zandrel
