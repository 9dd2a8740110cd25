#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <set>
#include <string>

#include "client/app/ClientManager.h"
#include "client/app/SoundType.h"
#include "client/app/TokenParameters.h"
#include "client/lobby/MatchRewardsPanel.h"
#include "core/Signal.h"

namespace zandrel {

class Animator;
class BasicButton;
class ElementGroup;
class FigureImage;
class Image;
class LayoutSize;
class LumoLocalizedText;
class ScoreList;
class ScrollView;
class TeamScoresPanel;
class Text;
struct PlayerMatchResult;
struct RewardInboxItem;

/// How the match has ended, for the player and for everybody else; then what it has brought. Both wait until the result
/// is booked.
class RoundEndManager_NEW final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnFrame() override;

private:
    enum class EndScreenState : std::uint16_t { UNINITIALIZED, WAITING_FOR_RESULT, ERROR, RESULT_RECEIVED };
    /// Somebody beside the player.
    struct Teammate {
        SceneObject* object = nullptr;
        FigureImage* image = nullptr;
        Text* name = nullptr;
    };

    static constexpr float HEADING_WIDTH = 524;

    void Build();
    void BuildScenery();
    void BuildHeading();
    void BuildTable();
    void BuildWaitingPanel();
    void BuildButtons();
    Teammate AddTeammate(float height);
    void PlaceTeammates();

    void Show();
    void Hide();
    void Refresh();
    EndScreenState StateOfResult() const;
    void SetEndScreenState(EndScreenState newState);
    void ShowButtons();
    void KeepHeadingAboveGuardian();

    void ShowResults();
    void ShowRewards();
    Routine ShowRewardsWithGifts(PlayerMatchResult result);
    const char* WhyNothingIsPaid() const;
    void ShowTeammates();
    void ShowOwnStatistics();
    void ShowScores();
    Routine KeepOwnLineInSight();
    void AskForNewLevels();
    void OnRewardInboxSet();
    void AddGift(const RewardInboxItem& reward);
    void OfferAnotherMatch();

    // The title and what is said about it. Each plays what belongs to it.

    void SetTitle(const char* text, bool hasWon, SoundType sound);
    /// A rank below 1 is none.
    void SetTitleTextAndPlayAudio(int rank, int numPlayersAtStart);
    void SetTitleTextAndPlayAudioForCamps();
    void SetTitleTextAndPlayAudioForDefenseMode();
    void ShowMessage(Text& line, const char* text, const TokenParameters& tokens = {}) const;
    int DisplayRank() const;
    int Eliminations() const;
    int ItemsBuilt() const;
    /// None where it is not points that count.
    std::optional<int> Score() const;
    void AnimateResults();

    void OnContinueButtonHit();
    void OnPlayAgainButtonHit();
    void OnLobbyButtonHit();

    // Laid out by `Build`.
    SceneObject* scenery = nullptr;
    FigureImage* guardian = nullptr;
    Animator* guardianMoves = nullptr;
    Text* playerName = nullptr;
    std::array<Teammate, 3> teammates;
    SceneObject* heading = nullptr;
    Image* ribbon = nullptr;
    LumoLocalizedText* titleText = nullptr;
    Text* modeText = nullptr;
    Image* modeIcon = nullptr;
    SceneObject* pages = nullptr;
    SceneObject* resultsPanel = nullptr;
    Text* playerRankTitle = nullptr;
    Text* playerRankText = nullptr;
    Text* resultsMessage = nullptr;
    Text* nextStage = nullptr;
    LayoutSize* sheetSize = nullptr;
    SceneObject* statistics = nullptr;
    Text* scoreText = nullptr;  // of a defense
    Text* eliminationsText = nullptr;
    Text* itemsBuiltText = nullptr;
    Text* timeAliveText = nullptr;
    SceneObject* leaderboardPanel = nullptr;
    Image* scoreIcon = nullptr;
    ScoreList* leaderboard = nullptr;
    ScrollView* leaderboardView = nullptr;
    SceneObject* timeAlive = nullptr;  // beside the rank
    Text* timeAliveBesideRank = nullptr;
    SceneObject* camps = nullptr;
    TeamScoresPanel* blueTeamScoresPanel = nullptr;
    TeamScoresPanel* redTeamScoresPanel = nullptr;
    MatchRewardsPanel* rewardsPanel = nullptr;
    SceneObject* errorWaitingPanel = nullptr;
    Text* waitingText = nullptr;
    ElementGroup* buttons = nullptr;
    BasicButton* lobbyButton = nullptr;
    BasicButton* continueButton = nullptr;
    BasicButton* playAgainButton = nullptr;
    ElementGroup* playAgain = nullptr;  // with all that lies on the button

    EndScreenState currentState = EndScreenState::UNINITIALIZED;
    bool needsResult = true;
    bool shouldShowResults = true;  // else the rewards
    bool areRewardsShown = false;   // once for each match
    bool isWin = false;
    SoundType playedSound = SoundType::NONE;
    double shownSince = 0;  // scene time
    MatchRewardsPanel::Gifts gifts;
    /// What the backend was asked about new levels and ranks: its function, or the id of a gift.
    std::set<std::string> unanswered;
    std::array<Subscription, 5> subscriptions;
};

}  // namespace zandrel
