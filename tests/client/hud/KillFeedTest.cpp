/*
 * Checks the lines that tell who was beaten, who joined and who left. Names enter through the
 * roster under a player's id, and deaths and connections are raised as events, as the network
 * would do. The lines are then read back from the texts on the screen. Ids and the passing of time
 * decide what is expected, so the order of the steps counts.
 */
#include "HudTest.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/PlayerHandler.h"
#include "protocol/events/SharedPlayerDataEvent.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {
namespace {

struct KillFeedTest : HudTest {
    void Join(int id, const char* name) {
        SharedPlayerDataEvent data;
        data.userName = name;
        hub->metagameManager->SetSharedPlayerData(id, data);
    }
    // A killer of 0 stands for nobody, and an id that never joined is told as somebody.
    void Kill(int victim, int killer) {
        hub->networkManager->PlayerKilledEvent.Raise(static_cast<std::uint16_t>(victim),
                                                     static_cast<std::uint16_t>(killer), AbilityType::BULLET_FIRE);
    }
};

TEST_F(KillFeedTest, NamesAreShownAsTheirPlayersWroteThem) {
    Join(2, "<size=90>Mira");
    // Looks like a placeholder, but must not be filled in when the line is put together.
    Join(3, "{victimName}");
    Kill(3, 2);
    EXPECT_TRUE(Sees("<size=90>Mira"));
    EXPECT_TRUE(Sees("{victimName}"));
    Kill(2, 0);
    EXPECT_TRUE(Sees("<size=90>Mira was beaten"));
    Kill(9, 2);
    EXPECT_TRUE(Sees("<size=90>Mira has beaten somebody"));
    Kill(9, 0);
    EXPECT_TRUE(Sees("Somebody was beaten"));
}

TEST_F(KillFeedTest, EachLineStaysForFiveSeconds) {
    Join(2, "Mira");
    Join(3, "Kenji");
    Kill(2, 0);
    Run(3);
    for (int more = 0; more < 6; ++more)
        Kill(3, 0);
    EXPECT_TRUE(Sees("Mira was beaten")) << "however many come";
    // Mira's line is now 5.1 s old and Kenji's only 2.1 s.
    Run(2.1);
    EXPECT_FALSE(Sees("Mira was beaten"));
    EXPECT_TRUE(Sees("Kenji was beaten"));
    hub->uiManager->ChangeUIState(UIState::DEATH);
    EXPECT_FALSE(Sees("Kenji was beaten"));
}

TEST_F(KillFeedTest, TowersHaveTheColourOfTheirSide) {
    ASSERT_TRUE(Play(NetworkRoomMode::RVB));
    // Set again, since playing a match has moved the state on from the one the fixture chose.
    hub->uiManager->ChangeUIState(UIState::PLAYING);
    const int ownTeam = hub->localPlayer->sharedPlayerComponent->teamID;
    const auto colorOfTower = [&](int team) {
        Put(ObjectType::MAIN_TOWER).Get<ZandrelObjectComponent>().teamID = static_cast<std::uint16_t>(team);
        // The tower put last is the killer, known by lastID.
        Kill(hub->localPlayer->ServerObjectID(), lastID);
        std::optional<Color> color;
        hub->uiManager->object.ForEachBelow<Text>(SceneObject::Finding::ACTIVE, [&](const Text& text) {
            // Earlier towers may still have their line, so the last text found counts.
            if (text.GetText() == "Tower") color = text.color;
        });
        return color;
    };
    const std::optional<Color> own = colorOfTower(ownTeam);
    ASSERT_TRUE(own);
    EXPECT_GT(own->b, own->r);
    const std::optional<Color> other = colorOfTower(ownTeam + 1);
    EXPECT_GT(other->r, other->b);
}

TEST_F(KillFeedTest, WhoComesAndGoesIsTold) {
    hub->PlayerConnectionEvent.Raise(5, " Yara ", true);
    EXPECT_TRUE(Sees("Yara has joined"));
    hub->gameState = GameState::ONLINE_PLAYING;
    // The beaten one has to come first: a line that is shown stays for seconds, and no time passes
    // between the rounds.
    for (const bool isBeaten : {true, false}) {
        auto& player = *Put(ObjectType::WIZARD).Find<PlayerHandler>();
        // Has to be set before the object is deleted, as the line is decided only when the
        // connection ends.
        player.sharedPlayerComponent->playerState = isBeaten ? PlayerState::WAITING_RESPAWN : PlayerState::ALIVE;
        Delete();
        hub->PlayerConnectionEvent.Raise(lastID, "Kenji", false);
        EXPECT_EQ(Sees("Kenji has left"), !isBeaten);
    }
}

}  // namespace
}  // namespace zandrel
