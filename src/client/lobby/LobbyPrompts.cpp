/*
 * Runs the lobby's prompts in rounds. Changes of screen, a loaded account and new match results
 * lead to `ShowDelayedPrompts`, which starts a round, keeps the arrival in `postponedFrom` for
 * when the last dialog closes, or notes in `hasNews` that something came during a round. `Begin`
 * asks the suppliers of all due prompts at once and holds the sequence in `running` until it ends,
 * so two rounds never overlap. News from in between gets a smaller round, for rewards alone.
 */
#include "client/lobby/LobbyPrompts.h"

#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/platform/Device.h"

namespace zandrel {

LobbyPrompts::LobbyPrompts(GameManager& hub) : ClientManager(hub) {
    // Only this occasion knows the state before. The others pass LOBBY, which gives way to a
    // postponed arrival.
    occasions.push_back(
        hub.uiManager->UIStateChangedEvent.Subscribe([this](UIState before, UIState) { ShowDelayedPrompts(before); }));
    occasions.push_back(hub.uiManager->OverlayStateChangedEvent.Subscribe([this](OverlayState now) {
        if (now == OverlayState::NONE) ShowDelayedPrompts(UIState::LOBBY);
    }));
    occasions.push_back(hub.backendService->UserDataLoaded.Subscribe(
        [this](const DataWrapper&) { ShowDelayedPrompts(UIState::LOBBY); }));
    occasions.push_back(hub.playerMatchResultManager->PMRReceivedEvent.Subscribe(
        [this](const PlayerMatchResult&) { ShowDelayedPrompts(UIState::LOBBY); }, 1));  // whoever offers one knows it
    occasions.push_back(hub.dialogManager->DialogCloseablesCountChanged.Subscribe([this](int count) {
        if (count == 0) ShowPostponed();
    }));
}

void LobbyPrompts::ShowPostponed() {
    if (postponedFrom) ShowDelayedPrompts(*postponedFrom);
}

bool LobbyPrompts::MustWait() const {
    return isOnTheWay || gameManager.dialogManager->CloseablesCount() > 0 ||
           gameManager.people->teamStart->GetPlayReadyButtonState() == PlayReadyButtonState::READY;
}

void LobbyPrompts::ShowDelayedPrompts(UIState previousState) {
    // Who has come from a match comes from there still when the first dialog is closed.
    const std::optional<UIState> waiting = std::exchange(postponedFrom, std::nullopt);
    if (previousState == UIState::LOBBY) previousState = waiting.value_or(previousState);
    hasNews = running != nullptr;
    // `postponedFrom` is already empty here, so an arrival that waited is forgotten once the
    // player has left the lobby.
    if (running || gameManager.uiManager->uiState != UIState::LOBBY) return;
    if (MustWait()) {
        postponedFrom = previousState;
        return;
    }
    Begin([this, previousState](LobbyPrompt prompt) { return IsDue(prompt, previousState); });
}

void LobbyPrompts::Begin(const std::function<bool(LobbyPrompt)>& isDue) {
    auto sequence = std::make_shared<SequentialEventuals>();
    for (const auto& [prompt, supplier] : suppliers) {
        if (isDue(prompt)) sequence->Add(WhileInLobby(supplier()));
    }
    // Must be set before `Execute`: if the sequence completed within that call, a later assignment
    // would leave `running` filled and block the rounds to come.
    running = sequence;
    sequence->Execute([this] {
        running.reset();
        if (std::exchange(hasNews, false)) gameManager.Start(ShowLateGifts(), lateGifts);
    });
}

EventualPointer LobbyPrompts::WhileInLobby(EventualPointer prompt) const {
    if (prompt == NullEventual::Instance()) return prompt;
    return std::make_shared<Eventual>([this, prompt = std::move(prompt)](const IEventual::Completed& completed) {
        // Asked when the prompt's turn comes, not when it was supplied. A skipped prompt still
        // completes, or the sequence would stop there and `running` would never be released.
        const bool stays = gameManager.uiManager->uiState == UIState::LOBBY && !isOnTheWay;
        stays ? prompt->Execute(completed) : completed();
    });
}

/// Nobody is asked anything a second time.
Routine LobbyPrompts::ShowLateGifts() {
    const std::function<bool()> isFree = [this] {
        return !running && gameManager.uiManager->uiState == UIState::LOBBY && !MustWait();
    };
    co_await Until(isFree);
    Begin([](LobbyPrompt prompt) { return prompt == LobbyPrompt::REWARDS_TO_CLAIM; });
}

void LobbyPrompts::ShowAfter(const std::function<void()>& way) {
    // Makes `MustWait` true, so an arrival during `way` is postponed with its origin. Coming from
    // PLAYING, for example, the call below finds PLAYING again if the player is still in the
    // lobby.
    isOnTheWay = true;
    way();
    isOnTheWay = false;
    ShowDelayedPrompts(UIState::LOBBY);
}

bool LobbyPrompts::IsDue(LobbyPrompt prompt, UIState previousState) const {
    constexpr int FEW_KEYS = 80;
    switch (prompt) {
        case LobbyPrompt::SURVEY:
            // A match left without its ending screen counts on mobile devices only.
            return previousState == UIState::ENDING_SCREEN ||
                   (previousState == UIState::PLAYING && gameManager.services.device.IsMobile());
        // The limit is included: with 80 unearned keys it is due, with 81 it is not.
        case LobbyPrompt::NOTIFICATIONS:
            // They tell of new keys.
            return gameManager.metagameManager->GetKeyInventory(KeyType::REGULAR).unearnedKeys <= FEW_KEYS;
        default:
            return true;
    }
}

}  // namespace zandrel
