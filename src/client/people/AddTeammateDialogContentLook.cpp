/*
 * Builds the two views of the team dialog, one to create or join a team and one that shows its
 * code. The dialog component is added before them, because the builders store what they make in
 * its fields and tie the buttons to its methods. Both views are made at once, and the component
 * later switches them on and off. It uses the stored pointers without checking them, so a builder
 * must fill every one that the component touches.
 */
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/people/AddTeammateDialogContent.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

SceneObject& AddView(SceneObject& content) {
    SceneObject& view = content.Child("View");
    view.Add<ColumnLayout>(14).align = LayoutAlign::FILL;
    return view;
}

// The text is a key for the translation and not what the player reads.
void AddLine(SceneObject& view, const char* text) {
    AddDialogText(view).object.Add<LumoLocalizedText>(text);
}

void BuildChoice(AddTeammateDialogContent& dialog) {
    SceneObject& view = AddView(dialog.object);
    dialog.addTeammateOptionsPanel = &view;
    BasicButton& create = AddDialogChoice(view, {"icons/friends", "Social/CreateTeam", "Social/CreateTeamHint"});
    create.SetClickCallback([&dialog] { dialog.OnCreateTeamCodeButtonClicked(); });
    // The object is kept and not the button, as the dialog hides the whole choice while there is a
    // team.
    dialog.createTeamChoice = &create.object;
    Text& either = AddDialogText(view);
    either.color = style::FAINT_TEXT;
    either.object.Add<LumoLocalizedText>("Social/Or");
    dialog.orText = &either.object;
    AddLine(view, "Social/JoinWithCodeTitle");
    dialog.joinTeamCodeInput = &AddCodeField(view);
    // Submitting the field takes the same way as the button below, so the code is cleaned and
    // measured in both cases.
    dialog.joinTeamCodeInput->Submitted.Add([&dialog](const std::string&) { dialog.OnJoinTeamButtonClicked(); });
    dialog.joinMessageText = &AddDialogText(view);
    dialog.joinMessageText->color = style::FAINT_TEXT;
    // Only the first hint: ShowMessage later puts its own text and colour in the same place.
    dialog.joinMessageText->object.Add<LumoLocalizedText>("Social/EnterTeamCode");
    BasicButton& join = *AddDialogButtons(view, {{"", style::MAIN_BUTTON}})[0];
    join.label.object.Add<LumoLocalizedText>("Generic/Join");
    join.SetClickCallback([&dialog] { dialog.OnJoinTeamButtonClicked(); });
}

void BuildTeam(AddTeammateDialogContent& dialog, SceneObject& view) {
    const bool isSmall = GameManager::Of(view.scene).screenManager->IsScreenSmall();
    // Chosen once, when the dialog is built. The three figures take 276 across on a small screen
    // and 372 on others, without the gaps.
    const float height = isSmall ? 92 : 124;
    SceneObject& row = view.Child("Team");
    auto& layout = row.Add<RowLayout>(8);
    layout.spread = LayoutAlign::MIDDLE;
    // A reference to the slot itself, so that the assignment below fills the array. With a copy
    // the slots would stay null, and ShowTeam would reach through them.
    for (FigureImage*& member : dialog.team) {
        SceneObject& figure = row.Child("Member");
        figure.Add<LayoutSize>(height, height);
        // A picture to begin with, which ShowTeam replaces as soon as there is a team.
        member = &figure.Add<FigureImage>("guardians/warrior");
    }
}

void BuildCode(AddTeammateDialogContent& dialog, SceneObject& view) {
    SceneObject& row = view.Child("Code");
    row.Add<RowLayout>(8).spread = LayoutAlign::MIDDLE;
    // There are as many wells as CODE_LETTERS says, so the row follows when that number changes.
    for (Text*& letter : dialog.codeLetters) {
        SceneObject& well = row.Child("Letter");
        well.Add<LayoutSize>(62, 68);
        well.Add<Image>("interface/field");
        letter = &AddTitle(well, "", 36);
        letter->color = style::MARK;
        letter->rect.Stretch(2, 4, 2, 2);
    }
}

void BuildTeamView(AddTeammateDialogContent& dialog) {
    SceneObject& view = AddView(dialog.object);
    dialog.createTeamCodePanel = &view;
    AddLine(view, "Social/TeamCodeHint");
    BuildTeam(dialog, view);
    BuildCode(dialog, view);
    // The places in this list are the indices used below: 0 copies the code, 1 closes the dialog.
    const auto buttons = AddDialogButtons(view, {{""}, {"", style::MAIN_BUTTON}});
    buttons[0]->label.object.Add<LumoLocalizedText>("Generic/Copy");
    buttons[0]->SetClickCallback([&dialog] { dialog.OnCopyButtonPressed(); });
    buttons[1]->label.object.Add<LumoLocalizedText>("Generic/Done");
    buttons[1]->SetClickCallback([&dialog] { dialog.Close(); });
    dialog.copiedIcon = &AddCopiedSign(buttons[0]->object);
    BasicButton& other = *AddDialogButtons(view, {{""}})[0];
    other.label.object.Add<LumoLocalizedText>("Social/JoinWithCodeTitle");
    other.SetClickCallback([&dialog] { dialog.OnOtherCodeButtonClicked(); });
    // The parent is kept, so that hiding it takes away what holds the button too, and not the
    // button alone.
    dialog.otherCodeButton = other.object.Parent();
}

}  // namespace

// The column comes first, then the component, then the views that need it.
const Template AddTeammateDialogContent::LOOK{"AddTeammateDialog", [](SceneObject& content) {
                                                  AddDialogColumn(content, style::FORM_WIDTH);
                                                  auto& dialog = content.Add<AddTeammateDialogContent>();
                                                  BuildChoice(dialog);
                                                  BuildTeamView(dialog);
                                              }};

}  // namespace zandrel
