#pragma once

#include <string>

#include "client/hud/HudPanel.h"

namespace zandrel {

class Text;

/// Words under the card at the top that come and go: the last seconds, who is back soon, who is about to win, what the
/// people behind the game have to say.
class MatchNotices final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;

    void ShowCountdownText(int playerID);
    void HideCountdownText();
    void ShowAdminText(const std::string& message);

    void OnCreated() override;
    void OnFrame() override;

private:
    /// Goes by itself.
    struct Notice {
        Text* text = nullptr;
        double end = 0;  // scene time
    };
    /// Somebody who is out for a while.
    struct Absence {
        const char* words = nullptr;  // the id of a text; none: nobody
        int secondsLeft = 0;
        friend bool operator==(const Absence& a, const Absence& b) = default;
    };

    void Build();
    void Show(Notice& notice, const std::string& message, double seconds);
    void HideWhenOver(const Notice& notice) const;
    void ShowLastSeconds(float now, float countdownEnd);
    Absence FindAbsence() const;
    Absence AbsenceOf(const char* words, float timeWhenBack) const;

    Text* centerTimeLeftText = nullptr;
    Text* respawnText = nullptr;
    Notice countdown;
    Notice admin;
    Absence shownAbsence;
};

}  // namespace zandrel
