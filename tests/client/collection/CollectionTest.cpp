/*
 * Checks the collection: the numbers written for an item, the emote dialog, the looks of a
 * guardian, the marks for new things and the upgrade button. Most tests share a fixture that joins
 * a client to a backend, opens a screen through the user interface, clicks buttons and then
 * compares the state of the metagame. Where the backend has a say, time must pass before its
 * answer can be seen. Unlocks by a developer count only on the client and must never turn into
 * ownership.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "../Friends.h"
#include "client/ChangedContent.h"
#include "client/app/Client.h"
#include "client/collection/GuardianAbilityDetailUI.h"
#include "client/collection/GuardianListUI.h"
#include "client/collection/ItemStats.h"
#include "client/collection/LoadoutDialogs.h"
#include "client/collection/SkinsPanelUI.h"
#include "client/collection/UnlockOverrides.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ExitGamePanelManager.h"
#include "client/ui/MetaIDItem.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Button.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

// Joins the stats into one line that can be compared whole. A stat with the name Damage, the
// amount +15% and the gain +1% becomes `Damage +15% +1%; `, and one without a gain leaves out the
// last part and its space.
std::string Written(const std::vector<ItemStat>& stats) {
    std::string text;
    for (const ItemStat& stat : stats)
        text += stat.name + " " + stat.amount + (stat.gain.empty() ? "" : " " + stat.gain) + "; ";
    return text;
}

TEST(ItemStatsTest, EachItemTellsWhatItDoesNowAndWithTheNextLevel) {
    TestClient client;
    const ConfigurationManager& catalogue = *client.hub->sharedGameManager->configurationManager;
    // Works out an item at a given level without owning it.
    const auto of = [&](MetaID item, int level) { return Written(StatsOfItem(*client.hub, item, level)); };
    const MetaID falconer = catalogue.GetMetaID(ObjectType::FALCONER);
    EXPECT_NE(of(falconer, 1).find("Falcon: damage"), std::string::npos) << of(falconer, 1);
    // The plus sign stands for a gain by the next level, so it must be missing at level 10, after
    // which none follows.
    EXPECT_NE(of(falconer, 1).find("+"), std::string::npos);
    EXPECT_EQ(of(falconer, 10).find("+"), std::string::npos);  // the last level
    EXPECT_NE(of(catalogue.GetMetaID(AbilityType::BERSERK), 1).find("Duration"), std::string::npos);
    const std::string totem = of(catalogue.GetMetaID(AbilityType::HEALING_TOTEM), 1);
    EXPECT_NE(totem.find("Healing"), std::string::npos) << totem;
    // The gain is the difference to the next level. Berserk at level 1 recharges in 14.0s and at
    // level 2 in 13.5s, hence -0.5s. Its duration stays 6.0s from level 1 to 2, so no gain is
    // written there, but one of +0.5s appears at level 2.
    const struct {
        AbilityType ability;
        int level;
        const char* text;
    } cases[] = {
        {AbilityType::DAMAGE_BONUS, 1, "Damage +15% +1%; "},
        {AbilityType::SLOW_TRAP, 1, "Duration 3.0s +0.1s; "},  // nobody can hurt a trap
        {AbilityType::POISON_TRAP, 1, "Damage 200 +8; "},
        {AbilityType::MAGIC_ARMOR, 1, "Health 300 +15; "},
        {AbilityType::HEALTH_POTION, 1, "Healing 350 +15; "},
        {AbilityType::BERSERK, 1, "Recharge 14.0s -0.5s; Duration 6.0s; "},
        {AbilityType::BERSERK, 2, "Recharge 13.5s -0.5s; Duration 6.0s +0.5s; "},
        {AbilityType::ORB_DAMAGE, 10, "Damage 48; "},
    };
    for (const auto& expected : cases)
        EXPECT_EQ(of(catalogue.GetMetaID(expected.ability), expected.level), expected.text);
    // Goes through the whole list, so an ability added later without any stats fails here by its
    // name.
    for (const AbilityInfo& ability : client.hub->sharedGameManager->gameData->abilityInfoList) {
        if (!ability.listedInAbilities) continue;
        const std::string text = of(catalogue.GetMetaID(ability.abilityType), 1);
        EXPECT_NE(text, "") << NameOf(ability.abilityType);
        EXPECT_EQ(text.find('#'), std::string::npos) << text;  // a text that is missing
    }
}

struct LoadoutTest : ::testing::Test {
    /// Pictures of the dialog that stand for an item, the places before the choices.
    std::vector<MetaIDItem*> Cells() const {
        // Expects the dialog to be open, since the result of the search is used without a check.
        auto cells = player.hub->uiManager->Layer(ScreenLayer::DIALOGS)
                         .FindBelow<LoadoutDialog>()
                         ->object.FindAllBelow<MetaIDItem>();
        // Pictures without a button cannot be clicked, so they are neither places nor choices.
        std::erase_if(cells, [](const MetaIDItem* cell) { return !cell->object.Find<Button>(); });
        return cells;
    }
    void Close() const { player.hub->uiManager->Layer(ScreenLayer::DIALOGS).FindBelow<LoadoutDialog>()->Close(true); }

    // The order of these fields matters: the player joins the friends, and the two members below
    // are taken from the hub of that player.
    Friends friends;
    Friends::Friend player{friends};
    MetagameManager& metagame = *player.hub->metagameManager;
    MetaID archer = player.hub->sharedGameManager->configurationManager->GetMetaID(ObjectType::ARCHER);
};

TEST_F(LoadoutTest, AnEmoteThatStandsElsewhereTradesPlacesAndIsSavedByAnyClose) {
    // The second round starts from the list that the first one left swapped, so each way of
    // closing has a change of its own to save.
    for (const bool isGameClosed : {false, true}) {
        const auto before = metagame.GetEquippedEmotes(archer).PlayerEmotes;
        ASSERT_GE(before.size(), 2U);
        ShowEmoteCustomization(*player.hub, archer);
        friends.Run(1);
        const auto press = [this](MetaID item, bool isChoice) {
            const std::vector<MetaIDItem*> cells = Cells();
            const auto is = [item](const MetaIDItem* cell) { return cell->Get() == item; };
            // The same emote can be found twice, as a place and as a choice. Places come first, so
            // a search from the front finds the place and one from the back finds the choice.
            auto* cell = isChoice ? *std::find_if(cells.rbegin(), cells.rend(), is) : *std::ranges::find_if(cells, is);
            cell->object.Get<Button>().Click();
            friends.Run(0.1);
        };
        // Picks the first place and then chooses the emote of the second place. With A and B in
        // front the result has to be B and A, not B twice.
        press(before[0], false);
        press(before[1], true);
        // Quitting the game skips the normal close of the dialog, yet the change has to be saved
        // all the same.
        isGameClosed ? player.hub->exitGamePanelManager->OnQuitButtonHit() : Close();
        auto expected = before;
        std::swap(expected[0], expected[1]);
        EXPECT_EQ(metagame.GetEquippedEmotes(archer).PlayerEmotes, expected) << isGameClosed;
        // Time for the backend to store the change before the account is looked at again.
        friends.Run(1);
        player.Account(friends);
        EXPECT_EQ(metagame.GetEquippedEmotes(archer).PlayerEmotes, expected) << "the backend knows it, too";
    }
}

TEST_F(LoadoutTest, WithoutTheAccountNothingIsSaved) {
    TestClient stranger;
    int saved = 0;
    const auto listener =
        stranger.hub->metagameManager->EquippedEmotesChanged.Subscribe([&](const EquippedEmotes&) { ++saved; });
    // Makes sure that the dialog opens without an inventory, which is the case meant here.
    ASSERT_FALSE(stranger.hub->metagameManager->IsInventoryLoaded());
    ShowEmoteCustomization(*stranger.hub, archer);
    stranger.hub->uiManager->Layer(ScreenLayer::DIALOGS).FindBelow<LoadoutDialog>()->Close();
    EXPECT_EQ(saved, 0);
}

TEST_F(LoadoutTest, WhatADeveloperUnlocksCanBeTriedOnButIsNotOwned) {
    auto& panel = player.hub->object.Child("Looks").Add<SkinsPanelUI>();
    int chosen = 0;
    panel.onSkinSelected = [&chosen](int skin) { chosen = skin; };
    panel.ShowSkinsForCharacter(ObjectType::ARCHER, 0);
    // The panel hides itself while only the standard look is available.
    EXPECT_FALSE(panel.IsActive());  // nothing to choose from
    UnlockOverrides::UnlockAllGuardians(*player.hub);
    panel.ShowSkinsForCharacter(ObjectType::ARCHER, 0);
    EXPECT_TRUE(panel.IsActive());
    // The last button stands for the highest look, which is 1 here.
    panel.object.FindAllBelow<Button>().back()->Click();
    EXPECT_EQ(chosen, 1);
    // The unlock changes what may be chosen, not what the account owns.
    EXPECT_FALSE(metagame.IsSkinUnlockedForCharacter(archer, 1));
}

TEST(SkinsPanelTest, ALookThatIsSwitchedOffIsNotShown) {
    const ChangedContent content;
    ::Configuration::Configuration rules = content.original;
    // Takes the enabling data from one look of the archer only. The wizard keeps theirs and shows
    // that the panel still works with the changed rules.
    for (auto& entry : *rules.mutable_configdatas()) {
        if (entry.metaid() == MetaID::SKIN_ARCHER_1) entry.clear_enabledata();
    }
    content.Write(rules);
    // Reads the folder to which the changed rules have just been written, so Write has to come
    // first.
    TestMachine machine(content.folder.Path());
    GameManager& hub = StartClient(machine.scene, machine.services);
    UnlockOverrides::UnlockAllGuardians(hub);
    auto& panel = hub.object.Child("Looks").Add<SkinsPanelUI>();
    for (const auto& [guardian, isOffered] : {std::pair{ObjectType::ARCHER, false}, {ObjectType::WIZARD, true}}) {
        panel.ShowSkinsForCharacter(guardian, 0);
        EXPECT_EQ(panel.IsActive(), isOffered) << "where there is something to choose from";
    }
    // Ends the client while the machine and the content it was started with still exist.
    hub.object.DestroyNow();
}

TEST_F(LoadoutTest, WhatWasOnlyTriedOnIsNotWornTheNextTime) {
    UnlockOverrides::UnlockAllGuardians(*player.hub);
    player.hub->lobbyUIManager->PushUI(OverlayState::CHARACTERS);
    auto& guardians = *player.hub->lobbyUIManager->GetUIController<GuardianListUI>();
    // Searches anew on each call, so no button is kept from before the detail view was left and
    // opened again.
    const auto skins = [&] { return guardians.object.FindBelow<SkinsPanelUI>()->object.FindAllBelow<Button>(); };
    const auto isShown = [&](std::size_t skin) { return skins().at(skin)->object.FindChild("Selector") != nullptr; };
    guardians.ShowDetail(archer);
    // Selects look 1 without owning it, so it must fall back to look 0 when the view is opened
    // again.
    skins().at(1)->Click();
    EXPECT_TRUE(isShown(1));
    guardians.StepBack();
    guardians.ShowDetail(archer);
    EXPECT_TRUE(isShown(0));
}

TEST_F(LoadoutTest, AllThatOneHasIsNewUntilOneHasSeenIt) {
    const NewTagsManager& tags = *player.hub->newTagsManager;
    EXPECT_GT(tags.CountNewGuardians(), 0);
    EXPECT_GT(tags.CountNewAbilities(), 0);
    // Opening the list of guardians is enough to count them all as seen.
    player.hub->lobbyUIManager->PushUI(OverlayState::CHARACTERS);
    EXPECT_EQ(tags.CountNewGuardians(), 0);
    EXPECT_GT(tags.CountNewAbilities(), 0) << "those have a list of their own";
}

TEST_F(LoadoutTest, ARefusedUpgradeCanBeTriedAgain) {
    // Only the client believes in these.
    metagame.SetCurrencyBalance(MetaID::COINS, 5000, "");
    // Enough coins and shards for the client to offer the upgrade, while the backend knows of
    // neither and refuses.
    metagame.UpdateInventoryItem({.metaID = archer, .unspent = 500, .spent = 0});
    player.hub->lobbyUIManager->PushUI(OverlayState::CHARACTERS);
    friends.Run(0.5);
    // Searches among inactive objects, too, because the details need not be showing yet; they are
    // switched on below.
    auto& details =
        *player.hub->lobbyUIManager->GetUIController<GuardianListUI>()->object.FindBelow<GuardianAbilityDetailUI>(
            SceneObject::Finding::ALL);
    details.object.SetActive(true);
    details.Show(archer, false, {});
    Button* upgrade = nullptr;
    for (Button* button : details.object.FindAllBelow<Button>()) {
        if (button->object.name == "UpgradeButton") upgrade = button;
    }
    ASSERT_TRUE(upgrade);
    // The second click must find the button already locked, so that an impatient player does not
    // ask twice.
    upgrade->Click();
    upgrade->Click();
    EXPECT_FALSE(upgrade->interactable);
    // The dialog brings the refusal. Only after this answer may the button be used again.
    ASSERT_TRUE(friends.Until([&] { return player.hub->dialogManager->IsDialogShowing(); }));
    EXPECT_TRUE(upgrade->interactable);
}

}  // namespace
}  // namespace zandrel
