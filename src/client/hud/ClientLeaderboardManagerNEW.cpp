/*
 * Shows either the leading scores or the number of survivors, depending on the rules of the match.
 * Events of the network, the interface, the screen and the players lead to UpdateLeaderboard,
 * which stores the number of players, informs the match card and then fills the panel if it is
 * active. Events that bring no such number go through RefreshLeaderboard, which uses the last one.
 * On small screens the panel is hidden and the match card shows the figures in its place.
 */
#include "client/hud/ClientLeaderboardManagerNEW.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/InfoPill.h"
#include "client/hud/MatchCard.h"
#include "client/hud/ScoreList.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/player/PlayerNews.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Text.h"
#include "protocol/events/SharedPlayerDataEvent.h"
#include "protocol/events/TeamLeaderBoardEvent.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"

namespace zandrel {

bool ClientLeaderboardManagerNEW::IsShownIn(UIState state) const {
    const bool isMatch = state == UIState::PLAYING || state == UIState::DEATH ||
                         (state == UIState::WAITING_AREA && Shared().IsWaitingGame());
    const bool hasRoom = !gameManager.screenManager->IsScreenSmall();  // otherwise the match card shows a number
    return isMatch && hasRoom && (Shared().ShouldLeaderboardBeVisible() || Shared().ShouldScoresBePlayerRankOnDeath());
}

void ClientLeaderboardManagerNEW::OnCreated() {
    // Comes first, because the handlers and the ShowSpectators call at the end use the objects
    // that it creates.
    Build();
    ClientNetworkManager& network = *gameManager.networkManager;
    leaderboardUpdates = network.LeaderboardUpdatedEvent.Subscribe([this](int players) { UpdateLeaderboard(players); });
    teamUpdates = network.EventApplied.Subscribe([this](const UpdateEvent& event) {
        if (event.As<TeamLeaderBoardEvent>() || event.As<SharedPlayerDataEvent>()) RefreshLeaderboard();
    });
    gameStates = gameManager.NetworkGameStateChangedEvent.Subscribe([this](NetworkGameState state, int players) {
        // Players are listed before the update below, so that those without a score are already
        // there when the lines are shown.
        if (state == NetworkGameState::WAITING_FOR_PLAYERS || state == NetworkGameState::PLAYING) {
            for (const auto& [id, name] : gameManager.metagameManager->namesOfPlayersInMatch)
                ListPlayer(id);
        }
        UpdateLeaderboard(players);
    });
    interfaceStates = gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState) {
        // A change of the interface state folds the list again, so an unfolded one does not carry
        // over from one state to the next.
        isExpanded = false;
        RefreshLeaderboard();
    });
    connections = gameManager.PlayerConnectionEvent.Subscribe([this](int id, const std::string&, bool isJoining) {
        if (isJoining) ListPlayer(id);
        RefreshLeaderboard();
    });
    gameManager.playerNews->ScoreChanged.Add([this] { RefreshLeaderboard(); });
    watching = gameManager.PlayerToFollowChangedEvent.Subscribe([this] { RefreshLeaderboard(); });
    sizes = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](int, int) { TellMatchCard(); });
    spectators = gameManager.objectManager->SpectatorCountUpdatedEvent.Subscribe([this](int n) { ShowSpectators(n); });
    ShowSpectators(gameManager.objectManager->GetNumSpectators());
}

/// The last match left its numbers.
void ClientLeaderboardManagerNEW::OnEnabled() {
    // While the panel was inactive, UpdateLeaderboard stored the number but left the contents as
    // they were, so they are filled now.
    UpdateLeaderboard(gameManager.metagameManager->GetNumberOfPlayers());
    ShowSpectators(gameManager.objectManager->GetNumSpectators());
}

/// The server tells the scores of those who have some.
void ClientLeaderboardManagerNEW::ListPlayer(int serverID) const {
    // Spectators do not compete and get no line.
    if (gameManager.objectManager->IsSpectatorID(serverID)) return;
    Shared().sharedLeaderBoardManager->AddPlayerIfNecessary(static_cast<std::uint16_t>(serverID),
                                                            SharedGameManager::NO_TEAM_ID);
}

void ClientLeaderboardManagerNEW::UpdateLeaderboard(int newNumPlayers) {
    numPlayers = newNumPlayers;
    // Stands before the check for activity: on a small screen this panel is hidden, and that is
    // just when the card needs the numbers.
    TellMatchCard();
    if (!object.IsActive()) return;
    const bool countsSurvivors = Shared().ShouldScoresBePlayerRankOnDeath();
    aliveGroup->SetActive(countsSurvivors);
    object.Get<Button>().SetEnabled(!countsSurvivors);  // there is nothing more to unfold
    listSize->object.SetActive(!countsSurvivors);
    countsSurvivors ? ShowSurvivors() : ShowScores();
}

std::string ClientLeaderboardManagerNEW::NumSurvivors() const {
    // With teams of more than one, whole teams are counted, otherwise single players.
    return std::to_string(Shared().teamSize > 1 ? Shared().sharedLeaderBoardManager->numTeamsStillAlive : numPlayers);
}

void ClientLeaderboardManagerNEW::TellMatchCard() const {
    const MatchCard& card = *gameManager.uiManager->inGameUIController->matchCard;
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    const bool countsSurvivors = isSmall && Shared().ShouldScoresBePlayerRankOnDeath();
    countsSurvivors ? card.survivors->Show("", NumSurvivors()) : card.survivors->Hide();
    // Two camps have no ranks of single players to show. The rank is also hidden when there is no
    // own line; one at position 3 with 120 points gives "3." and "120".
    const bool hasRanks = isSmall && Shared().ShouldLeaderboardBeVisible() && !Shared().HasRedAndBlueTeams();
    const std::optional<ScoreUINEW::Values> own = hasRanks ? scores->OwnLine() : std::nullopt;
    own ? card.rank->Show(std::to_string(own->position) + ".", std::to_string(own->score)) : card.rank->Hide();
}

void ClientLeaderboardManagerNEW::ShowSurvivors() {
    aliveCaption->SetText(Translate(object, Shared().teamSize > 1 ? "InGame/TeamsAlive" : "InGame/PlayersAlive"));
    aliveNumber->SetText(NumSurvivors());
}

void ClientLeaderboardManagerNEW::ShowScores() {
    constexpr std::size_t MOST_IN_VIEW = 10;
    constexpr float WIDTH = 248;   // with its edges that of the buttons above
    constexpr float WIDEST = 490;  // up to the time
    // Folded, it asks for 3 lines in matches with teams and 4 in others. Unfolded, it passes 0,
    // which stands for no limit.
    const std::size_t few = gameManager.teamSize > 1 ? 3 : 4;
    const std::size_t shown = scores->Show(isExpanded ? 0 : few);
    const bool isBesideCard = gameManager.uiManager->uiState == UIState::WAITING_AREA;
    // In the waiting area the width is fixed. Elsewhere it follows the lines within bounds: 200
    // becomes 248 and 600 becomes 490.
    listSize->preferredWidth = isBesideCard ? WIDTH : std::clamp(scores->WholeWidth(), WIDTH, WIDEST);
    // The height grows up to 10 lines; with 14 it stays at that of 10, and the rest is reached by
    // scrolling.
    listSize->preferredHeight = ScoreUINEW::SMALL_HEIGHT * static_cast<float>(std::min(shown, MOST_IN_VIEW));
}

void ClientLeaderboardManagerNEW::ToggleExpanded() {
    isExpanded = !isExpanded;
    RefreshLeaderboard();
}

void ClientLeaderboardManagerNEW::ShowSpectators(int number) {
    // The group vanishes at 0 instead of showing that nobody watches.
    spectatorGroup->SetActive(number > 0);
    spectatorNumber->SetText(std::to_string(number));
}

}  // namespace zandrel
