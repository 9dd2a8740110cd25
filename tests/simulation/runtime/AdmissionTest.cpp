#include <gtest/gtest.h>

#include "protocol/TextLimits.h"
#include "protocol/events/DisconnectPlayerEvent.h"
#include "protocol/events/PlayerJoinEvent.h"
#include "protocol/events/PlayerLeaveEvent.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/PlayerLoadout.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Arena.h"
#include "simulation/match/MatchReports.h"
#include "simulation/match/MatchRoom.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

struct QuietRoom : Arena {
    QuietRoom() {
        Start(PrivateRoom());
        log.Clear();
    }
};

TEST(AdmissionTest, AUserWhoReturnsReplacesTheOldConnection) {
    QuietRoom arena;
    arena.Join(1, ObjectType::WIZARD, "ann");
    arena.Join(2);
    arena.Join(3);
    arena.Join(4, ObjectType::WIZARD, "ann");
    arena.Run(4.9);
    EXPECT_TRUE(arena.match->GetPlayerComponent(1)) << "it has time to read why";
    EXPECT_EQ(arena.Received<DisconnectPlayerEvent>(1).size(), 1U);
    arena.Run(0.3);
    EXPECT_EQ(arena.removedActors, (std::map<int, std::string>{{1, "Duplicate player"}}));
    EXPECT_FALSE(arena.match->GetPlayerComponent(1));
    EXPECT_EQ(arena.match->playerComponents.Size(), 3U) << "who has no account is nobody's duplicate";
    ASSERT_EQ(arena.Received<PlayerLeaveEvent>(2).size(), 1U);
    EXPECT_EQ(arena.Received<PlayerLeaveEvent>(2)[0].serverObjectID, 1);
    EXPECT_EQ(arena.Received<PlayerJoinEvent>(2).size(), 3U);
}

TEST(AdmissionTest, SomeAreNotLetIn) {
    QuietRoom arena;
    arena.Join(1);
    EXPECT_FALSE(arena.Admit({.actorNumber = 1}, ObjectType::ROGUE)) << "the number is in use";
    EXPECT_EQ(arena.match->GetPlayerComponent(1)->gameObject->objectType, ObjectType::WIZARD);
    EXPECT_FALSE(arena.Admit({.actorNumber = 2}, ObjectType::FIRE_ELEMENTAL)) << "no guardian";
    EXPECT_TRUE(arena.Admit({.actorNumber = 2}));

    arena.ChangeTo(NetworkGameMode::ROYALE_MODE);
    EXPECT_FALSE(arena.Admit({.actorNumber = 3})) << "the match has begun";
    ASSERT_TRUE(arena.Admit({.actorNumber = 3, .forceSpectateMode = true}));
    EXPECT_TRUE(arena.match->GetPlayerComponent(3)->sharedPlayerComponent->IsSpectator());
    EXPECT_EQ(arena.match->matchReports->numSpectatorsJoinedDuringPlaying, 1);

    arena.Run(2);
    arena.match->SetModeEndTime(1);
    EXPECT_FALSE(arena.Admit({.actorNumber = 4, .forceSpectateMode = true})) << "the match is over";
    EXPECT_TRUE(arena.match->matchRoom->IsClosed());
    EXPECT_EQ(arena.match->playerComponents.Size(), 3U);
}

TEST(AdmissionTest, NamesAreCutAtACharacter) {
    const QuietRoom arena;
    PlayerAdmission admission{.actorNumber = 1, .userID = std::string(MAX_NAME_BYTES + 1, 'u')};
    while (admission.nickName.size() <= MAX_NAME_BYTES)
        admission.nickName += "\u00e9\u4e16";
    PlayerLoadout loadout;
    loadout.selectedCharacter = ObjectType::WIZARD;
    ASSERT_TRUE(arena.match->objectManager->CreatePlayerObject(admission, loadout));
    const PlayerComponent& player = *arena.match->GetPlayerComponent(1);
    EXPECT_EQ(player.userID, "") << "half an account is none";
    EXPECT_LE(player.nickName.size(), MAX_NAME_BYTES);
    EXPECT_TRUE(admission.nickName.starts_with(player.nickName));
    EXPECT_NE(static_cast<unsigned char>(admission.nickName[player.nickName.size()]) & 0xC0U, 0x80U);
}

}  // namespace
}  // namespace zandrel
