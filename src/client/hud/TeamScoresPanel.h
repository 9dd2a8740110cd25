#pragma once

#include "client/app/ClientManager.h"

namespace zandrel {

class FigureImage;
class ScoreList;
class ScrollView;
class TeamScoreUI;
class Text;

/// One camp when the match is over: how it stands, who did most for it, and everybody in it.
class TeamScoresPanel final : public ClientManagerBehaviour {
public:
    static constexpr float WIDTH = 255;

    explicit TeamScoresPanel(bool ofOwnCamp) : isOwnCamp(ofOwnCamp) { Build(); }

    /// Its score is filled by the `ClientTeamLeaderboardManager`.
    TeamScoreUI* teamScoreUI = nullptr;
    void AddScores();

private:
    void Build();
    Routine KeepOwnLineInSight();

    // Laid out by `Build`.
    SceneObject* mvpParent = nullptr;
    Text* mvpPlayerName = nullptr;
    FigureImage* mvpImage = nullptr;
    ScrollView* list = nullptr;
    ScoreList* scores = nullptr;

    bool isOwnCamp;
};

}  // namespace zandrel
