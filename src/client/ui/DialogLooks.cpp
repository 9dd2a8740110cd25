/*
 * Builds the two templates of DialogFrame and the parts that contents of dialogs are made of. A
 * template makes the column of the frame, then a strip with the close button, and sets the
 * pointers that DialogFrame works with later; the content is added afterwards as a further child.
 * The helpers for contents append a part to the object they are given and return what the caller
 * needs to set texts and clicks.
 */
#include "client/ui/DialogLooks.h"

#include "client/app/LumoLocalizedBehaviour.h"
#include "client/ui/BasicButton.h"
#include "client/ui/Closeable.h"
#include "client/ui/DialogFrame.h"
#include "client/ui/LoadingSpinner.h"
#include "engine/scene/Template.h"
#include "engine/text/Utf16.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

constexpr float STRIP_HEIGHT = 78;  // with the gold line below the title
constexpr float BUTTON_HEIGHT = 71;
constexpr float CLOSE_SIZE = 60;

// Sets `closeable` and `ground`, while the title and the close button are left to the template.
// SetContents uses `closeButton` without a check, so a template has to add one.
DialogFrame& BuildFrame(SceneObject& dialog, const char* picture) {
    auto& frame = dialog.Add<DialogFrame>();
    frame.closeable = &dialog.Add<Closeable>();
    frame.ground = &dialog.Add<Image>(picture);
    auto& column = dialog.Add<ColumnLayout>();
    column.padding = {3, 7, 3, 3};
    // The frame has no size of its own: it follows its children, so the width given to
    // AddDialogColumn decides how wide the dialog is.
    column.fitsWidth = column.fitsHeight = true;
    column.align = LayoutAlign::FILL;
    return frame;
}

/// What stands above the content.
SceneObject& AddStrip(DialogFrame& frame, float height) {
    // Made by the template, hence before the content, and so it comes first in the column.
    SceneObject& strip = frame.object.Child("Strip");
    // Only the height is fixed; the column, which fills, gives the width.
    strip.Add<LayoutSize>(std::nullopt, height);
    return strip;
}

void AddDialogTitle(DialogFrame& frame, SceneObject& strip) {
    AddImage(strip, "Mark", "interface/diamond", {0, 0.5F}, {42, 3}, {44, 44}).color = style::MARK;
    frame.titleText = &AddTitle(strip, "");
    frame.titleText->style.align = TextAlign::START;
    // A long title may shrink to 55 percent of its usual size: 40 would go down to 22.
    frame.titleText->style.smallestSize = frame.titleText->style.size * 0.55F;
    frame.titleText->rect.Stretch(72, 8, 46, 2);
}

/// On the corner, where it covers nothing.
void AddCloseButton(DialogFrame& frame, SceneObject& strip) {
    SceneObject& button = AddRectangle(strip, "Close", {CLOSE_SIZE, CLOSE_SIZE});
    button.Rect().SetPlace({1, 1}, {-14, -14});
    button.Add<Image>("interface/round").color = style::CLOSE;
    AddRectangle(button, "Cross", {36, 36}).Add<Image>("interface/icon-close");
    // Counts as a cancel, so the listeners of Closed get true, unlike a plain Close() from a
    // button in the content.
    button.Add<Button>().Clicked.Add([&frame] { frame.closeable->Close(true); });
    frame.closeButton = &button;
}

}  // namespace

const Template DialogFrame::TITLED{"TitledDialog", [](SceneObject& dialog) {
                                       DialogFrame& frame = BuildFrame(dialog, "interface/dialog");
                                       SceneObject& strip = AddStrip(frame, STRIP_HEIGHT);
                                       AddDialogTitle(frame, strip);
                                       AddCloseButton(frame, strip);
                                   }};

// The strip has no height and only gives the close button a corner to hold on to. `titleText`
// stays null, which makes SetTitle and ShowAsError do nothing on such a frame.
const Template DialogFrame::UNTITLED{"UntitledDialog", [](SceneObject& dialog) {
                                         DialogFrame& frame = BuildFrame(dialog, "interface/sheet");
                                         AddCloseButton(frame, AddStrip(frame, 0));
                                     }};

ColumnLayout& AddDialogColumn(SceneObject& content, float width) {
    // The height stays open, so that the dialog grows with what is put into the column.
    content.Add<LayoutSize>(width, std::nullopt);
    auto& column = content.Add<ColumnLayout>(style::DIALOG_GAP);
    column.align = LayoutAlign::FILL;
    column.padding = {28, 20, 28, 20};
    return column;
}

Text& AddDialogText(SceneObject& content) {
    return AddLabel(content, "", style::TEXT_SIZE);
}

// The result has the order of `buttons`, so callers may pick a button by its index.
std::vector<BasicButton*> AddDialogButtons(SceneObject& content, const std::vector<DialogButton>& buttons) {
    SceneObject& row = content.Child("Buttons");
    row.Add<RowLayout>(style::GAP).align = LayoutAlign::FILL;
    std::vector<BasicButton*> made;
    for (const DialogButton& wanted : buttons) {
        made.push_back(&AddBasicButton(row, wanted.label, wanted.color));
        // With a wish of 0 and the same growth for each, the buttons share the row evenly, however
        // long their labels are.
        made.back()->object.Add<LayoutSize>(0, BUTTON_HEIGHT).widthGrowth = 1;
    }
    return made;
}

// The button is made without a label, because the title and the hint are ids: a LumoLocalizedText
// on each of the two labels fills them in. Both pointers have to be set, although DialogChoice
// starts them as null.
BasicButton& AddDialogChoice(SceneObject& content, const DialogChoice& choice) {
    constexpr float HEIGHT = 96;
    constexpr float ICON = 70;
    constexpr float LEFT = 118;  // of the texts
    BasicButton& button = AddBasicButton(content, "", choice.color);
    button.object.Add<LayoutSize>(std::nullopt, HEIGHT);
    Image& disc = AddImage(button.object, "Disc", "interface/disc", {0, 0.5F}, {64, 3}, {ICON, ICON});
    disc.color = style::EDGE.WithAlpha(0.25F);
    // The picture takes 78 percent of the disc, 54.6 of 70, so that a rim of the disc shows around
    // it.
    AddRectangle(disc.object, "Icon", {ICON * 0.78F, ICON * 0.78F}).Add<Image>(choice.picture);
    button.label.style.align = TextAlign::START;
    // Texts may shrink to this size, since the height of the button is fixed and a translation can
    // be longer.
    button.label.style.smallestSize = 15;
    button.label.rect.Stretch(LEFT, 40, 16, 14);
    button.label.object.Add<LumoLocalizedText>(choice.title);
    Text& hint = AddLabel(button.object, "", 17);
    hint.outline = style::OUTLINE;
    hint.style.align = TextAlign::START;
    hint.style.smallestSize = 11;
    hint.rect.Stretch(LEFT, 14, 16, 54);
    hint.object.Add<LumoLocalizedText>(choice.hint);
    return button;
}

TextField& AddCodeField(SceneObject& content) {
    TextField& field = AddTextField(content, "");
    field.limit = 20;
    field.GetLabel().style.size = 28;
    field.GetLabel().color = style::MARK;
    field.Changed.Add([&field](const std::string& text) {
        // Typing "ab1" puts "AB1" into the field. Text that is in capitals already is not set
        // again, so a change that SetText itself reports ends here.
        const std::string capitals = ToUtf8(ToCapitals(ToUtf16(text), ""));
        if (capitals != text) field.SetText(capitals);
    });
    return field;
}

// Starts inactive and is a child of the button, so it moves and goes away with it.
SceneObject& AddCopiedSign(SceneObject& button) {
    SceneObject& sign = AddRectangle(button, "Copied", {130, 34});
    sign.Rect().SetPlace({0.5F, 1}, {0, 22});
    sign.Add<Image>("interface/tab").color = style::EDGE;
    AddLabel(sign, "", 16).object.Add<LumoLocalizedText>("Generic/Copied");
    sign.SetActive(false);
    return sign;
}

}  // namespace zandrel
