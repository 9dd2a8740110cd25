/*
 * Builds the four private game dialogs out of scene objects. Each template adds its dialog
 * component to the content, creates the widgets below it, stores those that the component needs in
 * its public pointers, and ties clicks to the component's methods. OnCreated and the click
 * handlers use these pointers without checking them, so a template has to fill in each one they
 * touch. Texts and pictures that depend on the current choice are left empty here and are filled
 * by the component.
 */
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/lobby/PrivateGameDialogs.h"
#include "client/objects/PictureName.h"
#include "client/ui/BasicButton.h"
#include "client/ui/BasicToggle.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/ModePictures.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// The icon takes no pointer events, so it does not get between the pointer and the row it
// decorates.
void AddIcon(SceneObject& row, const char* picture, float size) {
    SceneObject& icon = row.Child("Icon");
    icon.Add<LayoutSize>(size, size);
    icon.Add<Image>(picture).catchesPointer = false;
}

/// A picture beside a sentence that says what to do.
Text& AddAdvice(SceneObject& content, SceneObject*& place) {
    // Hands back two things: the sentence as the result, and through place an empty square in
    // which the caller puts its own kind of picture, a guardian figure or a plain sprite.
    SceneObject& row = content.Child("Advice");
    row.Add<LayoutSize>(std::nullopt, 92);
    row.Add<RowLayout>(style::GAP);
    Text& sentence = AddDialogText(row);
    sentence.style.align = TextAlign::START;
    // The sentence asks for no width of its own and grows into what the 92 wide picture and the
    // gap leave over, so a long translation wraps and does not push the picture out.
    sentence.object.Add<LayoutSize>(0, std::nullopt).widthGrowth = 1;
    place = &row.Child("Picture");
    place->Add<LayoutSize>(92, 92);
    return sentence;
}

void BuildMode(CreatePrivateGameDialogContent& dialog) {
    // The panel holds an icon, two lines of text and a button side by side, in the order in which
    // they are added.
    SceneObject& well = dialog.object.Child("Mode");
    well.Add<Image>("interface/field");
    auto& row = well.Add<RowLayout>(style::GAP);
    row.padding = {16, 10, 16, 12};
    SceneObject& icon = well.Child("Icon");
    icon.Add<LayoutSize>(58, 58);
    // There is no sprite yet. RefreshMode sets it along with both texts, when the dialog is
    // created and after each change of mode.
    dialog.modeIcon = &icon.Add<Image>();
    SceneObject& lines = well.Child("Lines");
    lines.Add<ColumnLayout>(4).align = LayoutAlign::FILL;
    // As in AddAdvice, the lines start from no width and take what the icon and the button leave.
    lines.Add<LayoutSize>(0, std::nullopt).widthGrowth = 1;
    dialog.currentModeText = &AddLabel(lines, "", 21);
    dialog.mapText = &AddLabel(lines, "", 17);
    dialog.mapText->color = style::FAINT_TEXT;
    for (Text* line : {dialog.currentModeText, dialog.mapText}) {
        line->style.align = TextAlign::START;
        // Names of modes and stages differ a lot in length between languages, so both lines may
        // shrink, down to size 12.
        line->style.smallestSize = 12;
    }
    BasicButton& change = AddBasicButton(well, "");
    change.object.Add<LayoutSize>(150, 62);
    // The button has a fixed size of 150 by 62, so its translated label has to be able to shrink
    // to fit.
    change.label.style.size = 22;
    change.label.style.smallestSize = 11;
    // The button is made with an empty label because this component supplies the text from its id.
    change.label.object.Add<LumoLocalizedText>("Lobby/PrivateGamesDialog/Change");
    change.SetClickCallback([&dialog] { dialog.OnChangeModeAndMapButtonClicked(); });
}

}  // namespace

const Template PrivateGameDialogContent::LOOK{
    "PrivateGameDialog", [](SceneObject& content) {
        AddDialogColumn(content, style::FORM_WIDTH);
        auto& dialog = content.Add<PrivateGameDialogContent>();
        // The mode, its title and the training mode are read once, while the dialog is being
        // built. A later change in the lobby does not alter a dialog that is already open.
        const GameManager& hub = GameManager::Of(content.scene);
        SceneObject& mode = content.Child("Mode");
        mode.Add<RowLayout>(8);
        AddIcon(mode, GetIconForRoomMode(hub.desiredRoomMode), 34);
        AddLabel(mode,
                 Translate(content, "Lobby/PrivateGamesDialog/CurrentMode", {{"modeName", hub.CurrentModeTitle()}}));
        AddDialogChoice(content, {"icons/crown", "Lobby/PrivateGamesDialog/Create",
                                  "Lobby/PrivateGamesDialog/CreateHint", style::MAIN_BUTTON})
            .SetClickCallback([&dialog] { dialog.OnCreateGameButtonClicked(); });
        AddDialogChoice(content, {"icons/key", "Lobby/PrivateGamesDialog/Join", "Lobby/PrivateGamesDialog/JoinHint"})
            .SetClickCallback([&dialog] { dialog.OnJoinGameButtonClicked(); });
        // Training follows the mode chosen in the lobby: the shared rules say which training mode
        // belongs to it, and both the icon and the name of the third choice come from that.
        const NetworkRoomMode training = hub.sharedGameManager->TrainingModeForRoomMode(hub.desiredRoomMode);
        // The choice takes a bare character pointer, so the string is kept in a local that
        // outlives the call that reads it.
        const std::string name = hub.localizationManager->MakeModeNameLocId(training, 0);
        AddDialogChoice(content, {GetIconForRoomMode(training), name.c_str(), "Lobby/PrivateGamesDialog/TrainingHint"})
            .SetClickCallback([&dialog] { dialog.OnTrainingButtonClicked(); });
    }};

const Template CreatePrivateGameDialogContent::LOOK{
    "CreatePrivateGameDialog", [](SceneObject& content) {
        AddDialogColumn(content, style::FORM_WIDTH);
        auto& dialog = content.Add<CreatePrivateGameDialogContent>();
        BuildMode(dialog);
        // The switches get their starting positions in OnCreated, not here.
        dialog.includeBotsSwitch = &AddBasicToggle(content, Translate(content, "Lobby/PrivateGamesDialog/Bots"));
        dialog.spectateOptionSwitch =
            &AddBasicToggle(content, Translate(content, "Lobby/PrivateGamesDialog/OnlyIWatch"));
        dialog.roomCodeSwitch = &AddBasicToggle(content, Translate(content, "Lobby/PrivateGamesDialog/ShowCode"));
        // AddDialogButtons returns its buttons in the order they were asked for. One is asked for
        // here, so it is the first.
        dialog.createButton = AddDialogButtons(
            content, {{Translate(content, "Lobby/PrivateGamesDialog/CreateShort"), style::MAIN_BUTTON}})[0];
        dialog.createButton->SetClickCallback([&dialog] { dialog.OnCreateButtonClicked(); });
    }};

const Template JoinPrivateGameDialogContent::LOOK{
    "JoinPrivateGameDialog", [](SceneObject& content) {
        AddDialogColumn(content, style::FORM_WIDTH);
        auto& dialog = content.Add<JoinPrivateGameDialogContent>();
        // AddAdvice sets this pointer, so it may not be used before that call.
        SceneObject* picture = nullptr;
        dialog.joinMessage = &AddAdvice(content, picture);
        picture->Add<FigureImage>(GuardianPicture(ObjectType::NINJA));
        // The same text comes back from ShowMessage in the colour for mistakes when the player
        // tries to join without a code.
        dialog.joinMessage->SetText(Translate(content, "Lobby/PrivateGamesDialog/AskForCode"));
        dialog.roomCodeInput = &AddCodeField(content);
        // Submitting the field does the same as clicking the button, so the check for an empty
        // code and the request live in one method.
        dialog.roomCodeInput->Submitted.Add([&dialog](const std::string&) { dialog.OnJoinButtonClicked(); });
        dialog.joinButton = AddDialogButtons(
            content, {{Translate(content, "Lobby/PrivateGamesDialog/JoinShort"), style::MAIN_BUTTON}})[0];
        dialog.joinButton->SetClickCallback([&dialog] { dialog.OnJoinButtonClicked(); });
    }};

const Template PrivateGameInviteDialogContent::LOOK{
    "PrivateGameInviteDialog", [](SceneObject& content) {
        AddDialogColumn(content, style::FORM_WIDTH);
        auto& dialog = content.Add<PrivateGameInviteDialogContent>();
        SceneObject* picture = nullptr;
        AddAdvice(content, picture).SetText(Translate(content, "InGame/PrivateRoom/InviteLinkHint"));
        picture->Add<Image>("icons/link");
        // The title stays empty until SetInviteLink gives it the room code, set large to be easy
        // to read out.
        dialog.roomCode = &AddTitle(content, "", 36);
        dialog.roomCode->color = style::MARK;
        dialog.inviteLinkInput = &AddTextField(content, "");
        // The player can select the link but not change it, which keeps what the copy button takes
        // from this field correct.
        dialog.inviteLinkInput->readOnly = true;
        BasicButton& copy = *AddDialogButtons(content, {{Translate(content, "Generic/Copy"), style::MAIN_BUTTON}})[0];
        copy.SetClickCallback([&dialog] { dialog.OnCopyButtonClicked(); });
        // The sign belongs to the copy button, and OnCopyButtonClicked shows it there for a
        // moment.
        dialog.copiedSign = &AddCopiedSign(copy.object);
    }};

}  // namespace zandrel
