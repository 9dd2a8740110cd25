/*
 * Checks what the displays of a match make of the data they are given: the text of a countdown,
 * the enemies left in a wave, the names of crystals and the panels of two camps. The wave tests
 * first set phase, stage and wave and then feed in a status with counts, because the list of
 * enemies is joined from both. The crystal and camp tests build a stage or client of their own.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/app/LumoLocalization.h"
#include "client/hud/ClientDefenseModeManager.h"
#include "client/hud/ClientTeamLeaderboardManager.h"
#include "client/hud/MapPoisonTimerUI.h"
#include "client/hud/TeamScoreUI.h"
#include "client/objects/Stage.h"
#include "client/ui/Bar.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Text.h"
#include "protocol/events/TeamLeaderBoardEvent.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

// Seconds are rounded up, so 125.2 reads 02:06. The form is chosen before the rounding: 59.5 is
// still below a minute and reads :60. From zero on, dots take over: one at 0, two at -0.2, three
// at -0.4 and one again at -0.5.
TEST(ModeDisplayTest, TheTimeOfTheZoneIsWrittenAsPlayersKnowIt) {
    const struct {
        float seconds;
        const char* text;
    } cases[] = {{125, "02:05"}, {125.2F, "02:06"}, {45, ":45"},    {59.5F, ":60"},
                 {0, "."},       {-0.2F, ".."},     {-0.4F, "..."}, {-0.5F, "."}};
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(MapPoisonTimerUI::FormatTime(seconds), text) << seconds;
}

struct WavesTest : testing::Test {
    void SetUp() override { ASSERT_TRUE(client.Play()); }

    // Wave and players are narrowed to eight bits, so they have to stay within 255; the 200 used
    // further down still fits.
    static SetDefenseModeStateEvent Phase(DefenseModeState state, const char* stage, int wave, int players) {
        SetDefenseModeStateEvent event;
        event.defenseModeState = state;
        event.stageId = stage;
        event.waveNumber = static_cast<std::uint8_t>(wave);
        event.numPlayersAtStartOfWave = static_cast<std::uint8_t>(players);
        return event;
    }

    TestClient client;
    // Bound while the fixture is constructed, so client has to be declared before it. The match
    // starts later, in SetUp.
    ClientDefenseModeManager& waves =
        *client.hub->object.FindBelow<ClientDefenseModeManager>(SceneObject::Finding::ALL);
};

// The first wave of this stage sends pikemen from two sides and rats from a third.
TEST_F(WavesTest, CreepsOfAKindAreCountedTogetherUntilTheyAreBeaten) {
    using Enemies = std::vector<ClientDefenseModeManager::Enemy>;
    waves.ConsumeSetDefenseModeStateEvent(Phase(DefenseModeState::PREPARATION, "easy", 0, 3));
    // What is still to spawn is added to what is alive, entry by entry. Pikemen are entries 0 and
    // 3, (2 + 1) + (1 + 0) = 4, and rats are entry 2, 6 + 0 = 6.
    waves.ConsumeDefenseModeStatusEvent(
        {.crystalHPs = {900}, .creepsToSpawn = {2, 0, 6, 1}, .creepsAlive = {1, 0, 0, 0}});
    EXPECT_EQ(waves.Enemies(), (Enemies{{ObjectType::PIKEMAN, 2, 4}, {ObjectType::RAT, 5, 6}}));
    waves.ConsumeSetDefenseModeStateEvent(Phase(DefenseModeState::BATTLE, "easy", 0, 3));
    // Two living rats are all that remains; a kind whose sum is zero leaves the list.
    waves.ConsumeDefenseModeStatusEvent(
        {.crystalHPs = {900}, .creepsToSpawn = {0, 0, 0, 0}, .creepsAlive = {0, 0, 2, 0}});
    EXPECT_EQ(waves.Enemies(), (Enemies{{ObjectType::RAT, 5, 2}}));
}

TEST_F(WavesTest, AServerWithOtherStagesDoesNoHarm) {
    // A stage that the client does not know gives the counts no kinds to belong to, so the list
    // stays empty.
    waves.ConsumeSetDefenseModeStateEvent(Phase(DefenseModeState::PREPARATION, "moon", 0, 1));
    waves.ConsumeDefenseModeStatusEvent({.crystalHPs = {1}, .creepsToSpawn = {1, 2, 3}, .creepsAlive = {1}});
    EXPECT_TRUE(waves.Enemies().empty());
    // The stage is known, but the wave number is 200 and the status is empty. Nothing is compared
    // here; taking both in without a crash is enough.
    waves.ConsumeSetDefenseModeStateEvent(Phase(DefenseModeState::PREPARATION, "easy", 200, 1));
    waves.ConsumeDefenseModeStatusEvent({});
    waves.ConsumeSetDefenseModeStateEvent(Phase(DefenseModeState::PREPARATION, "easy", 0, 1));
    // The two lists of counts need not be equally long, and surplus entries add no kinds: the wave
    // still has its two.
    waves.ConsumeDefenseModeStatusEvent({.creepsToSpawn = {1, 2, 3, 4, 5, 6}, .creepsAlive = {1}});
    EXPECT_EQ(waves.Enemies().size(), 2U);
}

// A lone crystal gets no name. The others are named in the order in which they are put: of (2, 4),
// (4, 4) and (3, 3) the lowest is South, and the upper two are told apart by x.
TEST(CrystalTest, EachIsCalledAfterItsSide) {
    const struct {
        std::vector<KessVec2> places;
        std::vector<std::string> names;
    } cases[] = {{{{3, 3}}, {}},
                 {{{2, 4}, {4, 4}, {3, 3}}, {"West", "East", "South"}},
                 {{{3, 5}, {1, 3}, {5, 3}, {3, 1}}, {"North", "West", "East", "South"}}};
    for (const auto& each : cases) {
        // Each case needs a stage of its own, or the crystals of the case before would count as
        // well.
        Stage stage;
        for (const KessVec2& place : each.places)
            stage.Put(ObjectType::DEFENSE_CRYSTAL, place);
        std::vector<std::string> names;
        const auto& waves = *stage.hub->object.FindBelow<ClientDefenseModeManager>(SceneObject::Finding::ALL);
        for (const char* name : waves.CrystalNames())
            names.push_back(Translate(stage.hub->object, name));
        EXPECT_EQ(names, each.names);
    }
}

TEST(TeamScoreTest, OneNumberTellsScoreAndHealthOfACamp) {
    TestClient client;
    SharedGameManager& rules = *client.hub->sharedGameManager;
    rules.currentGameMode = NetworkGameMode::RED_VS_BLUE_MODE;
    auto& camps = *client.hub->uiManager->object.FindBelow<ClientTeamLeaderboardManager>(SceneObject::Finding::ALL);
    camps.object.SetActive(true);
    // The low part, 0x32, is 50 and is shown as 50%. The rest, 0x4000, is 2 times 0x2000 and is
    // shown as a score of 2.
    constexpr int TWO_TOWERS_AND_HALF_OF_THE_HEALTH = 0x4032;
    // Only one camp is in the update; the other has to show a score of 0 and full health.
    camps.UpdateTeamScores({{{SharedGameManager::SOLA_TEAM_ID, TWO_TOWERS_AND_HALF_OF_THE_HEALTH, 0}}});
    client.hub->NetworkGameStateChangedEvent.Raise(NetworkGameState::ENDING_SCREEN, 2);  // the results show it, too
    for (const TeamScoreUI* camp : camps.object.FindAllBelow<TeamScoreUI>(SceneObject::Finding::ALL)) {
        const bool isSola = camp->TeamID() == SharedGameManager::SOLA_TEAM_ID;
        EXPECT_EQ(camp->nameText->GetText(), isSola ? "SOLA" : "LUMA");
        EXPECT_EQ(camp->scoreText->GetText(), isSola ? "2" : "0");
        EXPECT_EQ(camp->healthText->GetText(), isSola ? "50%" : "100%");
        EXPECT_FLOAT_EQ(camp->bar->Share(), isSola ? 0.5F : 1);
        EXPECT_FALSE(camp->people->IsActive()) << "nobody is known";
    }
}

}  // namespace
}  // namespace zandrel
