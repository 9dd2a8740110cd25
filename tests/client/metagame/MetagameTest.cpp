/*
 * Tests what the client knows of a player's account: how MetagameManager reads the backend's JSON,
 * what it tells its listeners, and what has to vanish when the account changes. The MetagameTest
 * cases feed one client with documents built from a common template, mostly without a backend's
 * answer. The account tests use Friends, which brings a backend, and wait with Until for its
 * answers. KeyInventoryTest and ProgressionTest need no client and check pure rules about time and
 * counts.
 */
#include <gtest/gtest.h>

#include "ProgressionEvents.pb.h"

#include "../Friends.h"
#include "accounts/CustomMetricsManager.h"
#include "accounts/DataWrapper.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/rewards/RewardChecks.h"
#include "client/rewards/Rewards.h"
#include "client/ui/UIManager.h"
#include "protocol/Json.h"
#include "protocol/events/PlayerMatchResult.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// In milliseconds, the unit of lastGrantTime.
constexpr std::int64_t HOUR = 3'600'000;

struct MetagameTest : ::testing::Test {
    // Merges the changes into a complete account as a JSON merge patch: objects are merged key by
    // key, arrays are replaced whole and a null removes its key. Document(R"({"coins": 0})")
    // therefore keeps the 20 gems, but a new upgradePoints list would drop all three entries.
    static DataWrapper Document(const char* changes = "{}") {
        auto document = DataWrapper::Json::parse(R"({
            "unlockedCharacters": [{"metaID": 2, "medals": 40, "skins": [1], "selectedSkin": 1}],
            "coins": 200, "gems": 20, "earnedChestKeys": 5, "earnedVictoryKeys": 1,
            "chestsAndKeys": {"unearnedChestKeys": 90, "unearnedVictoryKeys": 10, "grantedUnearnedChestKeys": 0,
                "grantedUnearnedVictoryKeys": 0, "lastChestKeyGrantTime": 1, "lastVictoryKeyGrantTime": 1,
                "lastBonusKeyGrantTime": 1},
            "upgradePoints": [{"metaID": 2, "spent": 0, "unspent": 3}, {"metaID": 3, "spent": 0, "unspent": 0},
                {"metaID": 4, "spent": 0, "unspent": 0}],
            "characterLoadout": {"player": {"equippedEmotes": [287, 290, 289, 288, 287, 287]}},
            "metaXP": 10, "metaLevel": 1, "totalMedals": 40, "maxTotalMedals": 120,
            "defenseMetaData": {"nextStageId": "easy", "nextStageIdx": 1},
            "usageStats": {"roundsPlayed": {"TOTAL": 7}}
        })");
        document.merge_patch(DataWrapper::Json::parse(changes));
        return DataWrapper(document);
    }

    TestClient client;
    // Refers into client and so has to be declared after it.
    MetagameManager& model = *client.hub->metagameManager;
};

}  // namespace

// The button that begins a first match glows.
TEST_F(MetagameTest, WhoHasNeverPlayedIsKnownWhenTheLobbyHearsOfThem) {
    int told = -1;
    // Reads the count inside the event, so the rounds must be stored before the listeners are
    // called. The -1 would remain if the event were never raised.
    model.PlayerMetaInformationChangedEvent.Add([&] { told = model.NumRoundsPlayed(); });
    model.OnAccountDetailsReceived(Document(R"({"usageStats": {"roundsPlayed": {"TOTAL": 0}}})"));
    EXPECT_EQ(told, 0);
}

TEST_F(MetagameTest, AnAccountIsTakenOverWholeAndAReplyOnlyWithWhatItHolds) {
    model.OnAccountDetailsReceived(Document());
    EXPECT_EQ(model.NumRoundsPlayed(), 7);
    EXPECT_EQ(model.GetNextDefenseStageId(), "easy");
    EXPECT_EQ(model.GetCurrencyBalance(MetaID::REGULAR_KEYS), 5);
    EXPECT_TRUE(model.IsSkinUnlockedForCharacter(static_cast<MetaID>(2), 1));
    EXPECT_FALSE(model.IsSkinUnlockedForCharacter(static_cast<MetaID>(3), 1));
    EXPECT_EQ(model.GetMetaUpgradePointInformationForMetaID(static_cast<MetaID>(2)).unspentPoints, 3);
    // The document has no loadout for this character, only the one under "player", and the emotes
    // fill all slots.
    EXPECT_EQ(model.GetEquippedEmotes(static_cast<MetaID>(2)).PlayerEmotes.size(), MetagameManager::LOADOUT_SLOTS);

    // Whoever has nothing left is told so.
    model.ParseCurrencyAndChestData(
        Document(R"({"coins": 0, "gems": 0, "earnedChestKeys": 0, "earnedVictoryKeys": 0})"));
    EXPECT_EQ(model.GetCurrencyBalance(MetaID::REGULAR_KEYS), 0);
    // Brings the balance back to 5, so that the checks after the refusal can tell "left alone"
    // from "set to 0".
    model.OnAccountDetailsReceived(Document());

    // A refused purchase says nothing about what the player has.
    const DataWrapper refusal(DataWrapper::Json{{"result", "ERROR"}, {"message", "Backend/NotEnough"}});
    model.ParseMetaGameInventory(refusal);
    model.ParseCurrencyAndChestData(refusal);
    // The three entries of upgradePoints in the document. A reply without that key must not empty
    // the inventory.
    EXPECT_EQ(model.GetMetagameInventory().size(), 3u);
    EXPECT_EQ(model.GetCurrencyBalance(MetaID::REGULAR_KEYS), 5);
}

TEST_F(MetagameTest, AnAccountThatComesChangesNothingThatIsNew) {
    int changes = 0;
    const Subscription news = client.hub->newTagsManager->NewTagsChanged.Subscribe([&] { ++changes; });
    // Raised on the backend's own event, so everything that listens for an account takes part, and
    // not the model alone.
    client.hub->backendService->onAccountDetailsReceived.Raise(Document());
    EXPECT_EQ(changes, 0);
    // Shows that the subscription does work; without this the 0 above would prove little.
    client.hub->backendService->userAccountData.AddNewTag("daily0");
    EXPECT_EQ(changes, 1);
    model.ResetMetaGameData();
    EXPECT_EQ(model.GetMetaLevel(), 0) << "nobody is there";
}

TEST_F(MetagameTest, ALoadoutIsReadUpToWhatIsNoItem) {
    const auto warrior = MetaID::OBJECT_WARRIOR;
    // The second number does not fit into 32 bits and the third is no number. The marks are valid
    // in every case, yet they stay UNINITIALIZED after faulty emotes, because reading stops at the
    // first fault.
    const struct {
        const char* emotes;
        MetaID firstMark;
    } cases[] = {
        {"[287]", MetaID::MARK_WARRIOR_MUG},
        {"[5000000000]", MetaID::UNINITIALIZED},
        {"[\"cool\"]", MetaID::UNINITIALIZED},
    };
    for (const auto& [emotes, firstMark] : cases) {
        SCOPED_TRACE(emotes);
        DataWrapper::Json loadout{{"equippedEmotes", DataWrapper::Json::parse(emotes)},
                                  {"equippedMarks", {static_cast<int>(MetaID::MARK_WARRIOR_MUG)}}};
        // Filed under the warrior's number. The patch adds it beside the "player" loadout of the
        // template, which stays.
        const DataWrapper::Json changes{{"characterLoadout", {{std::to_string(warrior), loadout}}}};
        model.OnAccountDetailsReceived(Document(changes.dump().c_str()));
        EXPECT_EQ(model.GetEquippedMarks(warrior).CharacterMarks.front(), firstMark);
        // The valid case has to come first, since nothing here empties the logger between the
        // cases.
        EXPECT_EQ(client.logger.Contains("Error parsing equippedEmotes"), firstMark == MetaID::UNINITIALIZED);
    }
}

TEST_F(MetagameTest, AnalyticsHearOfKeysThatHaveASource) {
    // Collects the text parameters of each event and passes over the numbers, so the expected
    // string names the source and the currency but no amounts.
    struct Service : IAnalyticsService {
        void LogEvent(const std::string&, const Parameters& parameters) override {
            for (const auto& [name, value] : parameters)
                if (const auto* text = std::get_if<std::string>(&value)) heard += *text + " ";
        }
        void SetUserProperty(const std::string&, const std::string&) override {}
        std::string heard;
    } service;
    client.hub->customMetricsManager->analytics.service = &service;
    // The keys do change here, but no source is given, so nothing is logged. An account that is
    // merely loaded must not look like income.
    model.ParseCurrencyAndChestData(Document());
    EXPECT_EQ(service.heard, "");
    // From 5 to 12 keys, this time with a source.
    model.ParseCurrencyAndChestData(Document(R"({"earnedChestKeys": 12})"), "ChestCommon");
    EXPECT_EQ(service.heard, "ChestCommon RegularKeys ");
    // The service lives on this function's stack, while client belongs to the fixture and is
    // destroyed later. The pointer has to be gone before the service is.
    client.hub->customMetricsManager->analytics.service = nullptr;
}

TEST_F(MetagameTest, RewardsAreShownInOneRoundAtATime) {
    model.ParseRewardsInbox(DataWrapper(DataWrapper::Json::parse(
        R"({"rewardInbox": [{"id": "a", "rewardID": "reward_level"}, {"id": "b", "rewardID": "reward_level"}]})")));
    client.hub->uiManager->ChangeUIState(UIState::LOBBY);  // which shows the first
    // A second check while the first is still open. It may not take a reward, so one of the two
    // stays unclaimed, and it must count as complete, or whatever waits for it would never go on.
    const auto another = client.hub->rewards->rewardChecks->StartCheckForRewardsToClaim();
    another->Execute({});
    EXPECT_TRUE(client.logger.Contains("Cannot start more than one check for rewards."));
    EXPECT_EQ(model.CountUnclaimedRewardItems(), 1);
    EXPECT_TRUE(another->IsComplete());
}

TEST_F(MetagameTest, NobodyGoesToAMatchWithWhatAnotherAccountHad) {
    // Each account owns a single ability while the catapult is still the one chosen. It stays if
    // it is owned, gives way to the Rats Nest if that is owned, and to none at all with the hidden
    // mine, which does not become the choice.
    for (const auto& [owned, expected] : {std::pair{AbilityType::CATAPULT, AbilityType::CATAPULT},
                                          {AbilityType::RATS_NEST, AbilityType::RATS_NEST},
                                          {AbilityType::HIDDEN_MINE, AbilityType::UNINITIALIZED}}) {
        // Set anew in each round, as the round before may have replaced it.
        client.hub->lobbyUIManager->SetDesiredAbilityType(AbilityType::CATAPULT);
        const MetaID item = client.hub->sharedGameManager->configurationManager->GetMetaID(owned);
        DataWrapper::Json items;
        for (const int id : {2, 3, static_cast<int>(item)})
            items.push_back({{"metaID", id}, {"spent", 0}, {"unspent", 0}});
        model.ParseMetaGameInventory(DataWrapper(DataWrapper::Json{{"upgradePoints", items}}));
        EXPECT_EQ(client.hub->desiredAbilityType, expected);
    }
}

TEST_F(MetagameTest, ScrollsWaitUntilSomethingCanTakeThem) {
    RewardChecks& checks = *client.hub->rewards->rewardChecks;
    // NullEventual has one shared instance that stands for nothing to do, so comparing pointers
    // tells whether the player would be asked.
    const auto isAsked = [&] {
        return checks.StartCheckForUnassignedScrolls(MetaID::CURRENCY_CHARACTER_SCROLLS, "") !=
               NullEventual::Instance();
    };
    model.SetCurrencyBalance(MetaID::CURRENCY_CHARACTER_SCROLLS, 5, "");
    // With 0 spent there is room for the five scrolls. With a million spent on every item nothing
    // can take them, and asking would lead nowhere.
    for (const int spent : {0, 1'000'000}) {
        DataWrapper::Json items;
        for (const MetaID item : {MetaID::OBJECT_WARRIOR, MetaID::OBJECT_ARCHER, MetaID::ABILITY_RATS_NEST})
            items.push_back({{"metaID", item}, {"spent", spent}, {"unspent", 0}});
        model.ParseMetaGameInventory(DataWrapper(DataWrapper::Json{{"upgradePoints", items}}));
        EXPECT_EQ(isAsked(), spent == 0);
    }
}

TEST_F(MetagameTest, AGuardianCannotLoseMoreMedalsThanItHas) {
    model.OnAccountDetailsReceived(Document());
    // The warrior has no medals in this document, so the loss stops at 0 and the gain leads to 2.
    // Without the limit it would end at -1.
    model.AddMedalsForCharacterObjectType(ObjectType::WARRIOR, -3);
    model.AddMedalsForCharacterObjectType(ObjectType::WARRIOR, 2);
    EXPECT_EQ(model.GetMedalsForCharacterObjectType(ObjectType::WARRIOR), 2);
}

TEST_F(MetagameTest, BoughtGemsCountAsGemsAndKeysOfASeasonStayInIt) {
    model.OnAccountDetailsReceived(Document(R"({"events": {"season1": {"keys": 30}}})"));
    model.SetCurrencyBalance(MetaID::GEMS, 50, "");
    model.SetCurrencyBalance(MetaID::CURRENCY_PAID_GEMS, 30, "");
    // The two kinds are stored apart and added up on reading: 50 + 30.
    EXPECT_EQ(model.GetCurrencyBalance(MetaID::GEMS), 80);

    // Naming a season sends the keys there. The step from 30 to 45 is queued as 15, and the
    // account's own 5 regular keys remain.
    model.SetCurrencyBalance(MetaID::REGULAR_KEYS, 45, "season1");
    EXPECT_EQ(model.FindUserEventData("season1")->Keys, 45);
    EXPECT_EQ(model.QueuedBattlePassKeys, 15);
    EXPECT_EQ(model.GetCurrencyBalance(MetaID::REGULAR_KEYS), 5);
}

// The owner wins a match offline and then registers, so that their account has medals and can be
// signed in to. The guest gets a skin of their own and signs in to that account. Nothing of the
// guest's may remain, and the owner's medals must not be celebrated as newly won.
TEST(AccountChangeTest, NothingOfAGuestRemainsInTheAccountTheySignInTo) {
    Friends friends;
    Friends::Friend owner{friends};
    Friends::Friend guest{friends};
    PlayerMatchResult result;
    result.characterType = ObjectType::WARRIOR;
    result.modeID = NetworkGameMode::ROYALE_MODE;
    result.numPlayers = 10;
    result.rank = 1;
    result.isOffline = true;
    // Counts the replies of all three requests in turn; each wait looks for the next number, so
    // every step is finished before the following one begins.
    int answers = 0;
    owner.hub->backendService->SendPlayerMatchResultForOfflineMatch(ToJson(result),
                                                                    [&](const DataWrapper&) { ++answers; });
    ASSERT_TRUE(friends.Until([&] { return answers == 1; }));
    owner.hub->backendService->RegisterPlayerWithUserNameAndPassword(
        "secret!", "owner@example.org", {.userName = "Owner", .age = 30},
        [&](const std::string&, const std::string&) { ++answers; });
    ASSERT_TRUE(friends.Until([&] { return answers == 2; }));
    MetagameManager& model = *guest.hub->metagameManager;
    // Given on the guest's side only, so finding it after signing in would mean that it was
    // carried over.
    model.UnlockSkin(MetaID::OBJECT_WARRIOR, 9);
    int medalsGained = 0;
    // Adds up the queued medals at every event, because a gain that was queued and taken again in
    // between would not show at the end.
    const auto countGains = [&] { medalsGained += model.QueuedMedals; };
    const Subscription gains = model.PlayerMetaInformationChangedEvent.Subscribe(countGains, -1);
    guest.hub->backendService->SignInWithEmail("owner@example.org", "secret!", [&](const std::string&) { ++answers; });
    // The reply to the sign-in alone is not enough: the data must be loaded and the player's ID
    // must be the owner's, or the checks might still see the guest.
    ASSERT_TRUE(friends.Until([&] {
        return answers == 3 && guest.hub->backendService->IsUserDataLoaded() &&
               guest.hub->backendService->GetPlayerID() == owner.hub->backendService->GetPlayerID();
    }));
    EXPECT_FALSE(model.IsSkinUnlockedForCharacter(MetaID::OBJECT_WARRIOR, 9));
    // Makes sure that the medals did arrive, as the 0 below would otherwise mean nothing.
    EXPECT_GT(model.MaxTotalMedals(), 0);
    EXPECT_EQ(medalsGained, 0) << "the account had them before";
}

TEST(KeyInventoryTest, ThePoolFillsByItselfUpToItsLimit) {
    struct Case {
        const char* what;
        int pool;
        std::int64_t hoursAgo;
        int expectedPool;
        std::int64_t expectedHoursAgo;
    };
    constexpr std::int64_t NOW = 1'000'000 * HOUR;
    // In the first case two whole intervals of 2 hours fit into 5 hours. The pool goes from 95 to
    // its limit of 100, and the grant time moves by 4 hours, so the hour left over counts towards
    // the next grant. In the second no interval has passed. A full pool leaves the time untouched.
    for (const Case& c : {Case{"two grants and a half", 95, 5, 100, 1}, Case{"too early", 50, 1, 50, 1},
                          Case{"full already", 100, 13, 100, 13}}) {
        SCOPED_TRACE(c.what);
        KeyInventory keys{KeyType::REGULAR, 2 * HOUR, 10, 50, 100};
        keys.unearnedKeys = c.pool;
        keys.lastGrantTime = NOW - c.hoursAgo * HOUR;
        // The present is passed in seconds, while lastGrantTime is kept in milliseconds.
        keys.GrantDueKeys(NOW / 1000);
        EXPECT_EQ(keys.unearnedKeys, c.expectedPool);
        EXPECT_EQ(keys.lastGrantTime, NOW - c.expectedHoursAgo * HOUR);
    }
}

TEST(ProgressionTest, TheLastOfSeveralStepsComesAgainAndAgain) {
    ::ProgressionEvents::ProgressionEventData road;
    // The last two steps lie 50 apart, and this is the stretch after which the last one returns:
    // at 150, 200, 250 and so on.
    for (const int minimum : {0, 100, 150}) {
        auto* node = road.add_nodes();
        node->set_id("node" + std::to_string(minimum));
        node->set_counterminimum(minimum);
        node->add_freecredit()->set_count(1);
    }
    UserEventData state;
    const auto isClaimable = [&](int value) {
        return MetagameManager::IsNodeClaimable(road, 2, state, value, MetagameManager::FREE_TRACK);
    };
    EXPECT_TRUE(isClaimable(150));
    // The key is the node's id and the number of its track. After n claims the last step is due at
    // 150 + n × 50, so one claim asks for 200 and two ask for 250.
    state.ClaimCount.Set("node150,0", 1);
    EXPECT_FALSE(isClaimable(199));
    EXPECT_TRUE(isClaimable(200));
    state.ClaimCount.Set("node150,0", 2);
    EXPECT_FALSE(isClaimable(249));
    // The nodes hold a free credit only, so the paid track has nothing to claim, however high the
    // counter is.
    EXPECT_FALSE(MetagameManager::IsNodeClaimable(road, 2, state, 900, MetagameManager::PAID_TRACK));
}

TEST(AccountTest, WhatWasBookedMeanwhileIsReadWhenTheBackendIsBack) {
    Friends friends;
    Friends::Friend mira{friends};
    int numRead = 0;
    // Counts every account that arrives, whatever asked for it.
    const Subscription details =
        mira.hub->backendService->onAccountDetailsReceived.Subscribe([&](const DataWrapper&) { ++numRead; });
    friends.RestartBackend(5, [&] { mira.hub->playerMatchResultManager->ReadAccountAtHome(); });
    // The request made during the restart has brought nothing yet. It has to be made up for later
    // without the player doing anything, which the wait below allows 60 seconds for.
    EXPECT_EQ(numRead, 0);
    EXPECT_TRUE(friends.Until([&] { return numRead > 0; }, 60)) << "without a match in between";
}

TEST(AccountEndTest, WhoeverComesNextFindsNothingOfThePlayerBefore) {
    Friends friends;
    Friends::Friend mira{friends};
    GameManager& hub = *mira.hub;
    // The largest unsigned 32-bit number, as seconds a time in the year 2106, so the ban cannot
    // run out during the test.
    hub.userStateManager->UpdateUserState("banState", R"({"playByYourselfExpirationSeconds": 4294967295})");
    hub.newTagsManager->AddLocalNewTag("deal");
    hub.metagameManager->QuestProgressDeltas.Set("daily0", 3);
    hub.metagameManager->receivedRegistrationReward = true;
    hub.lobbyUIManager->SetDesiredCharacterType(ObjectType::WARRIOR);
    // The ban must be in force now, or its absence at the end would prove nothing.
    ASSERT_TRUE(hub.IsMultiplayerBanned());

    const std::string before = hub.backendService->GetPlayerID();
    hub.backendService->LogOut();
    // After logging out another account takes over. A new ID can be there before its data, so both
    // are waited for.
    const auto isSomebodyElse = [&] {
        return hub.backendService->GetPlayerID() != before && hub.backendService->IsUserDataLoaded();
    };
    ASSERT_TRUE(friends.Until(isSomebodyElse, 20));
    EXPECT_FALSE(hub.IsMultiplayerBanned());
    EXPECT_FALSE(hub.newTagsManager->HasNewTag("deal"));
    EXPECT_TRUE(hub.metagameManager->QuestProgressDeltas.Empty());
    EXPECT_FALSE(hub.metagameManager->receivedRegistrationReward);
    // Back to the character that a new player starts with, not the warrior chosen above.
    EXPECT_EQ(hub.desiredPlayerType, ObjectType::WIZARD);
}

TEST(AccountEndTest, TheWizardLeavesTheSkinOfThePlayerBefore) {
    Friends friends;
    Friends::Friend mira{friends};
    GameManager& hub = *mira.hub;
    // The wizard is the choice before and after logging out, so no change of character comes to
    // help: the stored skin has to be reset by itself.
    ASSERT_EQ(hub.desiredPlayerType, ObjectType::WIZARD);
    hub.metagameManager->SetSkinSelectedForCharacter(
        hub.sharedGameManager->configurationManager->GetMetaID(ObjectType::WIZARD), 1, false);
    int stored = -1;  // before the next account tells of its own
    // Looks at the stored skin at the moment the player leaves. Read later, it could already be
    // the next account's choice and hide a skin that was left behind.
    const Subscription left = hub.backendService->PlayerLeft.Subscribe(
        [&] { stored = hub.playerPrefsManager->GetPrefInt(PlayerPrefKey::SELECTED_SKIN); });
    hub.backendService->LogOut();
    ASSERT_TRUE(friends.Until([&] { return stored >= 0; }, 20));
    EXPECT_EQ(stored, 0);
}

}  // namespace zandrel
