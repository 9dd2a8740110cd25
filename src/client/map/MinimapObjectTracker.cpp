/*
 * Keeps a list of the match's objects that deserve an icon, and draws them and short-lived pings
 * as a map layer. The object manager's signals add and remove entries; the icon is chosen once on
 * entry, while visibility, health, side and the place of moving things are asked at each drawing.
 * Entries hold plain pointers to the object and its components, so tracking has to stop before the
 * object goes. Pings come from attacked towers and age by the scene's clock.
 */
#include "client/map/MinimapObjectTracker.h"

#include <algorithm>
#include <cmath>

#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/arena/ClientLightingManager.h"
#include "client/effects/PolishManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Style.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// The other icon heights are multiples of this one.
constexpr float DOT = 9;  // units of the small map
constexpr float PING_SECONDS = 2;
constexpr Color THING = Color::Hex(0xFFF4E0);

}  // namespace

MinimapObjectTracker::MinimapObjectTracker(GameManager& hub)
    : ClientManager(hub),
      dot(hub.scene.sprites.Find("map/dot")),
      thing(hub.scene.sprites.Find("map/thing")),
      crystal(hub.scene.sprites.Find("map/crystal")),
      ring(hub.scene.sprites.Find("map/ring")) {
    // The object manager has to exist before this tracker is made.
    ClientObjectManager& match = *hub.objectManager;
    trackingStarted = match.TrackingStarted.Subscribe(
        [this](SceneObject& object, ObjectType type) { TrackGameObject(object, type); });
    trackingStopped = match.TrackingStopped.Subscribe([this](SceneObject& object) { StopTrackingGameObject(object); });
    towerAttacked = match.TowerAttacked.Subscribe([this](Vector2 place, bool isFriendly) {
        const PolishManager& colors = *gameManager.polishManager;
        AddPingOnLocation(place, isFriendly ? colors.friendlyColor : colors.enemyColor);
    });
}

void MinimapObjectTracker::ResetState() {
    objects.clear();
    pings.clear();
}

// Objects without a network or graphics component, or without an icon for their type, are passed
// over.
void MinimapObjectTracker::TrackGameObject(SceneObject& object, ObjectType type) {
    const auto* network = object.Find<ClientObjectNetworkHandler>();
    auto* graphics = object.Find<GraphicsHandler>();
    const std::optional<Icon> icon = network && graphics ? IconOf(type, *network) : std::nullopt;
    if (!icon) return;
    const Vector2 place = object.transform.Position().Flat();
    // Indoors and in tall grass nobody knows of it before having looked.
    const auto* body = object.Find<ClientPhysicsComponent>();
    // Hiding at the start needs all of this: lighting is on, the object can be obscured by it, and
    // it lies on a castle floor or in tall grass.
    const bool canBeUnseen = gameManager.clientLightingManager->lightingEnabled && body && body->isObscuredByLighting;
    if (canBeUnseen && !IsOutside(place)) graphics->HideObjectAtStart();
    // Drops an earlier entry of the same object, which would otherwise be drawn twice.
    StopTrackingGameObject(object);
    objects.push_back({&object, graphics, network, &object.Get<ZandrelObjectComponent>(), *icon, place});
}

void MinimapObjectTracker::StopTrackingGameObject(const SceneObject& object) {
    std::erase_if(objects, [&object](const Tracked& tracked) { return tracked.object == &object; });
}

// The first match wins. An icon without a colour of its own takes that of its side when it is
// drawn, and one that does not move keeps the place it had when tracking began.
std::optional<MinimapObjectTracker::Icon> MinimapObjectTracker::IconOf(
    ObjectType type, const ClientObjectNetworkHandler& network) const {
    constexpr float FULL_GOLD = 5;
    const GameData& data = *Shared().gameData;
    if (data.IsDroppedItem(type)) return Icon{thing.get(), DOT, THING, false, {}};
    if (data.IsInGameChest(type)) {
        // An airdrop is 18 units high, other chests 9.
        const bool isLarge = type == ObjectType::INGAME_CHEST_AIRDROP;
        return Icon{thing.get(), isLarge ? 2 * DOT : DOT, style::MARK, true, {}};
    }
    if (type == ObjectType::MAIN_TOWER) return Icon{crystal.get(), 2.5F * DOT, std::nullopt, true, {0.5F, 0.5F}};
    if (type == ObjectType::LOOT) {
        const float gold = network.GetStatistic(StatisticType::GOLD);
        if (gold <= 0) return std::nullopt;
        // More gold is more opaque: 2 gives 0.4, and from 5 on it is full. The amount is read when
        // tracking starts, so later changes do not alter the icon.
        return Icon{dot.get(), 0.7F * DOT, style::MARK.WithAlpha(std::min(gold / FULL_GOLD, 1.0F)), false, {}};
    }
    if (data.IsAIObjectType(type) || data.IsPlayerType(type)) return Icon{dot.get(), DOT, std::nullopt, true, {}, true};
    return std::nullopt;
}

bool MinimapObjectTracker::IsOutside(Vector2 place) const {
    // The terrain type sits in the lowest byte of the grid's entry; the mask removes whatever the
    // higher bits hold.
    const auto terrain = static_cast<TerrainType>(Shared().gridManager->terrainGrid.Get(ToKess(place)) & 0xFFU);
    return terrain != TerrainType::CASTLE_FLOOR && terrain != TerrainType::TALL_GRASS;
}

bool MinimapObjectTracker::IsNear(Vector2 place) const {
    const PlayerHandler* watched = gameManager.GetPlayerBeingWatched();
    if (!watched) return false;
    const Vector2 way = place - watched->object.transform.Position().Flat();
    // The extents reach from the watched player to either side, so this is a box and not a circle.
    // With extents of 16 by 9, a way of (15, 8) is near and (5, 10) is not.
    const Vector2 seen = gameManager.screenManager->screenExtents;
    return std::abs(way.x) <= seen.x && std::abs(way.y) <= seen.y;
}

void MinimapObjectTracker::AddPingOnLocation(Vector2 place, const Color& color) {
    const double now = gameManager.scene.time.now;
    // Old pings are cleared out only when a new one comes, so DrawPing has to skip expired ones
    // itself.
    std::erase_if(pings, [now](const Ping& ping) { return now >= ping.start + PING_SECONDS; });
    pings.push_back({place, color, now});
}

void MinimapObjectTracker::DrawOn(const MapPen& map) const {
    for (const Tracked& tracked : objects)
        DrawObject(map, tracked);
    for (const Ping& ping : pings)
        DrawPing(map, ping);
}

void MinimapObjectTracker::DrawObject(const MapPen& map, const Tracked& tracked) const {
    const PlayerHandler* watched = gameManager.GetPlayerBeingWatched();
    // The watched player gets no icon from this layer.
    if (watched && &watched->object == tracked.object) return;
    if (!tracked.graphics->GetGraphicsEnabled() || !tracked.graphics->IsCurrentlyVisibleForLocalPlayer()) return;
    // A disguised object would give itself away by its icon.
    if (tracked.network->GetStatistic(StatisticType::DISGUISE_TIME_REMAINING) > 0) return;
    // Health matters for persons alone; a chest or tower is not dropped here for having none.
    if (tracked.icon.isPerson && tracked.network->GetStatistic(StatisticType::HEALTH) <= 0) return;
    const Vector2 place = tracked.icon.moves ? tracked.object->transform.Position().Flat() : tracked.place;
    if (ClientNetworkPositionHandler::IsOffscreen(place)) return;

    const PolishManager& colors = *gameManager.polishManager;
    // Icons with a fixed colour belong to no side, so IsFriendly is not asked for them.
    const bool isFriendly = !tracked.icon.color && tracked.identity->IsFriendly();
    // Enemies show only near the watched player, friends anywhere. Main towers are not persons and
    // pass whichever side they are on.
    if (tracked.icon.isPerson && !isFriendly && !IsNear(place)) return;
    const Color& side = isFriendly ? colors.friendlyColor : colors.enemyColor;
    map.Mark(place + tracked.icon.offset, *tracked.icon.picture, tracked.icon.height,
             tracked.icon.color.value_or(side));
}

void MinimapObjectTracker::DrawPing(const MapPen& map, const Ping& ping) const {
    constexpr float SMALLEST = 8;
    constexpr float LARGEST = 80;
    // Subtracted as doubles before narrowing, which keeps short times exact late in a long
    // session. After 0.5 of 2 seconds the share is 0.25: the ring is 8 + 72 * 0.25 = 26 units high
    // and 0.75 opaque.
    const auto share = static_cast<float>((gameManager.scene.time.now - ping.start) / PING_SECONDS);
    if (share >= 1) return;
    map.Mark(ping.place, *ring, SMALLEST + (LARGEST - SMALLEST) * share, ping.color.WithAlpha(1 - share));
}

}  // namespace zandrel
