/*
 * Draws dots for where the client shows each player and where the server has told them to be, now
 * and before. PlayerMarks holds one PlayerDebug per player id; each frame it gives back those
 * whose player is gone, fetches missing ones and lets them follow. The marks are recycled, so
 * their trail has to be emptied between uses.
 */
#include "client/developer/PlayerDebug.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/Scaveno.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

namespace {

SceneObject& AddDot(SceneObject& parent, const char* name, const Color& color, float size) {
    SceneObject& dot = parent.Child(name);
    auto& picture = dot.Add<SpriteRenderer>("interface/disc");
    picture.color = color;
    picture.size = Vector2{size, size};
    picture.SetLayer("Interface");
    return dot;
}

}  // namespace

const Template PlayerDebug::LOOK{"PlayerDebug", [](SceneObject& object) {
                                     // Added before PlayerDebug, whose OnCreated looks it up.
                                     object.Add<ScavenoRecyclableObject>();
                                     auto& marks = object.Add<PlayerDebug>();
                                     // Follow uses these three pointers without a check, so the
                                     // template must set them all.
                                     marks.playerHistoryParent = &object.Child("History");
                                     marks.lastReceivedFromServer =
                                         &AddDot(object, "FromServer", Color::Hex(0xFF4FD8), 0.22F);
                                     marks.smoothedPosition = &AddDot(object, "Shown", Color::Hex(0x4FE9FF), 0.16F);
                                 }};

void PlayerDebug::OnCreated() {
    // Bound to two of the recycler's moments, so that marks which are used again do not show the
    // trail of another player.
    object.Get<ScavenoRecyclableObject>().Bind(*this, object_order::BEHAVIOUR, &PlayerDebug::ForgetHistory, nullptr,
                                               &PlayerDebug::ForgetHistory);
}

void PlayerDebug::ForgetHistory() {
    positionHistory.clear();
    playerHistoryParent->DestroyChildren();
}

void PlayerDebug::Follow(const ClientNetworkPositionHandler& player) {
    constexpr std::size_t LONGEST_HISTORY = 20;
    const Vector2 told = player.LastServerPosition();
    // Comes before the early return, because the shown place also moves between two messages of
    // the server.
    smoothedPosition->transform.SetPosition(player.ShownPosition());
    // Without this, a player who stands still would fill the trail with dots on one spot.
    if (told == lastReceivedFromServer->transform.Position().Flat()) return;
    lastReceivedFromServer->transform.SetPosition(told);
    SceneObject& dot = AddDot(*playerHistoryParent, "Before", Color::Hex(0xFF4FD8).WithAlpha(0.5F), 0.08F);
    dot.transform.SetPosition(told);
    positionHistory.push_back(&dot);
    // The 21st dot pushes out the oldest, which leaves 20. It is destroyed first, as erasing loses
    // the pointer to it.
    if (positionHistory.size() <= LONGEST_HISTORY) return;
    positionHistory.front()->Destroy();
    positionHistory.erase(positionHistory.begin());
}

void PlayerMarks::OnFrame() {
    std::erase_if(marks, [this](const auto& entry) {
        if (gameManager.GetPlayer(entry.first)) return false;
        gameManager.scaveno->Despawn(&entry.second->object);
        return true;
    });
    for (const auto& [id, player] : gameManager.allPlayersObjectIds) {
        // An unknown id gets a null entry here, and the reference lets the new marks be stored in
        // it directly.
        PlayerDebug*& mark = marks[id];
        if (!mark) {
            mark = &gameManager.scaveno->Spawn(PlayerDebug::LOOK, {}, 0, {}, &object).Get<PlayerDebug>();
        }
        mark->Follow(player->PositionHandler());
    }
}

void PlayerMarks::OnDisabled() {
    // The map is emptied before the marks are given back, so enabling this again starts from
    // nothing.
    for (const auto& [id, mark] : std::exchange(marks, {}))
        gameManager.scaveno->Despawn(&mark->object);
}

}  // namespace zandrel
