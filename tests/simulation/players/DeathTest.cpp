/*
 * Kills, respawns and watches players in a small simulated match and checks what the server then
 * holds and what the other clients are told. Most tests build a Battle, strike someone down
 * through Kill, let the clock go on with Run, and read the outcome from the player component, its
 * statistics or the events received by a client. Time matters: a victim waits about three seconds
 * before it comes back, so the length of each Run decides which state is seen. Other tests cover
 * whom the dead may watch and how a match result is sent, repeated and reported to its player.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "protocol/events/ChangePlayerStateEvent.h"
#include "protocol/events/ChatEvent.h"
#include "protocol/events/ContinuePlayEvent.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/FollowNextPlayerEvent.h"
#include "protocol/events/SharedPlayerDataEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

/// Players 1 and 2 are a team, 3 is their opponent.
struct Battle : Duel {
    // Fighter number n stands at (n, 0), so 1 and 2 are neighbours and 3 is one unit further.
    // Tests that compare places rely on this, such as the one that expects player 1 to return
    // close to (1, 0).
    explicit Battle(const ::Configuration::Configuration& configuration = SmallConfiguration())
        : Duel(configuration, 2) {
        for (int id = 1; id <= 3; ++id)
            Fighter(id, {static_cast<float>(id), 0});
        Run(0.1);
    }
    // Reads the state on the server, not what a client has been told.
    PlayerState StateOf(int id) const { return Player(id).player->sharedPlayerComponent->playerState; }
    // Puts a guardian into the player's inventory, looked up by its meta ID. Without this entry a
    // wish to go on as that guardian is refused.
    void Give(int id, ObjectType guardian) {
        const MetaID item = match->sharedGameManager->configurationManager->GetMetaID(guardian);
        Player(id).player->sharedPlayerComponent->sharedPlayerData.metagameInventory.push_back(
            {.metaID = item, .spent = 0});
    }
    // Kills through the ordinary damage path, so gold, items, scores and the respawn wait follow
    // as in a match.
    void Kill(int victim, int killer) {
        // The change of -9999 is far beyond the 1000 health of a wizard and the 1500 of a warrior.
        // As opponentsOnly is false, the blow also lands on a teammate or on the killer itself,
        // which the scoring test needs.
        Strike(Player(victim), {.ownerID = static_cast<std::uint16_t>(killer),
                                .changeInHealth = -9999,
                                .opponentsOnly = false,
                                .sourceAbility = AbilityType::BULLET_FIRE});
    }
};

// With evenAlive false, a living player stays alive and lastKillerID stays 0. With it true, the
// player dies in the name of the bot, here player 3, but the bot gets no kill for it.
TEST(DeathTest, WhoLivesWatchesABotOnlyAfterDyingByIt) {
    for (const bool evenAlive : {false, true}) {
        Battle arena;
        // FollowNextBot needs a bot to find, and this makes player 3 the one candidate.
        arena.Player(3).player->isServerAIPlayer = true;
        PlayerComponent& player = *arena.Player(1).player;
        player.FollowNextBot(true, evenAlive);
        EXPECT_EQ(arena.StateOf(1) == PlayerState::ALIVE, !evenAlive);
        EXPECT_EQ(player.lastKillerID, evenAlive ? 3 : 0);
        EXPECT_EQ(arena.Player(3).player->numKills, 0) << "nobody is credited";
    }
}

// Whatever is held is split evenly: 46 gives heaps of 3, 10 and 10, which make 23, and leaves 23.
// Heaps and rest must add up to the old amount, so that dying neither creates nor destroys gold.
TEST(DeathTest, HalfTheGoldFallsInHeaps) {
    const struct {
        float held;
        std::vector<float> heaps;
        float kept;
    } cases[] = {{46, {3, 10, 10}, 23}, {14, {2, 5}, 7}, {6, {1, 1, 1}, 3}, {2, {1}, 1}, {0, {}, 0}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.held);
        Battle arena;
        SharedAbilityHandler& numbers = Duel::NumbersOf(arena.Player(1));
        numbers.SetStatisticValue(StatisticType::GOLD, expected.held);
        arena.Kill(1, 3);
        std::vector<float> heaps;
        for (const ZandrelObject* loot : arena.All(ObjectType::LOOT))
            heaps.push_back(Duel::NumbersOf(*loot).GetStatisticValue(StatisticType::GOLD));
        // The order in which the heaps are found does not matter, so they are sorted, and the
        // expected lists must be written in ascending order.
        std::sort(heaps.begin(), heaps.end());
        EXPECT_EQ(heaps, expected.heaps);
        EXPECT_EQ(numbers.GetStatisticValue(StatisticType::GOLD), expected.kept);
    }
}

// The wall is the desired ability and survives death, while the turret and the potion lie on the
// ground as two items.
TEST(DeathTest, WhatOneFoundFallsAndWhatOneChoseStays) {
    Battle arena;
    SharedAbilityHandler& numbers = Duel::NumbersOf(arena.Player(1));
    arena.Player(1).player->SetDesiredAbility(AbilityType::WALL);
    for (const AbilityType ability : {AbilityType::WALL, AbilityType::TURRET, AbilityType::HEALTH_POTION})
        numbers.AddAbilityToCurrentAbilities(ability, 2, 1);
    arena.Kill(1, 3);
    std::size_t fallen = 0;
    // An item may fall as either of the two object types, so both are counted together.
    for (const ObjectType item : {ObjectType::DROPPED_ITEM, ObjectType::DROPPED_ITEM_COMMON})
        fallen += arena.All(item).size();
    EXPECT_EQ(fallen, 2U);
    // Seven seconds are well past the wait, and the player is still RESPAWNING then. The abilities
    // are read after the return because that is when they are settled.
    arena.Run(7);
    ASSERT_EQ(arena.StateOf(1), PlayerState::RESPAWNING);
    EXPECT_TRUE(numbers.DoesHaveAbility(AbilityType::WALL, 1));
    EXPECT_FALSE(numbers.DoesHaveAbility(AbilityType::TURRET, 1));
}

TEST(DeathTest, WhoLearnsGoesOnWhereTheyFell) {
    Battle arena;
    arena.match->sharedGameManager->currentGameMode = NetworkGameMode::TUTORIAL;
    SharedAbilityHandler& numbers = Duel::NumbersOf(arena.Player(1));
    numbers.AddAbilityToCurrentAbilities(AbilityType::TURRET, 1, 1);
    arena.Put(ObjectType::TURRET, {1, 3}, 1);
    arena.Kill(1, 3);
    arena.Run(7);
    ASSERT_EQ(arena.StateOf(1), PlayerState::RESPAWNING);
    EXPECT_LT(KessVec2::Distance(Duel::PlaceOf(arena.Player(1)), {1, 0}), 1.5F);
    EXPECT_TRUE(numbers.DoesHaveAbility(AbilityType::TURRET, 1));
    EXPECT_EQ(arena.All(ObjectType::TURRET).size(), 1U) << "and so does what they have built";
}

// Each respawn hands out the chosen ability anew, and in this mode the old one is still there. The
// level must stay 1 through three lives instead of rising by one each time.
TEST(DeathTest, WhatOneChoseDoesNotGrowByDying) {
    Battle arena;
    arena.match->sharedGameManager->currentGameMode = NetworkGameMode::DEFENSE;  // where everything is kept
    PlayerComponent& player = *arena.Player(1).player;
    player.SetDesiredAbility(AbilityType::WALL);
    for (int life = 0; life < 3; ++life) {
        player.RespawnNearTeammate();
        EXPECT_EQ(Duel::NumbersOf(arena.Player(1)).GetMetaLevelForAbility(AbilityType::WALL), 1);
    }
}

// An ability that is kept must also keep the effect it had when equipped, exactly once: 0.25 after
// the respawn, not 0 and not 0.5. Where the ability is lost, its bonus goes with it.
TEST(DeathTest, WhatIsKeptWorksOn) {
    auto configuration = SmallConfiguration();
    AddAbility(configuration, R"({"abilityType": "DAMAGE_BONUS", "target": {"targetType": "SELF"},
        "equipEffects": [{"changeStatistic": {"statisticType": "DAMAGE_BONUS", "change": 0.25}}]})");
    Battle arena(configuration);
    const SharedAbilityHandler& numbers = Duel::NumbersOf(arena.Player(1));
    ASSERT_TRUE(arena.Player(1).player->AddAbilityIfPossible(AbilityType::DAMAGE_BONUS, 1, 0));
    EXPECT_EQ(numbers.GetStatisticValue(StatisticType::DAMAGE_BONUS), 0.25F);
    // The order matters: the keeping mode comes first, because the second respawn takes the
    // ability away.
    for (const bool keeps : {true, false}) {
        arena.match->sharedGameManager->currentGameMode =
            keeps ? NetworkGameMode::DEFENSE : NetworkGameMode::WAITING_KILLS;
        arena.Player(1).player->RespawnNearTeammate();
        EXPECT_EQ(numbers.DoesHaveAbility(AbilityType::DAMAGE_BONUS, 0), keeps);
        EXPECT_EQ(numbers.GetStatisticValueIfExists(StatisticType::DAMAGE_BONUS, 0), keeps ? 0.25F : 0);
    }
}

// A kill of an opponent gives one kill and one point, that of a teammate gives neither, and
// killing oneself costs a point.
TEST(DeathTest, OnlyAnOpponentsDeathCounts) {
    const struct {
        const char* name;
        int killer;
        int kills;
        int score;
    } cases[] = {{"an opponent", 3, 1, 1}, {"a teammate", 2, 0, 0}, {"oneself", 1, 0, 4}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Battle arena;
        SharedLeaderboardManager& board = *arena.match->sharedGameManager->sharedLeaderBoardManager;
        // The score starts at 5 so that the loss can be seen as 4.
        if (expected.killer == 1) board.SetScore(1, 5);
        arena.Kill(1, expected.killer);
        EXPECT_EQ(arena.Player(expected.killer).player->numKills, expected.kills);
        EXPECT_EQ(board.GetScore(static_cast<std::uint16_t>(expected.killer)).score, expected.score);
    }
}

// Follows one death through all its states: waiting at 2.8 seconds, RESPAWNING at 3.2, and ALIVE
// once the spawning time is over. Health and mana are already full when RESPAWNING begins.
TEST(DeathTest, OneComesBackNearAFriendWhereItIsAnnounced) {
    Battle arena;
    SharedAbilityHandler& numbers = Duel::NumbersOf(arena.Player(1));
    arena.Kill(1, 3);
    arena.Run(2.8);
    EXPECT_EQ(arena.StateOf(1), PlayerState::WAITING_RESPAWN);
    EXPECT_EQ(arena.Player(1).player->followPlayerID, 1) << "it sees its own body";
    arena.Run(0.4);
    ASSERT_EQ(arena.StateOf(1), PlayerState::RESPAWNING);
    EXPECT_EQ(Duel::HealthOf(arena.Player(1)), 1000);
    EXPECT_EQ(numbers.GetStatisticValue(StatisticType::MANA), 30);

    const KessVec2 place = Duel::PlaceOf(arena.Player(1));
    const KessVec2 away = place - Duel::PlaceOf(arena.Player(2));
    // The distance to the teammate is measured along the axes, |x| + |y|, and not as the crow
    // flies. One unit of tolerance is allowed at both ends.
    EXPECT_GE(std::abs(away.x) + std::abs(away.y), PlayerComponent::MIN_RESPAWN_DISTANCE - 1);
    EXPECT_LE(std::abs(away.x) + std::abs(away.y), PlayerComponent::MAX_RESPAWN_DISTANCE + 1);
    // The last change of state that the opponent heard of must carry the very place where the
    // server has put the player, or the client would show them elsewhere.
    const auto told = arena.Received<ChangePlayerStateEvent>(3).back();
    EXPECT_EQ(told.state, PlayerState::RESPAWNING);
    EXPECT_EQ((KessVec2{told.xPosition, told.yPosition}), place);
    arena.Run(arena.match->sharedGameManager->gameData->playerTimeSpawning + 1.5);
    EXPECT_EQ(arena.StateOf(1), PlayerState::ALIVE);
}

// A wish is granted when the player is dead, owns the guardian and asks for something playable. In
// the other cases the player stays a wizard.
TEST(DeathTest, OneMayGoOnAsSomebodyElse) {
    const struct {
        const char* name;
        bool isDead;
        ObjectType wish;
        ObjectType type;
        // The inventory holds a warrior unless a case says otherwise; the second case owns a rogue
        // instead and is refused.
        ObjectType owned = ObjectType::WARRIOR;
    } cases[] = {
        {"as a warrior", true, ObjectType::WARRIOR, ObjectType::WARRIOR},
        {"as a warrior of somebody else", true, ObjectType::WARRIOR, ObjectType::WIZARD, ObjectType::ROGUE},
        {"as a wall", true, ObjectType::WALL, ObjectType::WIZARD},
        {"while one lives", false, ObjectType::WARRIOR, ObjectType::WIZARD},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Battle arena;
        arena.Give(1, expected.owned);
        const KessVec2 place = Duel::PlaceOf(arena.Player(1));
        if (expected.isDead) arena.Kill(1, 3);
        // The wish goes out right after the death, but it takes effect only when the wait is over,
        // which the checks at 2.8 and 3.2 seconds enclose.
        arena.Send(1, {ContinuePlayEvent{.objectType = expected.wish}});
        arena.Run(2.8);
        EXPECT_EQ(arena.Player(1).objectType, ObjectType::WIZARD) << "nobody waits less for it";
        EXPECT_EQ(arena.StateOf(1), expected.isDead ? PlayerState::WAITING_RESPAWN : PlayerState::ALIVE);
        arena.Run(0.4);
        EXPECT_EQ(arena.Player(1).objectType, expected.type);
        // The refused cases end here; what follows describes a change that went through.
        if (expected.type != expected.wish) continue;
        // Unlike an ordinary respawn, this one skips RESPAWNING: the player is ALIVE at once, on
        // the spot where they fell, with the full 1500 health of a warrior.
        EXPECT_EQ(arena.StateOf(1), PlayerState::ALIVE);
        EXPECT_EQ(Duel::PlaceOf(arena.Player(1)), place);
        EXPECT_EQ(Duel::HealthOf(arena.Player(1)), 1500);
        EXPECT_TRUE(Duel::NumbersOf(arena.Player(1)).DoesHaveAbility(AbilityType::WARRIOR_MELEE, 1));
        // Other clients must hear of a new object and of new player data, or they would go on
        // showing the wizard.
        EXPECT_EQ(arena.Received<CreateObjectEvent>(3).back().objectType, expected.type);
        EXPECT_EQ(arena.Received<SharedPlayerDataEvent>(3).back().selectedCharacter, expected.type);
    }
}

// Going on as somebody else changes the object type of a living entry. Once the player is removed,
// no physics body may be left under the server ID.
TEST(DeathTest, WhoWentOnAsSomebodyElseLeavesNoBodyBehind) {
    Battle arena;
    arena.Give(1, ObjectType::WARRIOR);
    arena.Kill(1, 3);
    arena.Send(1, {ContinuePlayEvent{.objectType = ObjectType::WARRIOR}});
    arena.Run(3.2);
    ASSERT_EQ(arena.Player(1).objectType, ObjectType::WARRIOR);
    arena.match->objectManager->RemovePlayerObject(1, true);
    arena.Run(0.1);
    EXPECT_FALSE(arena.match->sharedGameManager->kessamarManager->GetBodyByServerID(1)) << "it would stop every shot";
}

// With everybody of their team out, the watcher moves around the ring 3, 4, 5: one step on from 3
// leads to 4, three lead back to 3, and one step back leads to 5. The dead players 1 and 2 are
// passed over. Where the option does not allow it, the request changes nothing.
TEST(WatchingTest, TheDeadMayLookAroundWhereTheRoomAllowsIt) {
    using enum SpectateOption;
    const struct {
        const char* name;
        SpectateOption option;
        int creator;
        std::vector<bool> turns;  // true: to the next
        int watched;
        bool isTeamOut = true;
    } cases[] = {
        {"forwards", EVERYONE, 0, {true}, 4},
        {"around the end", EVERYONE, 0, {true, true, true}, 3},
        {"backwards", EVERYONE, 0, {false}, 5},
        {"the creator", CREATOR_ONLY, 1, {true}, 4},
        {"a guest", CREATOR_ONLY, 2, {true}, 3},
        {"nobody", NONE, 1, {true}, 3},
        {"while a friend fights, who must not hear where the others are", EVERYONE, 0, {true, true}, 2, false},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Battle arena;
        arena.Fighter(4, {4, 0});
        arena.Fighter(5, {5, 0});
        arena.match->sharedGameManager->spectateOption = expected.option;
        arena.match->SetPrivateRoomCreator(expected.creator);
        arena.Kill(1, 3);
        if (expected.isTeamOut) arena.Kill(2, 3);
        PlayerComponent& watcher = *arena.Player(1).player;
        watcher.SetFollowPlayerID(expected.isTeamOut ? 3 : 2);
        // The direction travels as a number: 1 asks for the next player and 0 for the previous
        // one.
        for (const bool forward : expected.turns)
            arena.Send(1, {FollowNextPlayerEvent{.direction = static_cast<std::uint8_t>(forward)}});
        EXPECT_EQ(watcher.followPlayerID, expected.watched);
        arena.Run(0.1);
        // The watcher's own object is moved along to the one they watch.
        EXPECT_EQ(Duel::PlaceOf(arena.Player(1)), Duel::PlaceOf(arena.Player(expected.watched)));
    }
}

// A victim without a killer first sees its own body. Once it has picked a friend, the passing of
// time must not replace that choice.
TEST(WatchingTest, WhoHasChosenAFriendGoesOnWatchingThem) {
    Duel arena(SmallConfiguration(), 3);
    // The wait of nine seconds keeps the victim dead during the 3.3 seconds that the test runs.
    arena.match->sharedGameManager->gameData->waitingGameRespawnWait = 9;
    for (const int id : {1, 2, 3, 4})
        arena.Fighter(id, {static_cast<float>(id), 0});
    arena.match->KillPlayer(*arena.Player(1).player, nullptr, true, AbilityType::UNINITIALIZED);
    arena.Run(0.1);
    PlayerComponent& watcher = *arena.Player(1).player;
    ASSERT_EQ(watcher.followPlayerID, 1);
    watcher.SetFollowPlayerID(2);
    arena.Run(3.2);
    EXPECT_EQ(watcher.followPlayerID, 2);
}

// --- The result ----------------------------------------------------------------------------------------------------

TEST(MatchResultTest, IsSentAgainOnceAndItsFateIsTold) {
    struct Answer {
        bool success;
        std::string content;
    };
    const struct {
        const char* name;
        std::vector<Answer> answers;
        PlayerMatchResultState state;
        std::size_t numSent;
        std::string lastWord;  // the command that the client receives; empty: the result itself
    } cases[] = {
        {"booked", {{true, R"({"medalsAdded": 7, "score": 300})"}}, PlayerMatchResultState::SUCCEEDED, 1, ""},
        {"booked without a word", {{true, ""}}, PlayerMatchResultState::SUCCEEDED, 1, "/PlayerMatchResultSuccess"},
        {"booked with nonsense",
         {{true, R"({"medalsAdded": "many"})"}},
         PlayerMatchResultState::SUCCEEDED,
         1,
         "/PlayerMatchResultSuccess"},
        {"booked at the second attempt",
         {{false, "busy"}, {true, ""}},
         PlayerMatchResultState::SUCCEEDED,
         2,
         "/PlayerMatchResultSuccess"},
        {"refused", {{false, "busy"}, {false, "no"}}, PlayerMatchResultState::FAILED, 2, "/PlayerMatchResultFailed"},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Battle arena;
        PlayerComponent& player = *arena.Player(1).player;
        // The second call must not send anything, as the first result is still under way.
        player.SendPlayerMatchResultIfNeeded(true);
        player.SendPlayerMatchResultIfNeeded(true);
        EXPECT_EQ(arena.results.size(), 1U);
        for (const Answer& answer : expected.answers)
            player.NotifyOfPlayerMatchResult(answer.success, answer.content);
        EXPECT_EQ(player.GetPlayerMatchResultSentState(), expected.state);
        EXPECT_EQ(arena.results.size(), expected.numSent);
        arena.Run(0.2);
        const auto words = arena.Received<ChatEvent>(1);
        const auto results = arena.Received<PlayerMatchResult>(1);
        ASSERT_FALSE(words.empty());
        EXPECT_TRUE(words.front().freeChatMessage.starts_with("/PMRRequested"));
        if (expected.lastWord.empty()) {
            ASSERT_EQ(results.size(), 1U);
            // The medals come from the answer's text, whereas the ID of the player is filled in by
            // the server, since the answer does not contain it.
            EXPECT_EQ(results[0].medalsAdded, 7);
            EXPECT_EQ(results[0].serverObjectID, 1);
        } else {
            EXPECT_TRUE(results.empty());
            EXPECT_TRUE(words.back().freeChatMessage.starts_with(expected.lastWord)) << words.back().freeChatMessage;
        }
    }
}

// The pending respawn must die with the player object. Ten seconds are far more than the wait of
// three, so a respawn left over would have been announced to player 3 by then.
TEST(DeathTest, WhoLeavesDeadDoesNotComeBack) {
    Battle arena;
    arena.Kill(1, 3);
    arena.ChangeTo(NetworkGameMode::WAITING_KILLS, NetworkGameState::ENDING_SCREEN);
    arena.match->objectManager->RemovePlayerObject(1, true);
    arena.Run(10);
    for (const auto& change : arena.Received<ChangePlayerStateEvent>(3))
        EXPECT_FALSE(change.serverObjectID == 1 && change.state == PlayerState::RESPAWNING);
}

}  // namespace
}  // namespace zandrel
