/*
 * Decides each frame what the arrows around the player point to. There are five sets of arrows,
 * one each for teammates, airdrops, own towers, other towers and lessons. Signals from the object
 * manager keep the lists of airdrops and attacked towers, and lessons add their places themselves.
 * OnFrame hands these targets to the sets with PointTo and then calls Settle on every set.
 * Teammates need no list, as they are looked up among all players each time.
 */
#include "client/hud/TeammateIndicatorManager.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/arena/ClientCameraManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "client/ui/Side.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Style.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

constexpr float FROM_MIDDLE = 5;  // cells
// Given for airdrops, towers and lessons, but not for teammates.
constexpr float MARGIN = 0.1F;    // of the view, where things are hard to see already
constexpr double SECONDS_AFTER_ATTACK = 3;

// Returns a function that fills a companion later. It keeps only the pointer to the name, so the
// name must live as long as the function; the callers pass literals. The picture is shifted so
// that its middle lies on the companion: a sprite of 2 by 3 with its pivot at the middle of the
// lower edge moves by {0, -1.5}. Without a sprite there is no shift.
std::function<void(SceneObject&)> Show(const char* picture, float scale) {
    return [picture, scale](SceneObject& companion) {
        SceneObject& middle = companion.Child("Picture");
        auto& shown = middle.Add<SpriteRenderer>(picture);
        shown.SetLayer("Projectiles");
        shown.SetOrder(1);
        // Wherever it stands on the ground.
        if (shown.sprite)
            middle.transform.SetLocalPosition((shown.sprite->pivot - Vector2{0.5F, 0.5F}) * shown.sprite->Size());
        companion.transform.SetLocalScale(scale);
    };
}

/// On a dark disc: a thing that lies in the arena looks just the same.
void ShowAirdrop(SceneObject& companion) {
    // This scales the whole companion to 0.4, and the disc, as its child, is scaled as well. Its
    // own 2.5 makes up for that: 0.4 * 2.5 = 1.
    Show("objects/ingame-chest-airdrop", 0.4F)(companion);
    SceneObject& ground = companion.Child("Ground");
    auto& disc = ground.Add<SpriteRenderer>("interface/disc");
    disc.SetLayer("Projectiles");
    disc.color = Color::Hex(0x0C1A22).WithAlpha(0.75F);
    ground.transform.SetLocalScale(2.5F);
}

// Both sides share picture, distance and pulse; only the colour tells them apart.
EdgeArrows::Look LookOfTowers(Side side) {
    return {.color = SideColors::Of(side).bar,
            .distance = FROM_MIDDLE,
            .addCompanion = Show("map/crystal", 1),
            .companionInset = 0.8F,
            .pulses = true};
}

}  // namespace

TeammateIndicatorManager::TeammateIndicatorManager()
    : teammateArrows(object, *gameManager.cameraManager->mainCamera,
                     {.color = SideColors::Of(Side::TEAM).bar, .distance = FROM_MIDDLE}),
      airdropArrows(object, *gameManager.cameraManager->mainCamera,
                    {.color = style::MARK,
                     .distance = FROM_MIDDLE,
                     .addCompanion = ShowAirdrop,
                     .companionInset = 1.3F,
                     .pulses = true}),
      ownTowerArrows(object, *gameManager.cameraManager->mainCamera, LookOfTowers(Side::TEAM)),
      otherTowerArrows(object, *gameManager.cameraManager->mainCamera, LookOfTowers(Side::OTHER)),
      tutorialArrows(object, *gameManager.cameraManager->mainCamera,
                     {.color = style::MARK, .distance = FROM_MIDDLE, .pulses = true}) {
    // The handlers capture this and change the lists. The subscriptions are declared after the
    // lists and are therefore destroyed before them.
    ClientObjectManager& match = *gameManager.objectManager;
    trackingStarted = match.TrackingStarted.Subscribe([this](SceneObject& thing, ObjectType type) {
        if (type == ObjectType::INGAME_CHEST_AIRDROP) AddAirdrop(thing);
    });
    trackingStopped = match.TrackingStopped.Subscribe([this](SceneObject& thing) {
        std::erase_if(airdrops, [&thing](const Airdrop& airdrop) { return airdrop.object == &thing; });
    });
    towerAttacked =
        match.TowerAttacked.Subscribe([this](Vector2 place, bool isFriendly) { AddAttack(place, isFriendly); });
}

// The place is read once, here, so the arrow does not follow a chest that moves later. The
// server's ID tells its arrow from the others. Without a local player the chest is still recorded,
// but nothing is announced.
void TeammateIndicatorManager::AddAirdrop(SceneObject& chest) {
    airdrops.push_back(
        {&chest, chest.Get<ClientObjectNetworkHandler>().serverObjectID, chest.transform.Position().Flat()});
    if (!gameManager.localPlayer) return;
    gameManager.playerNews->AnnouncementShown.Raise(Translate(object, "InGame/AirdropAppearingMessage"), "");
}

void TeammateIndicatorManager::AddAttack(Vector2 tower, bool isFriendly) {
    const double end = scene.time.now + SECONDS_AFTER_ATTACK;
    // A tower is known by its exact place. Attacks at 10 s and 12 s leave one entry that ends at
    // 15 s, not two arrows on the same spot.
    const auto known =
        std::ranges::find_if(towers, [tower](const AttackedTower& attacked) { return attacked.place == tower; });
    if (known != towers.end()) {
        known->end = end;
    } else {
        towers.push_back({tower, isFriendly, end});
    }
}

void TeammateIndicatorManager::OnFrame() {
    if (IsMatch(gameManager.gameState) || gameManager.gameState == GameState::DEATH) {
        PointToTeammates();
        PointToAirdrops();
        PointToTowers();
        PointToLesson();
    }
    // Runs after the targets are given, and also in states where none are, so that the sets are
    // brought up to date outside a match as well.
    teammateArrows.Settle();
    airdropArrows.Settle();
    ownTowerArrows.Settle();
    otherTowerArrows.Settle();
    tutorialArrows.Settle();
}

// Two camps of many would only fill the screen with arrows.
void TeammateIndicatorManager::PointToTeammates() {
    const PlayerHandler* own = gameManager.localPlayer;
    if (!own || gameManager.teamSize <= 1 || Shared().HasRedAndBlueTeams()) return;
    const int team = own->NetworkHandler().teamID;
    // Otherwise everybody without a team would count as a teammate of a player who has none.
    if (team == ClientObjectNetworkHandler::NO_TEAM_ID) return;
    for (const auto& [id, player] : gameManager.allPlayersObjectIds) {
        if (player == own || player->NetworkHandler().teamID != team) continue;
        const Vector2 place = player->object.transform.Position().Flat();
        const bool isThere = player->sharedPlayerComponent->DoesStateAllowMovement();
        if (isThere && !ClientNetworkPositionHandler::IsOffscreen(place)) teammateArrows.PointTo(id, place);
    }
}

void TeammateIndicatorManager::PointToAirdrops() {
    for (const Airdrop& airdrop : airdrops)
        airdropArrows.PointTo(airdrop.id, airdrop.place, MARGIN);
}

void TeammateIndicatorManager::PointToTowers() {
    // Expired attacks go first, so no arrow is asked for them in this frame.
    std::erase_if(towers, [this](const AttackedTower& tower) { return scene.time.now >= tower.end; });
    // One count runs through both sets. With an own tower, another's and an own one, the own set
    // gets 0 and 2 and the other set gets 1, so no number occurs twice within a set.
    int number = 0;
    for (const AttackedTower& tower : towers)
        (tower.isFriendly ? ownTowerArrows : otherTowerArrows).PointTo(number++, tower.place, MARGIN);
}

// The places stay until ClearTutorialPositions, and the index of each serves as the number of its
// arrow.
void TeammateIndicatorManager::PointToLesson() {
    int number = 0;
    for (const Vector2 place : tutorialPositions)
        tutorialArrows.PointTo(number++, place, MARGIN);
}

}  // namespace zandrel
