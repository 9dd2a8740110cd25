#pragma once

#include <string>

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

class LayoutSize;
class ScoreList;
class Text;

/// Who leads, as far as there is room; a touch shows everybody. Where the last one alive wins, there are no scores to
/// tell, and it counts who is left.
class ClientLeaderboardManagerNEW final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    bool IsShownInFilms() const override { return false; }
    void OnCreated() override;
    void OnEnabled() override;

    void UpdateLeaderboard(int newNumPlayers);
    void RefreshLeaderboard() { UpdateLeaderboard(numPlayers); }
    void ToggleExpanded();

private:
    void Build();
    void ListPlayer(int serverID) const;
    void ShowSpectators(int number);
    void ShowSurvivors();
    std::string NumSurvivors() const;
    /// Where there is no room for lists.
    void TellMatchCard() const;
    void ShowScores();

    // Laid out by `Build`.
    SceneObject* aliveGroup = nullptr;
    Text* aliveCaption = nullptr;
    Text* aliveNumber = nullptr;
    LayoutSize* listSize = nullptr;
    SceneObject* spectatorGroup = nullptr;
    Text* spectatorNumber = nullptr;
    ScoreList* scores = nullptr;

    int numPlayers = 0;
    bool isExpanded = false;
    Subscription leaderboardUpdates;
    Subscription teamUpdates;
    Subscription gameStates;
    Subscription interfaceStates;
    Subscription connections;
    Subscription sizes;  // of the screen
    Subscription spectators;
    Subscription watching;
};

}  // namespace zandrel
