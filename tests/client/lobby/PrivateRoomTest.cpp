/*
 * Lets friends meet in a private room on a shared backend. One client creates the room through the
 * dialog and waits until it is inside; another then follows the invitation link, or the first
 * gives up the room while its match still runs. The tests compare room numbers and the private
 * flag in the shared rules.
 */
#include <gtest/gtest.h>

#include "client/Friends.h"
#include "client/account/ProgramNews.h"
#include "client/connection/GameServerManager.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/PrivateGameDialogs.h"
#include "client/lobby/PrivateRoomLinkManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

struct PrivateRoomTest : testing::Test {
    /// The only button of a question.
    static void Answer(TestClient& client) {
        client.hub->dialogManager->object.FindBelow<BasicButton>()->button.Click();
        client.Frames(5, 0.1);  // until it has gone
    }

    // Declared before the client, which is built from it and has to be destroyed first.
    Friends friends;
    Friends::Friend mira{friends};
};

TEST_F(PrivateRoomTest, ALinkLeadsIntoIt) {
    mira.hub->dialogManager->ShowFramed<CreatePrivateGameDialogContent>("").OnCreateButtonClicked();
    ASSERT_TRUE(friends.Until([&] { return mira.hub->gameServerManager->InRoom(); })) << mira.logger.Text();
    std::string link;
    mira.hub->lobby->privateRoomLinkManager->GetPrivateRoomInviteDynamicLink(
        [&](const std::string& made) { link = made; });
    EXPECT_EQ(link, "zandrel://play/?room=" + mira.hub->gameServerManager->RoomID());

    Friends::Friend sven{friends};
    // An open question holds the link back: it is accepted at once, but the client stays in the
    // lobby until the question is answered.
    sven.hub->dialogManager->ShowOneButton("", "", "");
    EXPECT_TRUE(sven.scene.System<ProgramNews>().links.OnDeepLinkActivated(link));
    friends.Run(1);
    EXPECT_EQ(sven.hub->gameState, GameState::LOBBY) << "the question has not been answered";
    Answer(sven);
    ASSERT_TRUE(friends.Until([&] { return sven.hub->gameServerManager->InRoom(); })) << sven.logger.Text();
    EXPECT_EQ(sven.hub->gameServerManager->RoomID(), mira.hub->gameServerManager->RoomID());
}

TEST_F(PrivateRoomTest, WhoJoinsATeamMeanwhileIsOutOfItAfterTheMatch) {
    mira.hub->dialogManager->ShowFramed<CreatePrivateGameDialogContent>("").OnCreateButtonClicked();
    ASSERT_TRUE(friends.Until([&] { return mira.hub->gameServerManager->InRoom(); })) << mira.logger.Text();
    const SharedGameManager& shared = *mira.hub->sharedGameManager;
    // Clearing the room during the match must not touch the flag in the shared rules yet. It falls
    // only after the game has been left and a moment has run.
    mira.hub->gameServerManager->ClearPrivateRoom();
    EXPECT_TRUE(shared.isPrivateRoom) << "the server still plays on its map";
    mira.hub->LeaveGame();
    friends.Run(0.1);
    EXPECT_FALSE(shared.isPrivateRoom);
    EXPECT_TRUE(mira.hub->desiredPrivateRoomCode.empty());
}

}  // namespace
}  // namespace zandrel
