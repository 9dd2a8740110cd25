// What those who play leave behind: tombstones, copies of a dash, earth that was dug.

#include <algorithm>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/SoundType.h"
#include "client/effects/ChainLightningHandler.h"
#include "client/effects/Direction.h"
#include "client/effects/PolishManager.h"
#include "client/effects/TombstoneBehavior.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/Scaveno.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/ItemPictures.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/figures/Figure.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

// On this layer, marks and shadows lie beneath the pictures that use ShowPicture's default.
constexpr const char* GROUND = "Decorations";

const Template DASH_SHADOW("DashShadow", [](SceneObject& object) { object.Add<Figure>().SetLayer(GROUND); });
const Template TOMBSTONE("Tombstone", [](SceneObject& object) { object.Add<TombstoneBehavior>(); });
const Template CHAIN_LIGHTNING("ChainLightning", [](SceneObject& object) { object.Add<ChainLightningHandler>(); });

}  // namespace

// --- Death ----------------------------------------------------------------------------------------------------------

void PolishManager::SpawnDeathEffect(Vector3 position, MetaID tombstone, bool isPlayer, bool isFriendly) {
    constexpr float SECONDS = 1.2F;
    constexpr float RISE = 1.2F;
    // While the game changes its state nobody gets an effect, and no tombstone is planted either.
    if (gameManager.changingState) return;
    Throw(isPlayer ? Burst::DUST : Burst::SHARDS, position, 10);
    // Whatever is not a player only breaks into shards; the skull, the stars and the stone are for
    // players.
    if (!isPlayer) return;
    const Color& team = isFriendly ? friendlyColor : enemyColor;
    Throw(Burst::STARS, position, 16, team);
    SpriteRenderer& skull = ShowPicture("effects/skull", position + Vector3{0, 0.6F}, SECONDS);
    // Mostly white with 35 percent of the team's colour, so the skull stays bright and still shows
    // the side.
    skull.color = Mix(WHITE, team, 0.35F);
    skull.transform.SetLocalScale(0.4F);
    ScaleTo(skull.object, 1, 0.25F).SetEase(Ease::OUT_BACK);
    MoveTo(skull.object, position + Vector3{0, 0.6F + RISE}, SECONDS);
    FadeTo(skull, 0, SECONDS).SetEase(Ease::IN_QUINT);
    PlantTombstone(position, tombstone);
}

void PolishManager::PlantTombstone(Vector3 position, MetaID tombstone) {
    // Neither stone nor sound on water; the skull has been shown by then.
    if (IsWater(position)) return;
    gameManager.audioManager->PlaySound(SoundType::TOMBSTONE, position.Flat());
    SceneObject& stone = gameManager.scaveno->Spawn(TOMBSTONE, position);
    stone.Get<TombstoneBehavior>().Initialize(tombstone);
    // ClearAllSpawnedEffects despawns what is listed here. A stone that goes earlier has to be
    // taken out through RemoveTombStone, or it would be despawned again.
    activeTombStones.push_back(&stone);
}

// --- Movement -------------------------------------------------------------------------------------------------------

void PolishManager::SpawnShadowTrailEffect(PlayerHandler& player) {
    // Writes the time in each frame of the dash, but `second` is true only if the id was not there
    // yet. So one routine runs for the whole dash, and later calls merely keep it going.
    const bool isNew = lastDashes.insert_or_assign(player.ServerObjectID(), scene.time.now).second;
    if (isNew) Start(LeaveTrail(&player, player.ServerObjectID()));
}

/// What is seen of a dash goes on for a little after its end.
Routine PolishManager::LeaveTrail(Ref<PlayerHandler> player, int id) {
    constexpr float SPACING = 0.5F;
    constexpr float LONGEST = 5;
    constexpr double SECONDS_AFTERWARDS = 0.2;
    const Vector2 start = player->transform.Position().Flat();
    // The first copy stands at the start itself, which is why the count begins at 1.
    ShowShadow(*player, start);
    for (int number = 1;;) {
        co_await NextUpdate();
        // Looked up again after each wait, since the map may have changed meanwhile. A missing
        // entry means that the effects were cleared: the routine ends at once and has nothing left
        // to erase.
        const auto dash = lastDashes.find(id);
        if (dash == lastDashes.end()) co_return;
        // The player may be gone after a wait, so the reference is tested before it is used again.
        if (!player || scene.time.now - dash->second > SECONDS_AFTERWARDS) break;
        const Vector2 way = player->transform.Position().Flat() - start;
        // Copies stand on the straight line from the start, not on the path. At 1.3 cells those
        // for 0.5 and 1 appear; at 1.6 in the next frame only that for 1.5, since `number` goes
        // on. While the player is more than 5 away none are added, so a sudden jump leaves no long
        // row.
        for (; way.Length() <= LONGEST && static_cast<float>(number) * SPACING <= way.Length(); ++number)
            ShowShadow(*player, start + way.Normalized() * (static_cast<float>(number) * SPACING));
    }
    // Without this the next dash would not count as new and would leave no trail.
    lastDashes.erase(id);
}

void PolishManager::ShowShadow(const PlayerHandler& player, Vector2 position) const {
    constexpr float SECONDS = 0.3F;
    constexpr Color SHADE{0.6F, 0.8F, 1, 0.75F};
    const auto* graphics = player.object.Find<GraphicsHandler>();
    // A copy would give away a player whom the local one cannot see.
    if (!graphics || !graphics->figure || !graphics->IsCurrentlyVisibleForLocalPlayer()) return;
    SceneObject& shown = gameManager.scaveno->Spawn(DASH_SHADOW, position);
    auto& shadow = shown.Get<Figure>();
    const int skin = gameManager.metagameManager->GetSkinIDForPlayer(player.ServerObjectID());
    shadow.SetDrawing(GuardianDrawing(scene.sprites, player.Type(), skin));
    shadow.pose = graphics->figure->pose;
    shadow.facesLeft = graphics->figure->facesLeft;
    shadow.facesAway = graphics->figure->facesAway;
    // Set at each use, because a figure from the pool was faded out the last time.
    shadow.color = SHADE;
    FadeTo(shadow, 0, SECONDS);
    gameManager.scaveno->DespawnAfterDelay(shown, SECONDS);
}

// Asked for in every frame; mounds lie next to each other.
void PolishManager::AddDugGroundEffect(int diggerID, Vector3 position) {
    constexpr float SPACING = 0.45F;
    constexpr float SECONDS = 2;
    constexpr float SECONDS_TO_FADE = 0.5F;
    // Puts in the position only for a digger not yet known; otherwise `last` is the place of the
    // latest mound.
    const auto [last, isFirst] = lastDugGround.try_emplace(diggerID, position.Flat());
    // Returns without moving that place, so small steps add up: 0.3 from the mound gives nothing,
    // 0.5 gives the next one.
    if (!isFirst && Distance(position.Flat(), last->second) < SPACING) return;
    last->second = position.Flat();
    SpriteRenderer& mound = ShowPicture("effects/dug-ground", position, SECONDS, GROUND);
    mound.transform.SetLocalScale(0.3F);
    ScaleTo(mound.object, 1, 0.15F).SetEase(Ease::OUT_BACK);
    // Stays whole for 1.5 seconds and fades in the last 0.5, just as its time in the pool runs
    // out.
    FadeTo(mound, 0, SECONDS_TO_FADE).SetDelay(SECONDS - SECONDS_TO_FADE);
}

void PolishManager::SpawnDigging(Vector3 position) {
    constexpr Color EARTH = Color::Hex(0x9A6B3F);
    // Only the dust takes the colour of earth; the shards keep the default white.
    Throw(Burst::DUST, position, 8, EARTH);
    Throw(Burst::SHARDS, position, 8);
}

// --- Magic ----------------------------------------------------------------------------------------------------------

void PolishManager::SpawnSummonCircle(Vector3 position, bool isFriendly) {
    constexpr float SECONDS = 0.9F;
    SpriteRenderer& circle = ShowPicture("effects/summon-circle", position, SECONDS, GROUND);
    // Behind other pictures on the ground, which ShowPicture leaves at 0.
    circle.SetOrder(-1);
    circle.color = isFriendly ? friendlyColor : enemyColor;
    circle.transform.SetLocalScale(0.2F);
    ScaleTo(circle.object, 1, 0.25F).SetEase(Ease::OUT_BACK);
    FadeTo(circle, 0, SECONDS).SetEase(Ease::IN_QUINT);
}

void PolishManager::SpawnPortalEffect(Vector3 position, float seconds) {
    constexpr float SECONDS_TO_OPEN = 0.4F;
    constexpr float SIZE = 1.3F;
    constexpr Color VIOLET = Color::Hex(0x9866FF);
    // Stays for the closing as well. With 3 seconds it opens until 0.4, shrinks from 3 to 3.4 and
    // then goes.
    SpriteRenderer& portal = ShowPicture("objects/portal", position, seconds + SECONDS_TO_OPEN, GROUND);
    portal.transform.SetLocalScale(0);
    ScaleTo(portal.object, SIZE, SECONDS_TO_OPEN).SetEase(Ease::OUT_BACK);
    ScaleTo(portal.object, 0, SECONDS_TO_OPEN).SetEase(Ease::IN_BACK).SetDelay(seconds);
    Throw(Burst::STARS, position + Vector3{0, 1}, 16, VIOLET);
}

void PolishManager::SpawnDragonReadyEffect(Vector3 position) {
    constexpr float SECONDS = 0.4F;
    constexpr Color GOLD = Color::Hex(0xFFCC32);
    SpriteRenderer& ring = ShowPicture("effects/ring", position + Vector3{0, 0.5F}, SECONDS);
    ring.color = GOLD;
    ring.transform.SetLocalScale(1);
    // Closes in on the place instead of spreading from it.
    ScaleTo(ring.object, 0.3F, SECONDS);
    FadeTo(ring, 0, SECONDS).SetEase(Ease::IN_QUINT);
    Throw(Burst::STARS, position, 8, GOLD);
}

void PolishManager::CreateLifeDrainEffect(Vector2 attacker, Vector2 victim) {
    gameManager.audioManager->PlaySound(SoundType::LIFESTEAL, attacker);
    // The sound has been played by now. The breath needs both ends, because its direction and
    // speed come from the way between them.
    const bool areKnown =
        !ClientNetworkPositionHandler::IsOffscreen(attacker) && !ClientNetworkPositionHandler::IsOffscreen(victim);
    if (areKnown) Start(Drain(attacker, victim));
}

Routine PolishManager::Drain(Vector2 attacker, Vector2 victim) {
    constexpr int PUFFS = 8;
    constexpr float SECONDS_BETWEEN = 0.06F;
    constexpr float HALF_WIDTH = 6;  // degrees
    constexpr Color BLOOD = Color::Hex(0xFF4A6A);
    // From the victim to the attacker: that is where the breath goes.
    const Vector2 way = attacker - victim;
    const float degrees = AngleOf(way);
    for (int number = 0; number < PUFFS; ++number) {
        // Another drain may use the same system during the wait, so direction and speed are set
        // again for each puff.
        Particles& breath = Get(Burst::BREATH);
        breath.direction = Span(degrees - HALF_WIDTH, degrees + HALF_WIDTH);
        // Covers the way in exactly one lifetime: 3 cells in 0.5 seconds need a speed of 6. A
        // particle thus fades out as it arrives.
        breath.speed = way.Length() / breath.lifetime.from;
        // Starts half a cell above the victim's position and, flying parallel to the way, ends as
        // high above the attacker's.
        Throw(Burst::BREATH, victim + Vector2{0, 0.5F}, 2, BLOOD);
        co_await Seconds(SECONDS_BETWEEN);
    }
}

void PolishManager::CreateChainLightningEffect(const UseAbilityEvent& event) {
    const Vector2 target{event.xDestination, event.yDestination};
    SceneObject& effect = gameManager.scaveno->Spawn(CHAIN_LIGHTNING, target);
    // The effect stands at the target, and the bolt's start is handed over separately. Initialize
    // runs at each use, because the object comes from a pool.
    effect.Get<ChainLightningHandler>().Initialize(
        {target, {event.xStartPosition, event.yStartPosition}, event.objectsAffected});
    gameManager.scaveno->DespawnAfterDelay(effect, ChainLightningHandler::LIFETIME_IN_SECONDS);
}

}  // namespace zandrel
