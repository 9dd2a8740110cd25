/*
 * Builds the object tree of the team panel: a sheet with a join page, a leave page and a close
 * button. The builders store pointers to the parts in the TeamPanel and connect clicks and text
 * changes to its methods, so the panel component has to exist before they run. Both pages are
 * stretched over the same sheet, and TeamPanel::Show() decides which of them is active. Visible
 * wording is given as localization keys, except for the messages, which the panel writes itself.
 */
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/people/TeamPanel.h"
#include "client/ui/BasicButton.h"
#include "client/ui/FormField.h"
#include "client/ui/ScreenLooks.h"
#include "client/ui/UITabNavigator.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

constexpr Vector2 TEAM_PANEL_SIZE{460, 430};
constexpr float BUTTON_HEIGHT = 66;

void AddCloseButton(TeamPanel& panel, SceneObject& sheet) {
    constexpr float CORNER = 60;
    SceneObject& button = AddRectangle(sheet, "Close", {CORNER, CORNER});
    button.Rect().SetPlace({1, 1}, {-8, -8});
    button.Add<Image>("interface/round").color = style::CLOSE;
    AddRectangle(button, "Cross", {36, 36}).Add<Image>("interface/icon-close");
    // The panel is captured by reference, as in the other handlers here; it sits on the root
    // object above these buttons.
    button.Add<Button>().Clicked.Add([&panel] { panel.OnCloseButtonClicked(); });
}

SceneObject& AddPage(SceneObject& sheet, const char* title) {
    SceneObject& page = sheet.Child("Page");
    page.Rect().Stretch(28, 24, 28, 20);
    page.Add<ColumnLayout>(10).align = LayoutAlign::FILL;
    // The title is created empty because the localized component is given the key, not finished
    // text. Labels and buttons below do the same.
    AddTitle(page, "").object.Add<LumoLocalizedText>(title);
    return page;
}

Text& AddMessage(SceneObject& page) {
    SceneObject& place = page.Child("Message");
    // The fixed height belongs to the outer place, which stays active. TeamPanel::ShowMessage()
    // switches off the ground inside it, so the 34 units remain reserved and the rows below do not
    // jump when a message comes or goes.
    place.Add<LayoutSize>(std::nullopt, 34);
    SceneObject& ground = place.Child("Ground");
    ground.Rect().Stretch();
    ground.Add<Image>("interface/tab").color = style::TEXT;
    Text& message = AddLabel(ground, "", style::TEXT_SIZE);
    message.rect.Stretch(8, 2, 8, 2);
    return message;
}

BasicButton& AddPageButton(SceneObject& page, const char* text, const Color& color) {
    BasicButton& button = AddBasicButton(page, "", color);
    button.object.Add<LayoutSize>(std::nullopt, BUTTON_HEIGHT);
    button.label.object.Add<LumoLocalizedText>(text);
    return button;
}

// Adds two rows to the page, the caption and then the field. The caption is not handed out, as
// nobody changes it later.
TextField& AddInput(SceneObject& page, const char* name) {
    Text& label = AddLabel(page, "", style::SMALL_SIZE);
    label.color = style::FAINT_TEXT;
    label.style.align = TextAlign::START;
    label.object.Add<LumoLocalizedText>(name);
    return AddTextField(page, "");
}

void BuildJoinPage(TeamPanel& panel, SceneObject& sheet) {
    // The parts join the page's column in the order of these calls, so moving a call moves the
    // row.
    SceneObject& page = AddPage(sheet, "Social/MatchTeam/Join");
    panel.joinCreateTeamPanel = &page;
    panel.teamNameInput = &AddInput(page, "Social/MatchTeam/Name");
    panel.teamNameInput->Changed.Add([&panel](const std::string&) { panel.OnTeamNameChanged(); });
    panel.teamPasswordInput = &AddInput(page, "Social/MatchTeam/Password");
    panel.teamPasswordInput->Changed.Add([&panel](const std::string&) { panel.OnTeamPasswordChanged(); });
    panel.joinCreateMessageText = &AddMessage(page);
    panel.joinCreateButton = &AddPageButton(page, "Social/MatchTeam/JoinButton", style::MAIN_BUTTON);
    panel.joinCreateButton->SetClickCallback([&panel] { panel.OnJoinCreateTeamButtonClicked(); });
    // Comes last because it takes the fields and the button that were stored above.
    page.Add<UITabNavigator>().SetupSelectables({panel.teamNameInput, panel.teamPasswordInput},
                                                &panel.joinCreateButton->button);
}

void BuildLeavePage(TeamPanel& panel, SceneObject& sheet) {
    SceneObject& page = AddPage(sheet, "Social/MatchTeam/Yours");
    panel.leaveTeamPanel = &page;
    panel.teamNameText = &AddLabel(page, "", 30);
    panel.teamPasswordText = &AddLabel(page, "", style::FIELD_TEXT_SIZE);
    panel.teamPasswordText->color = style::FAINT_TEXT;
    panel.leaveMessageText = &AddMessage(page);
    panel.leaveButton = &AddPageButton(page, "Social/LeaveAllianceButton", style::DANGER);
    panel.leaveButton->SetClickCallback([&panel] { panel.OnLeaveTeamButtonClicked(); });
    // There is nothing to type on this page, so the list of fields is empty and the button stands
    // alone.
    page.Add<UITabNavigator>().SetupSelectables({}, &panel.leaveButton->button);
}

}  // namespace

const Template TeamPanel::LOOK{"TeamPanel", [](SceneObject& object) {
                                   object.Rect().Stretch();
                                   // Added before the builders run, since they write their
                                   // pointers into it and their handlers refer to it.
                                   auto& panel = object.Add<TeamPanel>();
                                   SceneObject& sheet = AddStage(object, TEAM_PANEL_SIZE);
                                   sheet.Add<Image>("interface/sheet");
                                   BuildJoinPage(panel, sheet);
                                   BuildLeavePage(panel, sheet);
                                   AddCloseButton(panel, sheet);
                               }};

}  // namespace zandrel
