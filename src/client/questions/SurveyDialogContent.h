#pragma once

#include <functional>
#include <string>

#include "accounts/Eventuals.h"
#include "client/ui/DialogContent.h"

namespace zandrel {

/// Offers a survey that lies on a web page.
class SurveyDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    /// `completeEventual` comes once, whatever the player does.
    void Init(std::string link, std::function<void()> completeEventual);
    void OnYesClicked();
    void OnClose(bool isCancel) override;

private:
    std::string FillIn(std::string link) const;

    std::string surveyLink;
    std::function<void()> complete;
};

/// The survey for this day of playing, if there is one that the player has not seen.
EventualPointer ShowSurveyPromptEventual(GameManager& hub, bool cameFromTutorial);

}  // namespace zandrel
