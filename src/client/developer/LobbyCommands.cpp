// The screens of the lobby, and what the player seems to have.

#include <memory>

#include "client/adverts/AdvertDialogs.h"
#include "client/adverts/Adverts.h"
#include "client/app/GameManager.h"
#include "client/developer/CommandTable.h"
#include "client/developer/DebugCommands.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/TeamPanel.h"
#include "client/questions/ATTManager.h"
#include "client/questions/NotificationsManager.h"
#include "client/questions/Questions.h"
#include "client/questions/RatingPromptManager.h"
#include "client/rewards/OpenChestModel.h"
#include "client/settings/SettingsPages.h"
#include "client/ui/DialogContent.h"
#include "client/ui/DialogManager.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "engine/scene/Template.h"
#include "engine/ui/Looks.h"

namespace zandrel {

namespace {

/// Nothing else opens there.
constexpr OverlayState TEAM_OF_MATCH = OverlayState::HELP;

// Only the content and its size; the frame around it comes from the dialog manager, which is given
// this template when the command runs.
const Template FEEDBACK{"Feedback", [](SceneObject& content) {
                            content.Rect().SetSize({style::FORM_WIDTH, 460});
                            BuildFeedbackPage(content);
                        }};

// Builds the model of the chest screen by hand and shows it. Nothing is added to the inventory
// here, so what the screen promises is for show.
void OpenTestChests(GameManager& hub) {
    const auto unspent = [](MetaID item, float amount) { return InventoryItem{.metaID = item, .unspent = amount}; };
    const std::vector<InventoryItem> money{unspent(MetaID::COINS, 99), unspent(MetaID::GEMS, 19)};
    // A copy, so that the additions below stay out of the second chest: the epic one holds four
    // rewards, the common one just the two kinds of money.
    std::vector<InventoryItem> all = money;
    all.push_back(unspent(MetaID::OBJECT_ARCHER, 92));
    // The amount is 0, so the screen is also given a reward that adds nothing.
    all.push_back(unspent(MetaID::OBJECT_CATAPULT, 0));
    auto chests = std::make_shared<OpenChestModel>(MetaID::UNINITIALIZED);
    chests->openChestDatas = {{.chestType = MetaID::CHEST_EPIC, .rewardList = all},
                              {.chestType = MetaID::CHEST_COMMON, .rewardList = money}};
    // The model is passed as a shared pointer, so that it can live on with the screen after this
    // function has returned.
    hub.lobbyUIManager->PushUI(OverlayState::OPEN_CHEST, chests);
}

void PrintInventory(const GameManager& hub) {
    // Sorts the list that the manager itself holds, not a copy made here. It has to come before
    // the loop, which prints in the order it finds.
    hub.metagameManager->SortInventoryByName();
    std::string all;
    for (const InventoryItem& item : hub.metagameManager->GetMetagameInventory())
        all += Format("{0}:{1},{2}\n", NameOf(item.metaID), item.spent, item.unspent);
    // The list goes in as an argument and not as the format, so that braces in a name would not be
    // taken for placeholders.
    hub.Log().Info("{0}", all);
}

}  // namespace

void DebugCommands::AddLobbyCommands(CommandTable& commands) {
    GameManager& hub = gameManager;
    // For commands without parameters. The action is taken as auto, so that any lambda fits
    // without being wrapped first.
    const auto add = [&](const char* name, const char* help, auto action) { commands.Add(name, {}, help, action); };

    add("TestChest", "Opens two chests that nobody has earned.", [&hub] { OpenTestChests(hub); });
    add("DumpInventoryScrolls", "Lists what you own, and what of it is unspent.", [&hub] { PrintInventory(hub); });
    // Registered together with the commands, so that the panel is known before ShowTeamPanel can
    // ask for it.
    hub.lobbyUIManager->AddPanel({TEAM_OF_MATCH, TeamPanel::LOOK});
    // Whether there is a match is asked when the command runs. The lobby has a state of its own
    // for the team, while a match borrows the one set aside above.
    add("ShowTeamPanel", "Friends, or in a match the team there.",
        [&hub] { hub.lobbyUIManager->PushUI(IsMatch(hub.gameState) ? TEAM_OF_MATCH : OverlayState::TEAM); });
    add("PushChatUI", "The chat of the lobby.", [&hub] { hub.lobbyUIManager->PushUI(OverlayState::CHAT); });

    // The three commands differ only in the method they call, so that is handed in as a pointer to
    // a member. The pointer is copied into the action, because the parameter ends with this call.
    const auto addForGroup = [&](const char* name, const char* help, void (AllianceManager::*action)(AllianceType)) {
        commands.Add(name, {"allianceType"}, help, [&hub, action](AllianceType type) {
            // NUM_TYPES counts the groups and is none itself, so it is ignored. The inner
            // parentheses are needed, as a call binds tighter than ->*.
            if (type != AllianceType::NUM_TYPES) (hub.people->allianceManager->*action)(type);
        });
    };
    addForGroup("AllianceListAlliances", "Asks which ones can be joined.", &AllianceManager::AllianceListAlliances);
    addForGroup("AllianceUpdateWin", "As if a match had been won.", &AllianceManager::AllianceUpdateWin);
    addForGroup("AllianceCheat", "As if you had won yesterday and collected nothing yet.",
                &AllianceManager::AllianceCheat);

    // Dialogs that otherwise come at their own time
    add("OpenFeedbackDialog", "Whether you would recommend the game.",
        [&hub] { hub.dialogManager->ShowFramed(FEEDBACK, "Feedback"); });
    add("ShowNotificationPermissionDialog", "Whether the game may send messages.",
        [&hub] { hub.questions->notifications->ShowPermissionDialog({}); });
    add("ShowATTPromptDialog", "Whether the game may follow you.",
        [&hub] { hub.questions->tracking->ShowATTPromptDialog(ATTManager::PromptTime::AFTER_AGE); });
    add("ShowRatingPromptDialog", "Whether you like the game.",
        [&hub] { hub.questions->ratings->ShowRatingPromptDialog(); });
    // The dialog wants something to do afterwards. Opened by hand, it has no flow waiting behind
    // it, so the action is empty.
    add("ShowKeysRefillDialog", "No keys are left.", [&hub] { ShowKeysRefillDialog(hub, [] {}); });
    add("ShowMatchEndRewardedAdChestDialog", "A chest for an advert.",
        [&hub] { hub.adverts->matchEndRewardedAdChestManager->ShowMatchEndRewardedAdChestDialog(true, [] {}); });
    // Neither answer is given anything to do, so the texts can be looked at without an update
    // being started from here.
    add("TestDialog", "A question with two answers.", [&hub] {
        hub.dialogManager->ShowTwoButton("Update Required",
                                         "The game was updated. Please refresh or reload it. If that does not help, "
                                         "write to whoever gave you this game.",
                                         "UPDATE", {}, "Cancel", {});
    });
}

}  // namespace zandrel
