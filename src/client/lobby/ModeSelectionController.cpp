/*
 * Lets the player choose a mode with a size of team, or a stage of a defense, for the lobby or for
 * a private game. Setup decides which: with a model the choice is written there, without one it
 * becomes the lobby's desired mode. Clicks pass through OnModeClicked or OnStageSelected to
 * Choose, which stores the result. Refresh brings cards, stages and maps in line with the current
 * state, and runs again when the enabled modes or the next stage change.
 */
#include "client/lobby/ModeSelectionController.h"

#include <algorithm>
#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/lobby/CreatePrivateGameModel.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/MapSelectionController.h"
#include "client/lobby/NetworkRoomConfig.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "core/Names.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace zandrel {

void ModeSelectionController::Setup(std::shared_ptr<CreatePrivateGameModel> privateGame,
                                    std::function<void()> whenClosed) {
    // The model has to be in place before Refresh, which tells by it whether all modes are
    // offered, and Build has to come before Refresh, which walks through the cards. Meant to be
    // called once, as a further call would add the subscriptions again.
    model = std::move(privateGame);
    closeCallback = std::move(whenClosed);
    Build();
    changes.push_back(gameManager.ModesEnabledChangedEvent.Subscribe([this] { Refresh(); }));
    changes.push_back(gameManager.metagameManager->NextDefenseStageChangedEvent.Subscribe([this] { Refresh(); }));
    Refresh();
}

void ModeSelectionController::OnClose(bool /*isCancel*/) {
    if (closeCallback) closeCallback();
}

const std::vector<std::string>& ModeSelectionController::StageSequence() const {
    return gameManager.configManager->gameConfig.defenseStages;
}

bool ModeSelectionController::IsChosen(const NetworkRoomConfig& entry) const {
    // Until a private game has a mode of its own, the lobby's is marked.
    const ModeInformation chosen =
        model && model->modeInformation ? *model->modeInformation : gameManager.lobbyUIManager->DesiredMode();
    // ApplyConfig stores a defense with EVERYBODY as its size, so the size of the entry must not
    // be compared.
    if (entry.roomMode == NetworkRoomMode::DEFENSE) return chosen.roomMode == entry.roomMode;
    return chosen.roomMode == entry.roomMode && chosen.teamSize == entry.teamSize;
}

/// Modes that are played on other days stay there, with the time until they come back.
void ModeSelectionController::Refresh() {
    const bool allowsAllModes = model != nullptr;
    stageIdSelected = model && model->modeInformation ? model->modeInformation->stageId : "";
    if (stageIdSelected.empty()) stageIdSelected = gameManager.lobby->modes->NextStageId();  // other modes have none
    for (Card& card : cards) {
        bool isOffered = false;
        // A private game counts as available from the start; in the lobby one available entry is
        // enough for the whole card.
        bool isAvailable = allowsAllModes;
        bool hasTimes = false;
        for (NetworkRoomConfig* entry : card.entries) {
            entry->Setup(allowsAllModes);
            entry->ShowChosen(IsChosen(*entry));
            // Without stages a defense is hidden even in a private game. In the lobby other
            // entries go only when they were not found; one that is merely not available now
            // stays.
            const bool hasStage = card.mode != NetworkRoomMode::DEFENSE || !stages.empty();
            const bool isShown = hasStage && (allowsAllModes || !entry->availability.notFound);
            entry->object.SetActive(isShown);
            isOffered |= isShown;
            isAvailable |= entry->availability.isAvailable;
            hasTimes |= !entry->AvailabilityText().empty();
        }
        if (card.spare) card.spare->SetActive(!hasTimes);
        card.object->SetActive(isOffered);
        if (card.mode == NetworkRoomMode::DEFENSE && currentStageTitle)
            currentStageTitle->object.Parent()->SetActive(isAvailable);
    }
    RefreshStages();
    RefreshMapButtons();
}

void ModeSelectionController::RefreshMapButtons() {
    if (!model) return;
    for (const Card& card : cards) {
        if (!card.mapTitle) continue;
        card.mapTitle->SetText(GetMapLabel(gameManager, model->GetMapFilename(card.mapsOf).value_or("")));
    }
}

// --- A choice --------------------------------------------------------------------------------------------------------

void ModeSelectionController::ReportChoice(NetworkRoomMode mode) const {
    FirebaseAnalyticsManager& analytics = gameManager.customMetricsManager->analytics;
    analytics.SetEventParameter("content_type", "mode");
    analytics.SetEventParameter("item_id", std::string(NameOf(mode)));
    analytics.SendEventWithParameters("select_content");
}

void ModeSelectionController::OnModeClicked(const NetworkRoomConfig& entry) {
    ReportChoice(entry.roomMode);
    // Only a step from a team to playing alone needs a question.
    if (entry.teamSize > 1 || !gameManager.people->allianceManager->IsOnTeam()) return ApplyConfig(entry);
    // The entry is held by reference until the dialog is answered, so it has to be one that lives
    // on in its card, not a temporary.
    const auto apply = [this, &entry] { ApplyConfig(entry); };
    const auto keep = [this] { KeepMode(); };
    gameManager.dialogManager->ShowTwoButton(
        Translate(object, "Social/Dialog/LeavingTeamTitle"), Translate(object, "Social/Dialog/LeavingTeamMessage"),
        Translate(object, "Lobby/LeaveTeam"), WhileOpen(apply), Translate(object, "Generic/Cancel"), WhileOpen(keep));
}

/// Whoever stays on the team has chosen what they came with.
void ModeSelectionController::KeepMode() {
    // The size is above one, so OnModeClicked does not ask a second time but applies the mode and
    // closes. If no such entry is chosen, nothing happens and the selection stays open.
    for (const Card& card : cards) {
        const auto chosen = std::ranges::find_if(card.entries, [this](auto* entry) { return IsChosen(*entry); });
        if (chosen != card.entries.end() && (*chosen)->teamSize > 1) return OnModeClicked(**chosen);
    }
}

void ModeSelectionController::ApplyConfig(const NetworkRoomConfig& entry) {
    const bool isDefense = entry.roomMode == NetworkRoomMode::DEFENSE;
    Choose({entry.roomMode, isDefense ? ModeInformation::EVERYBODY : entry.teamSize, stageIdSelected});
    // Closes as well when Choose turned back at the ready warning.
    Close();
}

void ModeSelectionController::Choose(const ModeInformation& mode) {
    if (model) {
        model->modeInformation = mode;
        return;
    }
    // Has to come before the team is left, so that a refused choice changes nothing.
    if (gameManager.people->teamStart->WarnAboutReadyState()) return;
    AllianceManager& alliances = *gameManager.people->allianceManager;
    // For an entry with a size of one, OnModeClicked has already asked, hence no confirmation
    // here.
    if (mode.teamSize <= 1 && alliances.IsOnTeam()) alliances.AllianceQuitWithoutConfirmation(AllianceType::TEAM);
    gameManager.lobbyUIManager->SetDesiredMode(mode);
}

// --- Stages of a defense ---------------------------------------------------------------------------------------------

std::string ModeSelectionController::StageName(const std::string& stageId) const {
    return Translate(object, gameManager.localizationManager->MakeStageNameLocId(stageId));
}

/// Those that were won, and the next one, can be played.
void ModeSelectionController::RefreshStages() {
    if (!currentStageTitle) return;
    currentStageTitle->SetText(
        Translate(object, "Lobby/ModeSelection/Stage", {{"stageName", StageName(stageIdSelected)}}));
    // An index, not a count: with 2, the buttons 0, 1 and 2 can be pressed and 3 shows its lock.
    // Once it equals the number of stages, none is locked.
    const auto unlocked = static_cast<std::size_t>(gameManager.metagameManager->GetNextDefenseStageIndex());
    for (std::size_t index = 0; index < stages.size(); ++index) {
        BasicButton& button = *stages[index].button;
        button.button.interactable = index <= unlocked;
        button.object.FindChild("Lock")->SetActive(index > unlocked);
        constexpr float EDGE = 10;
        constexpr float BESIDE_LOCK = 44;
        // The lock needs 44 at the right, so the name of a locked stage gets less room.
        button.label.rect.Stretch(EDGE, 9, index > unlocked ? BESIDE_LOCK : EDGE, 4);
        button.SetColor(stages[index].id == stageIdSelected ? style::MAIN_BUTTON : style::BUTTON);
    }
}

/// In the lobby this is the whole choice.
void ModeSelectionController::OnStageSelected(const std::string& stageId) {
    stagePopup->SetActive(false);
    if (!model) ReportChoice(NetworkRoomMode::DEFENSE);
    Choose({NetworkRoomMode::DEFENSE, ModeInformation::EVERYBODY, stageId});
    // A private game stays open, and Refresh reads the new stage back from the model to set the
    // title and the colors of the buttons.
    model ? Refresh() : Close();
}

}  // namespace zandrel
