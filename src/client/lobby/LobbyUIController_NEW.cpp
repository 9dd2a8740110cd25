/*
 * Keeps the home screen in step with the rest of the client and answers its buttons. `OnCreated`
 * lays the screen out and subscribes to the managers; changes of state or overlay go through
 * `ShowWhenHome`, which shows or hides everything, while a new choice, medals or another language
 * go straight to `ShowChoice`. The buttons for the mode and for bonus keys share one place, and
 * `OfferBonusKeys` decides between them. Season keys wait in a queue of the metagame manager until
 * this screen is visible.
 */
#include "client/lobby/LobbyUIController_NEW.h"

#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/account/BanNotificationManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/TimeManager.h"
#include "client/lobby/ChestButtonUI_NEW.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/PrivateGameDialogs.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/seasons/BattlePassKeySlider.h"
#include "client/ui/AddressableCharacterAnimation.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/Tip.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void LobbyUIController_NEW::OnCreated() {
    // Comes first, because the handlers below use the objects it lays out without checking them.
    Build();
    interfaceStates =
        gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState) { ShowWhenHome(); });
    panels = gameManager.uiManager->OverlayStateChangedEvent.Subscribe([this](OverlayState) { ShowWhenHome(); });
    choices = gameManager.lobbyUIManager->ChoiceChanged.Subscribe([this] { ShowChoice(); });
    // An account tells them together with what its guardians wear.
    medals = gameManager.metagameManager->MedalsChangedEvent.Subscribe([this] { ShowChoice(); });
    refusals = gameManager.lobbyUIManager->ModeRefused.Subscribe(
        [this] { ShowTip(*tipText, Translate(object, "Lobby/ModeSelection/CannotChange")); });
    keys = gameManager.metagameManager->KeysChangedEvent.Subscribe([this](const KeyInventory&) { ShowBonusKeys(); });
    seasons = gameManager.metagameManager->EventChanged.Subscribe([this](const std::string& changed) {
        // The slider follows one event, and changes of another leave it alone. Without a season
        // there is no slider at all.
        if (battlePassKeySlider && battlePassKeySlider->EventID() == changed) ShowSeasonKeysGained();
    });
    dialogs = gameManager.dialogManager->DialogCloseablesCountChanged.Subscribe(
        [this](int count) { guardian->SetAnimationPaused(count > 0); });
    languages = gameManager.lumoLocalization.OnLocalizationChanged.Subscribe([this] { ShowChoice(); });
    // The signals tell of changes only, so the state that holds already is applied once by hand.
    ShowWhenHome();
}

/// By now every room of the client has told which panels it has.
void LobbyUIController_NEW::OnStarted() {
    gameManager.lobbyUIManager->InitPanels();
}

/// Between matches, while no panel lies over it and none is about to begin.
void LobbyUIController_NEW::ShowWhenHome() {
    const UIState state = gameManager.uiManager->uiState;
    const bool isBetweenMatches = state == UIState::LOBBY || state == UIState::FAILED_TO_CONNECT;
    const bool isLeaving = gameManager.uiManager->overlayState == OverlayState::LOADING;
    const bool isShown = isBetweenMatches && !isLeaving && !gameManager.lobbyUIManager->IsPanelOpen();
    object.SetActive(isShown);
    // The scenery hangs in the backdrop layer and not below `object`, so it has to be switched
    // separately.
    scenery->SetActive(isShown);
    // What is hidden need not be refreshed, since it passes through here again before it is seen.
    // The season keys come after `SetActive`, because they are held back while `object` is
    // inactive.
    if (!isShown) return;
    ShowChoice();
    ShowSeasonKeysGained();
}

void LobbyUIController_NEW::ShowChoice() {
    const ObjectType character = gameManager.desiredPlayerType;
    const int skin = gameManager.metagameManager->GetSkinSelectedForCharacter(character);
    guardian->Show(character, skin);
    const bool hasRooms =
        Shared().configurationManager->IsFlagEnabled(ConfigurationManager::Flag::ENABLE_PRIVATE_ROOMS);
    const bool playsAlone = gameManager.lobby->modes->PlaysAlone();
    const bool isInTutorial = gameManager.desiredRoomMode == NetworkRoomMode::TUTORIAL;
    // All four must hold: the flag is on, the player has modes to choose from, is past the
    // tutorial, and is not in a private room already.
    privateGameButton->SetActive(hasRooms && !playsAlone && !isInTutorial &&
                                 gameManager.desiredPrivateRoomCode.empty());
    team->SetActive(!playsAlone);
    ShowBonusKeys();
    ShowKeyDoublers();
}

void LobbyUIController_NEW::OnModeSectionButtonClicked() {
    // `WarnAboutReadyState` goes first in both click handlers: when it returns true, the click
    // ends there and no second message follows.
    if (gameManager.people->teamStart->WarnAboutReadyState()) return;
    if (!gameManager.desiredPrivateRoomCode.empty())
        return ShowTip(*tipText, Translate(object, "Lobby/ModeSelection/CannotChangePrivateGame"));
    gameManager.lobbyUIManager->ShowModeSelectionDialog();
}

void LobbyUIController_NEW::OnPrivateGameButtonClicked() {
    if (gameManager.people->teamStart->WarnAboutReadyState() || gameManager.banNotificationManager->RefuseWhileBanned())
        return;
    // A member of a team whose mode is set by somebody else gets a tip in place of the dialog.
    if (gameManager.lobby->modes->IsModeChosenByOthers()) {
        return ShowTip(*tipText, Translate(object, "Lobby/ModeSelection/TeamCannotJoinPrivateGame"));
    }
    gameManager.dialogManager->ShowFramed<PrivateGameDialogContent>(
        Translate(object, "Lobby/PrivateGamesDialog/Title"));
}

/// They take the place of the mode until they are claimed.
void LobbyUIController_NEW::ShowBonusKeys() {
    const bool isAlone = !gameManager.people->allianceManager->IsOnTeam();
    // In a team the count is taken as 0, which brings the mode button back. Alone with 3 claimable
    // keys, the text gets "3" and the mode button is hidden.
    const int count = isAlone ? gameManager.metagameManager->GetClaimableBonusKeys() : 0;
    // Takes back what a click on the button does, which disables it and puts a waiting text on it.
    bonusKeysButton->button.interactable = true;
    bonusKeysButton->SetText(Translate(object, "Lobby/ClaimBonusKeys", {{"count", std::to_string(count)}}));
    OfferBonusKeys(count > 0);
}

void LobbyUIController_NEW::OfferBonusKeys(bool areOffered) {
    bonusKeysButton->object.SetActive(areOffered);
    // At most one of the two is visible. Who plays alone and has no bonus keys to claim sees
    // neither.
    modeButton->SetActive(!areOffered && !gameManager.lobby->modes->PlaysAlone());
}

/// They fly from the button to where keys are counted.
void LobbyUIController_NEW::OnBonusKeysButtonClicked() {
    regularChestUI->SetKeySource(&bonusKeysButton->object);
    bonusKeysButton->SetText(Translate(object, "Generic/PleaseWait"));
    bonusKeysButton->button.interactable = false;
    // The player's ID is copied when the request is made. If another account is signed in by the
    // time of the reply, only the key source is cleared, and the keys of the first are not shown
    // to the second.
    const auto answered = [this, owner = gameManager.backendService->GetPlayerID()](const DataWrapper& reply) {
        // Cleared before any check, so that no outcome leaves the chest pointing at the button.
        regularChestUI->SetKeySource(nullptr);
        if (owner != gameManager.backendService->GetPlayerID()) return;
        if (DrovanBackendService::IsSuccess(reply)) {
            ShowBonusKeysGained(static_cast<int>(reply.GetNumber("bonusKeys")));
        } else {
            Log().Warn("ClaimBonusKeys: Failed");
        }
        OfferBonusKeys(false);  // also when they were refused, or no mode could be chosen
    };
    gameManager.backendService->CallFunction("ClaimBonusKeys", {}, answered);
}

void LobbyUIController_NEW::ShowBonusKeysGained(int count) {
    // Recorded before the slider is looked for, because the grant counts without a season too.
    gameManager.metagameManager->GetKeyInventory(KeyType::BONUS).lastGrantTime = gameManager.timeManager->UtcNow();
    if (!battlePassKeySlider) return;
    battlePassKeySlider->SetDooberSource(&bonusKeysButton->object);
    battlePassKeySlider->AnimateDelta(count);
}

/// Those that no other screen has shown yet fly from the guardian's card.
void LobbyUIController_NEW::ShowSeasonKeysGained() {
    // A reference into the manager, so the exchange below empties the queue itself. With 5 keys
    // queued the slider gets 5 and 0 remain, and the next call returns early. If the screen is
    // hidden or there is no slider, the keys stay queued.
    int& gained = gameManager.metagameManager->QueuedBattlePassKeys;
    if (!battlePassKeySlider || !object.IsActive() || gained < 1) return;
    battlePassKeySlider->SetDooberSource(loadout);
    battlePassKeySlider->AnimateDelta(std::exchange(gained, 0));
}

void LobbyUIController_NEW::ShowKeyDoublers() {
    // Asked anew with each `ShowChoice`, so the button goes once the balance is down to 0.
    keyDoublerButton->SetActive(gameManager.metagameManager->GetCurrencyBalance(MetaID::CURRENCY_KEY_DOUBLERS) > 0);
}

void LobbyUIController_NEW::OnKeyDoublerButtonClicked() {
    // The balance is read at the click and not remembered from when the button was shown, so the
    // tip tells the present number.
    const int count = gameManager.metagameManager->GetCurrencyBalance(MetaID::CURRENCY_KEY_DOUBLERS);
    ShowTip(*tipText, Translate(object, "Event/Progression/KeyDoublers/Total", {{"count", std::to_string(count)}}));
}

}  // namespace zandrel
