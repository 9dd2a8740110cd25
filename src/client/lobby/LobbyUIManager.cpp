/*
 * Keeps what the player wants to play (guardian, skin, ability, mode) in step with the saved
 * preferences, the inventory and the connection. The constructor gathers the enabled characters,
 * restores the saved choices and then subscribes to changes of inventory, player and interface
 * state. The choices themselves live in `GameManager`, and the skins in `MetagameManager`; the
 * setters here write them there, save them and raise `ChoiceChanged`. A change of inventory leads
 * to `ChooseWhatIsOwned`, which uses the same setters to replace what the account lacks.
 */
#include "client/lobby/LobbyUIManager.h"

#include <algorithm>
#include <utility>

#include "Configuration.pb.h"

#include "accounts/DrovanBackendService.h"
#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/lobby/LobbyModes.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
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
    // Has to follow the loop above: a saved character is accepted only if it is found in
    // `guardians`, so with an empty list every saved choice of one would be dropped.
    ReadPlayerPrefs();
    inventories = hub.metagameManager->InventoryChangedEvent.Subscribe([this] { ChooseWhatIsOwned(); });
    departures = hub.backendService->PlayerLeft.Subscribe([this] {
        // Not for who has gone on to another account.
        if (gameManager.backendService->GetPlayerID().empty()) ResetDefaultLoadout();
    });
    interfaceStates = hub.uiManager->UIStateChangedEvent.Subscribe([this](UIState before, UIState now) {
        if (now == UIState::CONNECTING) PopAllUI();
        if (now == UIState::FAILED_TO_CONNECT) {
            // Coming from LOBBY or CONNECTING there was no match yet, so the message is that the
            // server could not be reached. From any other state it is that the connection was
            // lost.
            ShowConnectionFailed(before != UIState::LOBBY && before != UIState::CONNECTING);
        }
    });
    // Questions and news wait for the lobby.
    dialogs = hub.dialogManager->DialogCloseablesCountChanged.Subscribe([this](int count) {
        // The match is left only once the last closeable dialog is gone, so the message about the
        // failure can be read first. In other game states a count of 0 means nothing here.
        if (count == 0 && gameManager.gameState == GameState::FAILED_TO_CONNECT) gameManager.LeaveGame();
    });
}

// Saved numbers are cast to enums unchecked, so each must pass a test before use; one that fails
// leaves the value in `GameManager` as it was. The fields are written directly rather than through
// the setters, so nothing is saved again and `ChoiceChanged` stays silent.
void LobbyUIManager::ReadPlayerPrefs() {
    PlayerPrefsManager& prefs = *gameManager.playerPrefsManager;
    const auto character = static_cast<ObjectType>(prefs.GetPrefInt(PlayerPrefKey::SELECTED_CHARACTER));
    if (std::ranges::find(guardians, character) != guardians.end()) {
        gameManager.desiredPlayerType = character;
        // Only one skin is saved, that of the selected character, so it is applied just when that
        // character was accepted.
        gameManager.metagameManager->SetSkinSelectedForCharacter(Shared().configurationManager->GetMetaID(character),
                                                                 prefs.GetPrefInt(PlayerPrefKey::SELECTED_SKIN), false);
    }
    const auto ability = static_cast<AbilityType>(prefs.GetPrefInt(PlayerPrefKey::SELECTED_ABILITY));
    if (Shared().gameData->IsAbilityToChoose(ability)) gameManager.desiredAbilityType = ability;
}

// --- Guardians -------------------------------------------------------------------------------------------------------

void LobbyUIManager::SetDesiredCharacterType(ObjectType character) {
    // `exchange` stores the new value and hands back the old one. Choosing the same character
    // again therefore neither saves nor signals.
    if (std::exchange(gameManager.desiredPlayerType, character) == character) return;
    gameManager.playerPrefsManager->SetPrefInt(PlayerPrefKey::SELECTED_CHARACTER, static_cast<int>(character));
    // The single saved skin must change along with the character, or the next start would put the
    // former character's skin number on this one.
    gameManager.playerPrefsManager->SetPrefInt(PlayerPrefKey::SELECTED_SKIN,
                                               gameManager.metagameManager->GetSkinSelectedForCharacter(character));
    ChoiceChanged.Raise();
}

bool LobbyUIManager::IsOwned(MetaID item) const {
    const MetagameManager& metagame = *gameManager.metagameManager;
    // While the inventory is empty everything counts as owned, so `ChooseWhatIsOwned` replaces
    // nothing before there is something to compare with.
    return metagame.GetMetagameInventory().empty() || metagame.IsOwned(item);
}

bool LobbyUIManager::IsOwned(ObjectType character) const {
    return IsOwned(Shared().configurationManager->GetMetaID(character));
}

bool LobbyUIManager::IsOwned(AbilityType ability) const {
    // No ability at all counts as owned. It is the last resort of `ChooseWhatIsOwned`, which would
    // otherwise try to replace it again at each change of inventory.
    return ability == AbilityType::UNINITIALIZED || IsOwned(Shared().configurationManager->GetMetaID(ability));
}

void LobbyUIManager::StepCharacter(int step) {
    const auto current = std::ranges::find(guardians, gameManager.desiredPlayerType);
    const auto count = static_cast<int>(guardians.size());
    int index = static_cast<int>(current - guardians.begin());
    for (int tried = 0; tried < count; ++tried) {
        // Adding `count` keeps the sum from going negative, as `%` would keep the sign. With 4
        // guardians, a step of -1 from index 0 gives (0 - 1 + 4) % 4 = 3.
        index = (index + step + count) % count;
        // If none is owned, `count` steps of 1 or -1 lead back to the start, and the setter below
        // then sees no change.
        if (IsOwned(guardians[static_cast<std::size_t>(index)])) break;
    }
    SetDesiredCharacterType(guardians[static_cast<std::size_t>(index)]);
}

/// For whoever plays here next, who may not own what the Wizard wore.
void LobbyUIManager::ResetDefaultLoadout() {
    SetDesiredCharacterType(ObjectType::WIZARD);
    gameManager.metagameManager->SetSkinSelectedForCharacter(
        Shared().configurationManager->GetMetaID(ObjectType::WIZARD), 0, false);
    SetDesiredAbilityType(AbilityType::RATS_NEST);
}

/// Another account may lack what was chosen last, and servers turn away whoever comes with it.
void LobbyUIManager::ChooseWhatIsOwned() {
    if (!IsOwned(gameManager.desiredPlayerType)) StepCharacter(1);
    if (IsOwned(gameManager.desiredAbilityType)) return;
    SetDesiredAbilityType(IsOwned(AbilityType::RATS_NEST) ? AbilityType::RATS_NEST : AbilityType::UNINITIALIZED);
}

void LobbyUIManager::SetDesiredAbilityType(AbilityType ability) {
    if (std::exchange(gameManager.desiredAbilityType, ability) == ability) return;
    gameManager.playerPrefsManager->SetPrefInt(PlayerPrefKey::SELECTED_ABILITY, static_cast<int>(ability));
    ChoiceChanged.Raise();
}

// --- Modes -----------------------------------------------------------------------------------------------------------

std::vector<ModeInformation> LobbyUIManager::OfferedModes() const {
    std::vector<ModeInformation> modes;
    for (const auto& offered : Shared().configurationManager->Configuration().permanentmodes()) {
        ModeInformation mode{RoomModeFromName(offered.roommode()), static_cast<int>(offered.teamsize()),
                             offered.stageid()};
        // For DEFENSE the team size of the catalogue is overridden, whatever it says.
        if (mode.roomMode == NetworkRoomMode::DEFENSE) mode.teamSize = ModeInformation::EVERYBODY;
        modes.push_back(std::move(mode));
    }
    return modes;
}

ModeInformation LobbyUIManager::DesiredMode() const {
    // Read back from `GameManager`, so on somebody else's team this is the mode that was followed,
    // not the one saved as the player's own.
    return {gameManager.desiredRoomMode, gameManager.teamSize, gameManager.desiredStageId};
}

void LobbyUIManager::SetDesiredMode(const ModeInformation& mode) {
    // Saving happens here and not in `FollowMode`, so a mode chosen by the owner of a team does
    // not overwrite the player's own.
    gameManager.playerPrefsManager->SetPrefString(PlayerPrefKey::DESIRED_MODE, mode.ToText());
    FollowMode(mode);
}

void LobbyUIManager::FollowMode(const ModeInformation& mode) {
    // An uninitialized mode is logged and dropped: the former mode stays and nobody is signalled.
    if (mode.roomMode == NetworkRoomMode::UNINITIALIZED) {
        return Log().Warn("GameManager SetDesiredRoomMode() {0} is invalid.", NameOf(mode.roomMode));
    }
    gameManager.SetDesiredModeInfo(mode);
    ChoiceChanged.Raise();
}

void LobbyUIManager::ShowModeSelectionDialog() {
    LobbyModes& modes = *gameManager.lobby->modes;
    modes.IsModeChosenByOthers() ? ModeRefused.Raise() : modes.ShowModeSelectionDialog();
}

// --- Rarities --------------------------------------------------------------------------------------------------------

const LobbyUIManager::RarityInfo& LobbyUIManager::GetRarityInfo(RarityType rarity) const {
    // Indexed by the number of the rarity, so the order of the rows matters. Row 0 is the fallback
    // and not a rarity. The table is static because callers get a reference into it.
    static constexpr RarityInfo INFOS[] = {
        {"Rarity/Level1", WHITE},
        {"Rarity/Level1", Color::Hex(0xE6E6E6)},
        {"Rarity/Level2", Color::Hex(0xFF0000)},
        {"Rarity/Level3", Color::Hex(0x90A566)},
        {"Rarity/Level4", Color::Hex(0x7196BE)},
        {"Rarity/Level5", Color::Hex(0x7B45FF)},
        {"Rarity/Level6", Color::Hex(0xFF8003)},
    };
    const auto level = static_cast<std::size_t>(rarity);
    // With seven rows, 1 to 6 are valid. 0 and 7 both end in the warning and row 0.
    if (level > 0 && level < std::size(INFOS)) return INFOS[level];
    Log().Warn("LobbyUIManager() rarity <{0}> has no name and no colour", level);
    return INFOS[0];
}

// --- Into a match ----------------------------------------------------------------------------------------------------

void LobbyUIManager::OnPlayReadyButtonHit(bool goesAhead) {
    gameManager.audioManager->PlayUIClickLargeSound();
    gameManager.people->teamStart->OnPlayReadyButtonHit(goesAhead);
}

/// A dialog that is open already tells why.
void LobbyUIManager::ShowConnectionFailed(bool wasInMatch) {
    if (gameManager.dialogManager->IsDialogShowing()) return;
    const char* message =
        wasInMatch ? "Lobby/Dialog/ConnectionLostMessage" : "Lobby/Dialog/ServerFailedToConnectMessage";
    gameManager.dialogManager->Tell("Lobby/Dialog/ServerErrorTitle", message);
}

}  // namespace zandrel
