#pragma once

#include <string>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class Animator;
class FigureImage;
class Image;
class LumoLocalizedText;
class ScoreList;
class Text;

/// How the match has ended: for the player, and for everybody else.
class RoundEndManager_NEW final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

private:
    void Build();
    void BuildScenery();
    void BuildTable();

    void Show();
    void Hide();
    void Refresh();
    /// Sets the title and plays what belongs to it. A rank below 1 is none.
    void SetTitleTextAndPlayAudio(int rank, int numPlayersAtStart);
    void SetTitle(const char* text, bool hasWon);
    void ShowOwnStatistics();
    void AnimateResults();

    void OnPlayAgainButtonHit();
    void OnLobbyButtonHit();

    // Laid out by `Build`.
    SceneObject* scenery = nullptr;
    FigureImage* guardian = nullptr;
    Animator* guardianMoves = nullptr;
    Text* playerName = nullptr;
    Image* ribbon = nullptr;
    LumoLocalizedText* titleText = nullptr;
    Text* modeText = nullptr;
    Image* modeIcon = nullptr;
    SceneObject* table = nullptr;
    Text* playerRankTitle = nullptr;
    Text* playerRankText = nullptr;
    SceneObject* statistics = nullptr;
    Text* eliminationsText = nullptr;
    Text* itemsBuiltText = nullptr;
    Text* timeAliveText = nullptr;
    SceneObject* leaderboardPanel = nullptr;
    Image* scoreIcon = nullptr;
    ScoreList* leaderboard = nullptr;

    bool isWin = false;
    int announcedRank = 0;  // has been heard
    Subscription interfaceStates;
    Subscription results;
};

}  // namespace zandrel
