#include "client/lobby/LobbyUIManager.h"

#include <algorithm>
#include <utility>

#include "Configuration.pb.h"

#include "accounts/ABConfigManager.h"
#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/lobby/MapSelectionController.h"
#include "client/lobby/ModeSelectionController.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/ModeRotationManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

LobbyUIManager::LobbyUIManager(GameManager& hub) : ClientManager(hub), prompts(hub) {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    for (const auto& item : configuration.Configuration().configdatas()) {
        const MetaID id = item.metaid();
        if (configuration.IsCharacter(id) && configuration.IsEnabled(id)) {
            guardians.push_back(configuration.GetObjectType(id));
        }
    }
    ReadPlayerPrefs();
    subscriptions.push_back(hub.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState now) {
        if (now == UIState::CONNECTING) PopAllUI();
        if (now == UIState::FAILED_TO_CONNECT) ShowConnectionFailed();
    }));
    subscriptions.push_back(hub.metagameManager->NextDefenseStageChangedEvent.Subscribe([this] { TakeNextStage(); }));
    subscriptions.push_back(hub.GameStateChangedEvent.Subscribe([this](GameState) { TakeNextStage(); }));
    subscriptions.push_back(hub.abConfigManager->Loaded.Subscribe([this] {
        if (std::exchange(hasDefaultMode, true)) return;
        if (gameManager.playerPrefsManager->GetPrefString(PlayerPrefKey::DESIRED_MODE).empty()) SetDefaultMode();
    }));
}

void LobbyUIManager::ReadPlayerPrefs() {
    PlayerPrefsManager& prefs = *gameManager.playerPrefsManager;
    const auto character = static_cast<ObjectType>(prefs.GetPrefInt(PlayerPrefKey::SELECTED_CHARACTER));
    if (std::ranges::find(guardians, character) != guardians.end()) gameManager.desiredPlayerType = character;
    const auto ability = static_cast<AbilityType>(prefs.GetPrefInt(PlayerPrefKey::SELECTED_ABILITY));
    if (Shared().gameData->IsAbilityToChoose(ability)) gameManager.desiredAbilityType = ability;
    SetDefaultMode();
}

// --- Guardians -------------------------------------------------------------------------------------------------------

void LobbyUIManager::SetDesiredCharacterType(ObjectType character) {
    if (std::exchange(gameManager.desiredPlayerType, character) == character) return;
    gameManager.playerPrefsManager->SetPrefInt(PlayerPrefKey::SELECTED_CHARACTER, static_cast<int>(character));
    ChoiceChanged.Raise();
}

void LobbyUIManager::StepCharacter(int step) {
    const auto current = std::ranges::find(guardians, gameManager.desiredPlayerType);
    const auto count = static_cast<int>(guardians.size());
    const int index = static_cast<int>(current - guardians.begin()) + step;
    SetDesiredCharacterType(guardians[static_cast<std::size_t>((index + count) % count)]);
}

void LobbyUIManager::SetDesiredAbilityType(AbilityType ability) {
    if (std::exchange(gameManager.desiredAbilityType, ability) == ability) return;
    gameManager.playerPrefsManager->SetPrefInt(PlayerPrefKey::SELECTED_ABILITY, static_cast<int>(ability));
    ChoiceChanged.Raise();
}

// --- Modes -----------------------------------------------------------------------------------------------------------

/// What was played last, as long as it is offered.
void LobbyUIManager::SetDefaultMode() {
    const ModeRotationManager& rotation = *gameManager.modeRotationManager;
    const ModeInformation stored =
        ModeInformation::FromText(gameManager.playerPrefsManager->GetPrefString(PlayerPrefKey::DESIRED_MODE));
    const bool isKnown = stored.roomMode != NetworkRoomMode::UNINITIALIZED;
    if (isKnown && rotation.GetNextAvailabilityData(stored.roomMode, stored.teamSize).isAvailable) {
        return FollowMode(stored);
    }
    const NetworkRoomMode mode = DefaultRoomMode();
    const std::optional<int> teamSize = rotation.GetDefaultTeamSizeForMode(mode);
    FollowMode(teamSize ? ModeInformation{mode, *teamSize, ""} : ModeInformation{NetworkRoomMode::ROYALE_MODE, 1, ""});
}

NetworkRoomMode LobbyUIManager::DefaultRoomMode() const {
    const NetworkRoomMode tried = RoomModeFromName(gameManager.abConfigManager->GetString("rvb_royale", ""));
    return tried == NetworkRoomMode::UNINITIALIZED ? NetworkRoomMode::ROYALE_MODE : tried;
}

std::string LobbyUIManager::NextStageId() const {
    const std::string& next = gameManager.metagameManager->GetNextDefenseStageId();
    return next.empty() ? gameManager.configManager->gameConfig.GetDefenseStageIdForIndex(0) : next;
}

/// Who has won a stage goes on with the next one. A match that is played has the stage that it began with.
void LobbyUIManager::TakeNextStage() {
    const std::string& next = gameManager.metagameManager->GetNextDefenseStageId();
    if (gameManager.gameState != GameState::LOBBY || next.empty()) return;
    if (std::exchange(takenStageId, next) == next) return;
    const bool isOwnChoice = gameManager.desiredPrivateRoomCode.empty() && !IsModeChosenByOthers();
    if (isOwnChoice && gameManager.desiredRoomMode == NetworkRoomMode::DEFENSE) {
        FollowMode({NetworkRoomMode::DEFENSE, ModeInformation::EVERYBODY, next});
    }
}

ModeInformation LobbyUIManager::DesiredMode() const {
    return {gameManager.desiredRoomMode, gameManager.teamSize, gameManager.desiredStageId};
}

void LobbyUIManager::SetDesiredMode(const ModeInformation& mode) {
    gameManager.playerPrefsManager->SetPrefString(PlayerPrefKey::DESIRED_MODE, mode.ToText());
    FollowMode(mode);
}

void LobbyUIManager::FollowMode(const ModeInformation& mode) {
    gameManager.desiredRoomMode = mode.roomMode;
    gameManager.teamSize = std::max(1, mode.teamSize);
    gameManager.desiredStageId = mode.stageId;
    ChoiceChanged.Raise();
}

bool LobbyUIManager::IsModeChosenByOthers() const {
    const AllianceManager& alliances = *People::Of(gameManager).allianceManager;
    return alliances.IsMemberOfAlliance(AllianceType::TEAM) && !alliances.IsOwner(AllianceType::TEAM);
}

void LobbyUIManager::ShowModeSelectionDialog(std::shared_ptr<CreatePrivateGameModel> privateGame,
                                             std::function<void()> whenClosed) {
    gameManager.dialogManager
        ->ShowFramed<ModeSelectionController>(Translate(gameManager.object, "Lobby/ModeSelection/Title"))
        .Setup(std::move(privateGame), std::move(whenClosed));
}

void LobbyUIManager::ShowMapSelectionDialog(NetworkGameMode mode, std::shared_ptr<CreatePrivateGameModel> privateGame,
                                            std::function<void()> whenClosed) {
    gameManager.dialogManager
        ->ShowFramed<MapSelectionController>(Translate(gameManager.object, "Lobby/MapSelection/Title"))
        .Setup(mode, std::move(privateGame), std::move(whenClosed));
}

// --- Into a match ----------------------------------------------------------------------------------------------------

void LobbyUIManager::OnPlayReadyButtonHit() {
    gameManager.audioManager->PlayUIClickLargeSound();
    People::Of(gameManager).teamStart->OnPlayReadyButtonHit();
}

void LobbyUIManager::ShowConnectionFailed() {
    auto& texts = gameManager.scene.System<LumoLocalization>();
    const auto leave = [this] { gameManager.LeaveGame(); };
    gameManager.dialogManager->ShowOneButton(texts.GetTranslationText("Lobby/Dialog/ConnectionFailedTitle"),
                                             texts.GetTranslationText("Lobby/Dialog/ConnectionFailedMessage"),
                                             texts.GetTranslationText("Generic/OK"), leave, leave);
}

}  // namespace zandrel
