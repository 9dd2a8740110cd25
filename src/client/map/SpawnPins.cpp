/*
 * Keeps one pin for each player id and draws them on a map, with the local player's way and the
 * answer to the last tap. An event makes a pin or sends an existing one on from where it is.
 * Nothing is stepped from frame to frame: drawing works out places, sizes and fades from the scene
 * time, so stored times must come from that same clock.
 */
#include "client/map/SpawnPins.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/map/ArenaPicture.h"
#include "client/map/MinimapManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/Side.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Style.h"
#include "protocol/events/ChangePlayerStateEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

SpawnPins::SpawnPins(GameManager& hub)
    : ClientManager(hub),
      pinPicture(hub.scene.sprites.Find("map/pin")),
      flag(hub.scene.sprites.Find("map/flag")),
      ring(hub.scene.sprites.Find("map/ring")),
      cross(hub.scene.sprites.Find("map/cross")) {}

void SpawnPins::Clear() {
    pins.Clear();
    // A fresh tap counts as refused at time -1000, long past the half second of the cross, so
    // nothing is drawn.
    tap = {};
}

void SpawnPins::TrackSpawnPosition(const ChangePlayerStateEvent& event) {
    const Vector2 place{event.xPosition, event.yPosition};
    Pin* pin = pins.Find(event.serverObjectID);
    if (!pin) {
        Pin made = MakePin(event.serverObjectID);
        // With both ends alike and 0 seconds to go, a new pin stands at its place at once.
        made.from = made.to = place;
        pins.Set(event.serverObjectID, made);
        return;
    }
    // Must come first, while the old target and times still hold. A pin halfway from x 0 to 10
    // that is sent to 20 goes on from 5.
    pin->from = pin->PlaceAt(Now());
    pin->to = place;
    pin->start = Now();
    // The speed is constant, so time follows from distance: at a speed of 4, 12 cells take 3
    // seconds.
    pin->seconds = Distance(pin->from, place) / Shared().gameData->spawnSelectionMovementSpeed;
}

SpawnPins::Pin SpawnPins::MakePin(int playerID) const {
    Pin pin;
    const PlayerHandler* body = gameManager.GetPlayer(playerID);
    const SharedPlayerDataEvent* player = gameManager.metagameManager->FindPlayer(playerID);
    // Without a body in the scene, the character chosen in the player's data decides the head.
    const ObjectType guardian = body ? body->Type() : player ? player->selectedCharacter : ObjectType::UNINITIALIZED;
    SpriteIndex& sprites = gameManager.scene.sprites;
    const int skin = gameManager.metagameManager->GetSkinIDForPlayer(playerID);
    const std::string picture = GuardianDrawing(sprites, guardian, skin) + "/head";
    if (sprites.Has(picture)) pin.head = sprites.Find(picture);
    pin.color = ColorOf(playerID);
    pin.isOwn = body && body == gameManager.localPlayer;
    pin.born = Now();
    return pin;
}

Color SpawnPins::ColorOf(int playerID) const {
    const PlayerHandler* own = gameManager.localPlayer;
    if (!own) return SideColors::Of(Side::OTHER).bar;
    if (gameManager.IsLocalPlayerID(playerID)) return style::MARK;
    const MetagameManager& players = *gameManager.metagameManager;
    const std::uint16_t team = players.GetTeamIDForPlayer(playerID);
    // Without the check for `NO_TEAM_ID`, two players who have no team would compare equal and
    // pass for friends.
    const bool isFriend =
        team != SharedGameManager::NO_TEAM_ID && team == players.GetTeamIDForPlayer(own->ServerObjectID());
    return isFriend ? SideColors::Of(Side::TEAM).bar : SideColors::Of(Side::OTHER).bar;
}

double SpawnPins::Now() const {
    return gameManager.scene.time.now;
}

Vector2 SpawnPins::Pin::PlaceAt(double now) const {
    // Keeps the division below from a zero duration.
    if (seconds <= 0) return to;
    return from + (to - from) * std::clamp(static_cast<float>(now - start) / seconds, 0.0F, 1.0F);
}

void SpawnPins::ShowTap(Vector2 place, bool isAccepted) {
    tap = {place, isAccepted, Now()};
}

void SpawnPins::DrawOn(const MapPen& map) const {
    // The own pin is held back, so that it and its way are drawn after the others and aren't
    // hidden by them.
    const Pin* own = nullptr;
    for (const auto& [id, pin] : pins) {
        if (pin.isOwn) {
            own = &pin;
        } else {
            DrawPin(map, pin);
        }
    }
    if (own) {
        DrawWay(map, *own);
        DrawPin(map, *own);
    }
    DrawTap(map);
}

void SpawnPins::DrawWay(const MapPen& map, const Pin& own) const {
    constexpr float UNITS_PER_SECOND = 30;
    constexpr float FLAG_HEIGHT = 76;
    const Vector2 place = own.PlaceAt(Now());
    if (place == own.to) return;
    const float shift = static_cast<float>(Now() - own.start) * UNITS_PER_SECOND;
    map.DashedLine(place, own.to, 6, style::MARK, shift);
    map.Mark(own.to, *flag, FLAG_HEIGHT);
}

void SpawnPins::DrawPin(const MapPen& map, const Pin& pin) const {
    constexpr float GROWING_SECONDS = 0.2F;
    constexpr float HEIGHT = 62;
    constexpr float OWN_HEIGHT = 84;
    constexpr float MIDDLE_OF_DISC = 0.525F;  // above the tip, as a share of the height
    constexpr float HEAD = 0.5F;
    const Vector2 place = pin.PlaceAt(Now());
    const float grown = std::min(static_cast<float>(Now() - pin.born) / GROWING_SECONDS, 1.0F);
    const float height = grown * (pin.isOwn ? OWN_HEIGHT : HEIGHT);
    // At the upper edge it hangs upside down, but for the head.
    const float cellsAbove = gameManager.minimapManager->arenaPicture.Area().Max().y - place.y;
    // With 3 cells above and 20 units per cell there are 60 units, too few for an own pin of 84,
    // so the height turns negative. The head's offset follows the sign, its size doesn't.
    const float upwards = cellsAbove * map.UnitsPerCell() < height ? -height : height;
    map.Mark(place, *pinPicture, upwards, pin.color);
    if (pin.head) map.MarkInside(place, MIDDLE_OF_DISC * upwards, *pin.head, HEAD * height);
}

void SpawnPins::DrawTap(const MapPen& map) const {
    constexpr float GROWING_SECONDS = 0.4F;
    constexpr float FADING_SECONDS = 0.4F;
    constexpr float CROSS_SECONDS = 0.5F;
    constexpr float SIZE = 70;
    const auto age = static_cast<float>(Now() - tap.start);
    if (!tap.isAccepted) {
        if (age < CROSS_SECONDS) map.Mark(tap.place, *cross, SIZE / 2);
    } else if (age < GROWING_SECONDS + FADING_SECONDS) {
        const float size = SIZE * std::min(age / GROWING_SECONDS, 1.0F);
        // Fading waits until the ring is full: at 0.6 seconds it is 70 wide and half transparent.
        const float alpha = 1 - std::max(age - GROWING_SECONDS, 0.0F) / FADING_SECONDS;
        map.Mark(tap.place, *ring, size, WHITE.WithAlpha(alpha));
    }
}

}  // namespace zandrel
