/*
 * Stages moments of a fight in a test client and saves them as pictures. A test first brings its
 * player to life, which sets the pointer that placing, telling and filming start from. Objects,
 * statistics and effects are then handed straight to the client's hub, and the strips are taken
 * while game time goes on. The strips carry no checks of their own, so what they show is for the
 * eye. The few expectations stand beside them, about the log, about words on the screen and about
 * how far trees fade.
 */
#include "Journey.h"
#include "client/arena/ClientCameraManager.h"
#include "client/connection/LocalServerManager.h"
#include "client/effects/PolishManager.h"
#include "client/effects/VisualEffectManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/NewObject.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteRenderer.h"
#include "protocol/events/StatisticsEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {
namespace {

/// The moments of a fight, each as a strip of pictures: the client is told what a server would tell.
struct FightJourney : Journey {
    // The type has to be wished before Play, which starts the match with it. The pointer to the
    // player is read right afterwards, because the wait for ALIVE looks through it.
    void BeginAs(ObjectType guardian) {
        client.hub->desiredPlayerType = guardian;
        ASSERT_TRUE(client.Play());
        own = client.hub->localPlayer;
        const auto isAlive = [this] { return own->sharedPlayerComponent->playerState == PlayerState::ALIVE; };
        ASSERT_TRUE(client.RunUntil(isAlive, 120));
        Run(1);
    }
    // Adds an object at an offset from the player, in units of the world. The ID is counted up
    // before use, so the first object gets 50001, and afterwards lastID names the object just put.
    // Tell(lastID, ...) relies on that, so another Put in between would turn the news to the newer
    // object.
    SceneObject& Put(ObjectType type, Vector2 way, float health = 2000) {
        const Vector2 place = own->Position() + way;
        SceneObject& made = AddObject(*client.hub, place,
                                      {.serverObjectID = ++lastID,
                                       .objectType = type,
                                       .startSimulationTime = client.hub->smoothPredictionTime,
                                       .statistics = {{StatisticType::HEALTH, health}}});
        // Not each type carries a position handler. One that does is told a first position equal
        // to the place it was made at.
        auto* walks = made.Find<ClientNetworkPositionHandler>();
        if (walks) walks->ConsumeObjectStateUpdate({place.x, place.y, 2, 0}, 0, 0, 0);
        return made;
    }
    void Tell(std::uint16_t id, StatisticType statistic, float value) const {
        client.hub->UpdateStatisticsFromEvent({id, {{statistic, value}}});
    }
    // Cuts a window of 200 by 240 pixels around an offset from the player. The place on the screen
    // is worked out once, before the first picture, so the window stays put while the player moves
    // through it.
    void Film(const std::string& name, Vector2 way, int numPictures = 8, double secondsBetween = 0.05) {
        const Vector2 place = client.hub->cameraManager->mainCamera->WorldToScreen(own->Position() + way);
        TakeStrip("fight-" + name, place, {200, 240}, numPictures, secondsBetween);
    }

    // With the middle at half the size, TakeStrip cuts from the left edge 0 and the top edge 0,
    // which is the whole screen. Five pictures lie side by side: a screen 1280 wide gives a strip
    // 6400 wide.
    void FilmScreen(const std::string& name) {
        const Vector2 size = client.scene.screen.Size();
        TakeStrip("fight-" + name, size / 2, size, 5, 0.35);
    }

    // Null until BeginAs or a test's own waiting condition sets it. Put and Film follow it without
    // asking.
    PlayerHandler* own = nullptr;
    std::uint16_t lastID = 50000;
};

TEST_F(FightJourney, EachMomentIsSeen) {
    BeginAs(ObjectType::WARRIOR);
    const auto ownID = static_cast<std::uint16_t>(own->ServerObjectID());
    PolishManager& polish = *client.hub->polishManager;

    Put(ObjectType::CREEP_WARRIOR, {1, 0});
    Run(0.5);
    // The creep drops from its 2000 to 1000 and then to 800, with the swing in between. No time
    // passes among these three calls, so the strip starts with all of them fresh.
    Tell(lastID, StatisticType::HEALTH, 1000);
    own->PlayAttackAnimation({1, 0}, AbilityType::WARRIOR_MELEE);
    Tell(lastID, StatisticType::HEALTH, 800);
    Film("blow", {0.5F, 0.5F});

    Tell(ownID, StatisticType::HEALTH, 900);
    Film("hurt", {0, 0.5F});
    Run(0.5);
    // More than the 900 told before, and so a healing. Whoever changes one of the two numbers has
    // to keep this order.
    Tell(ownID, StatisticType::HEALTH, 1400);
    Film("healed", {0, 0.5F}, 8, 0.2);

    polish.SpawnExplosion(own->Position() + Vector2{0, -1}, ObjectType::THROWABLE_BOMB, 1.5F);
    Film("explosion", {0, -1});
    polish.SpawnExplosion(own->Position() + Vector2{0, -1}, ObjectType::BULLET_ICE_PRINCESS, 1);
    Film("frost", {0, -1});

    const Vector2 here = own->Position();
    // lastID still names the creep put at the start, while the effect begins at the player's own
    // place.
    client.hub->visualEffectManager->SpawnEffectForAbility({.serverObjectID = lastID,
                                                            .abilityType = AbilityType::THUNDERCLAP,
                                                            .xStartPosition = here.x,
                                                            .yStartPosition = here.y});
    Film("thunderclap", {0, 0.3F}, 8, 0.07);

    Put(ObjectType::INGAME_CHEST_COMMON, {-1, 0});
    Run(2);
    // The chest has stood for 2 seconds by now, so the strip shows its end and not its coming.
    Tell(lastID, StatisticType::HEALTH, 0);
    Film("chest", {-0.5F, 0.5F}, 8, 0.1);

    Put(ObjectType::RAT, {1.5F, 0});
    Put(ObjectType::BIRD_FALCON, {-1, 0});
    Put(ObjectType::ORB_DAMAGE, {-1, -1});
    Run(0.6);
    Film("creatures", {0, 0}, 2);

    // The keys go down without going up, so D is still held when the shift key follows, and both
    // stay held through the film. They are let go only afterwards.
    client.scene.input.Add({.kind = InputEvent::Kind::KEY_DOWN, .key = Key::D});
    Run(0.3);
    client.scene.input.Add({.kind = InputEvent::Kind::KEY_DOWN, .key = Key::LEFT_SHIFT});
    Run(0.1);
    Film("dash", {0, 0.5F});
    client.scene.input.Add({.kind = InputEvent::Kind::KEY_UP, .key = Key::LEFT_SHIFT});
    client.scene.input.Add({.kind = InputEvent::Kind::KEY_UP, .key = Key::D});
    // Asked last, so that it covers what the moments above have logged.
    EXPECT_FALSE(client.logger.Contains("there is no picture")) << client.logger.Text();
}

TEST_F(FightJourney, MagicArmourIsSeenAsLongAsItLasts) {
    // Wished before BeginAs, because that call already starts the match.
    client.hub->desiredAbilityType = AbilityType::MAGIC_ARMOR;
    BeginAs(ObjectType::WARRIOR);
    Run(7);       // nothing is ready at once
    Click("14");  // what it costs
    Run(0.3);
    // From the first picture to the last it is 5 times 4, that is 20 seconds.
    Film("armour", {0, 0.5F}, 6, 4);
}

TEST_F(FightJourney, OneSeesOnesOwnEndBeforeTheCardComes) {
    BeginAs(ObjectType::WARRIOR);
    client.hub->localServerManager->KillSelf();
    Run(0.2);
    FilmScreen("own-death");
    // The film takes 5 times 0.35, that is 1.75 seconds, and the word has to be there by its end.
    EXPECT_TRUE(Sees("Defeated"));
}

TEST_F(FightJourney, WhoWinsIsCelebrated) {
    client.hub->desiredRoomMode = NetworkRoomMode::ROYALE_MODE;
    Click("Play");
    const auto isAlive = [this] {
        // Read anew at each asking, since there may be no player yet when the click on "Play"
        // returns.
        own = client.hub->localPlayer;
        return client.hub->gameState == GameState::OFFLINE_PLAYING && own &&
               own->sharedPlayerComponent->playerState == PlayerState::ALIVE;
    };
    ASSERT_TRUE(client.RunUntil(isAlive, 200));
    Run(1);
    client.hub->localServerManager->KillEveryoneElse();
    Await("Victory!");
    FilmScreen("victory");
    ASSERT_TRUE(client.RunUntil([this] { return client.hub->gameState == GameState::ENDING_SCREEN; }));
    Run(2);
    TakePicture("victory");
}

/// A fight behind trees, beside shores on which grass and bricks end in round corners.
TEST_F(FightJourney, NobodyFightsHiddenByWhatStandsInFront) {
    BeginAs(ObjectType::WARRIOR);
    GameGrid& ground = client.hub->sharedGameManager->gridManager->terrainGrid;
    const Vector2i here = Vector2i::Round({own->Position().x, own->Position().y});
    // Both corners belong to the area and count from the player's rounded cell: {-7, -1} to {-3,
    // 3} covers 5 by 5 cells.
    const auto lay = [&](Vector2i from, Vector2i to, TerrainType type) {
        for (int y = from.y; y <= to.y; ++y) {
            for (int x = from.x; x <= to.x; ++x)
                ground.SetValueUsingXYCoordinate({here.x + x, here.y + y}, static_cast<std::uint16_t>(type));
        }
    };
    lay({-7, -1}, {-3, 3}, TerrainType::WATER);
    // Laid after the water, or the water would cover it again. These 3 by 3 cells leave a ring of
    // water one cell wide around them, and so do the bricks on the other side.
    lay({-6, 0}, {-4, 2}, TerrainType::TALL_GRASS);
    lay({3, -1}, {7, 3}, TerrainType::WATER);
    lay({4, 0}, {6, 2}, TerrainType::CASTLE_FLOOR);
    Put(ObjectType::CREEP_WARRIOR, {1, 0});
    std::vector<const SpriteRenderer*> trees;
    // The four trees stand a little below the line of the fighters. The one at x = 1, trees[2], is
    // in front of the creep and has to fade, while the one at x = -1, trees[0], has nobody behind
    // it and stays solid.
    for (const float x : {-1.0F, 0.0F, 1.0F, 2.0F})
        trees.push_back(&Put(ObjectType::TREE, {x, -0.6F}).Get<SpriteRenderer>());
    Run(1);
    TakePicture("fight-behind-trees");
    EXPECT_LT(trees[2]->color.a, 0.7F);
    EXPECT_EQ(trees[0]->color.a, 1) << "nobody is behind it";
}

}  // namespace
}  // namespace zandrel
