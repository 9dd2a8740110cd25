/*
 * Offers the player a web survey that the configuration sets for a certain day of playing.
 * `ShowSurveyPromptEventual` finds the survey, notes its day as seen and opens the dialog with the
 * link and the callback that ends the eventual. Yes fills the player's data into the link and
 * opens it, "not now" closes as a cancel, and `OnClose` is where the waiting eventual is released.
 */
#include "client/questions/SurveyDialogContent.h"

#include <utility>

#include "Configuration.pb.h"

#include "accounts/ABConfigManager.h"
#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/account/WebPages.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "engine/platform/Device.h"
#include "engine/scene/Template.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

void ReplaceAll(std::string& text, std::string_view mark, const std::string& value) {
    // The search goes on behind the inserted value, so a value that contains the mark cannot loop
    // forever. In "p={platform}" the mark is at 2, and after "Android" with its 7 letters the
    // search resumes at 9.
    for (std::size_t at = text.find(mark); at != std::string::npos; at = text.find(mark, at + value.size()))
        text.replace(at, mark.size(), value);
}

/// None when there is nothing to be asked today.
const GlobalData::SurveyData* FindSurvey(GameManager& hub, bool cameFromTutorial) {
    const DataWrapper& account = hub.backendService->accountDetailsScriptData;
    if (!account.ContainsKey("daysPlayedEver")) return nullptr;
    const std::int64_t day = account.GetNumber("daysPlayedEver");
    const int seenDay = hub.playerPrefsManager->GetPrefInt(PlayerPrefKey::SEEN_SURVEY_DAY);
    for (const auto& survey : hub.sharedGameManager->configurationManager->Configuration().globaldata().surveydatas()) {
        // The day must match exactly, so a survey for day 3 is not made up for on day 4. Once day
        // 3 is stored as seen, 3 < 3 fails and it does not come again that day.
        const bool fits = survey.enabled() && survey.daytosurveyon() == day && seenDay < day;
        // After the tutorial only surveys marked for it fit; at other times the mark does not
        // matter. The first that fits wins, and the pointer leads into the configuration, which
        // keeps ownership.
        if (fits && (!cameFromTutorial || survey.aftertutorial())) return &survey;
    }
    return nullptr;
}

}  // namespace

const Template SurveyDialogContent::LOOK{
    "SurveyDialog", [](SceneObject& content) {
        AddDialogColumn(content, style::FORM_WIDTH);
        auto& dialog = content.Add<SurveyDialogContent>();
        AddDialogText(content).SetText(Translate(content, "SurveyDialog/Message"));
        const auto buttons = AddDialogButtons(
            content, {{Translate(content, "Generic/NotNow")}, {Translate(content, "Generic/Yes"), style::MAIN_BUTTON}});
        buttons[0]->SetClickCallback([&dialog] { dialog.Close(true); });
        buttons[1]->SetClickCallback([&dialog] { dialog.OnYesClicked(); });
    }};

void SurveyDialogContent::Init(std::string link, std::function<void()> completeEventual) {
    surveyLink = std::move(link);
    complete = std::move(completeEventual);
}

std::string SurveyDialogContent::FillIn(std::string link) const {
    ReplaceAll(link, "{user_id}", gameManager.backendService->GetPlayerID());
    // Encoded because a configured text may hold characters that have a meaning of their own in a
    // web address.
    ReplaceAll(link, "{ab_group_controls}",
               EncodeForAddress(gameManager.abConfigManager->GetString("simplified_controls", "ORIGINAL")));
    ReplaceAll(link, "{platform}", "Android");
    return link;
}

void SurveyDialogContent::OnYesClicked() {
    gameManager.customMetricsManager->LogEvent("survey/survey_yes");
    gameManager.services.device.OpenWebAddress(FillIn(surveyLink));
    Close();
}

void SurveyDialogContent::OnClose(bool isCancel) {
    if (isCancel) gameManager.customMetricsManager->LogEvent("survey/survey_no");
    // Emptied before the call, so that closing again, even from within the callback, completes
    // nothing twice. Without `Init` there is nothing to call.
    if (const auto completed = std::exchange(complete, {})) completed();
}

EventualPointer ShowSurveyPromptEventual(GameManager& hub, bool cameFromTutorial) {
    return std::make_shared<Eventual>([&hub, cameFromTutorial](const IEventual::Completed& completed) {
        // Looked up when the eventual runs and not when it is made, so days and prefs are those of
        // that moment.
        const auto* survey = FindSurvey(hub, cameFromTutorial);
        // Whoever waits for this eventual must go on even when there is no survey.
        if (!survey) return completed();
        const auto day = static_cast<int>(survey->daytosurveyon());
        // Stored on opening and not on an answer: a player who declines is not asked again for
        // this day.
        hub.playerPrefsManager->SetPrefInt(PlayerPrefKey::SEEN_SURVEY_DAY, day);
        hub.customMetricsManager->LogEvent("survey/survey_open");
        const std::string title = Translate(hub.object, "SurveyDialog/Title", {{"day", std::to_string(day)}});
        hub.dialogManager->ShowFramed<SurveyDialogContent>(title).Init(survey->surveylink(), completed);
    });
}

}  // namespace zandrel
