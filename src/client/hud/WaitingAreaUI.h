#pragma once

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

class BasicButton;
class Image;
class LayoutSize;
class LumoLocalizedText;
class Text;

/// Before a match: what will be played, when it begins, and who is there already.
class WaitingAreaUI final : public HudPanel {
public:
    /// Before that a countdown would only keep the player from practising.
    static constexpr float SHOW_TIMERS_WHEN_LESS_THAN = 30;
    /// From then on each second is heard.
    static constexpr int LAST_SECONDS = 15;
    /// Who has done best while everybody waited is told a second after the end, when nobody can overtake them.
    static constexpr int ANNOUNCE_WINNERS_AT = -2;

    bool IsShownIn(UIState state) const override { return state == UIState::WAITING_AREA; }
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;

    /// Whatever else is told meanwhile stands below.
    float CardHeight() const;

private:
    void Build();
    void FitScreen();
    void ShowPracticeHint();
    bool IsPlayerSpeaking() const;
    void UpdateTitleText();
    void UpdateTimer();
    void UpdateNumberOfPlayers();
    void AnnounceWinners() const;
    void UpdatePrivateRoomCodeText();
    void ShowWhoStarts();
    bool HasOpponents() const;

    void OnSkipButtonClicked();
    void OnRoomCodeClicked();
    void OnPrivateRoomCodeCopyButtonClicked();

    // Laid out by `Build`.
    SceneObject* card = nullptr;
    Image* modeIcon = nullptr;
    LayoutSize* lines = nullptr;
    Text* modeName = nullptr;
    Text* title = nullptr;
    SceneObject* timerGroup = nullptr;
    Text* startingIn = nullptr;
    Text* centerTimeLeft = nullptr;
    Text* numPlayers = nullptr;
    BasicButton* skipButton = nullptr;
    SceneObject* roomCodeGroup = nullptr;
    Text* roomCode = nullptr;
    SceneObject* roomCodeCopyButton = nullptr;
    SceneObject* inviteButton = nullptr;
    SceneObject* roomCodeCopiedSign = nullptr;
    LumoLocalizedText* practiceHint = nullptr;

    double hintEnd = 0;  // scene time
    static constexpr int NO_TIMER = static_cast<int>(SHOW_TIMERS_WHEN_LESS_THAN);
    int shownSecond = NO_TIMER;  // before the end
    int shownPlayers = -1;
    int shownHumans = -1;
    bool isRoomCodeVisible = true;
    bool hasAskedToStart = false;
    Subscription matchStates;
    Subscription spectators;  // who only watches starts nothing
    Subscription sizes;       // of the screen
};

}  // namespace zandrel
