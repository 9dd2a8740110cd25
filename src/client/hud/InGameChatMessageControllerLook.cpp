/*
 * Builds one chat line: a pill-shaped ground with a row of two texts, the name and the message,
 * and on request a row of two tools below them. `Add` makes the objects, stores the pointers which
 * the rest of the class uses, and ends with the line unselected. `AddTools` builds on what `Add`
 * has made, so it can run only once both texts exist.
 */
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/hud/InGameChatMessageController.h"
#include "client/people/ChatPanelMuteButton.h"
#include "client/ui/BasicButton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

Text& AddMessageWords(SceneObject& line) {
    Text& words = AddLabel(line, "", style::TEXT_SIZE - 1);
    words.catchesPointer = false;
    words.style.align = TextAlign::START;
    words.style.shortens = true;
    words.object.Add<LayoutSize>();
    return words;
}

/// With words, for what it does can't be taken back at once.
BasicButton& AddTool(SceneObject& tools, const char* icon, const Color& color) {
    // Both tools start from a width of 0 and grow at the same rate, so they share the row evenly.
    constexpr float HEIGHT = 68;  // for a thumb
    constexpr float ICON = 28;
    BasicButton& tool = AddBasicButton(tools, "", color);
    tool.object.Add<LayoutSize>(0, HEIGHT).widthGrowth = 1;
    AddImage(tool.object, "Icon", icon, {0, 0.5F}, {28, 2}, {ICON, ICON}).catchesPointer = false;
    tool.label.style.size = 20;
    tool.label.style.smallestSize = style::TEXT_SIZE;
    tool.label.style.shortens = true;
    // The icon is 28 wide around x = 28, so it ends at 42; the label starts at 48 to stay clear of
    // it.
    tool.label.rect.Stretch(48, 9, 12, 4);
    return tool;
}

}  // namespace

InGameChatMessageController& InGameChatMessageController::Add(SceneObject& parent, bool enableTools) {
    SceneObject& made = parent.Child("Message");
    auto& column = made.Add<ColumnLayout>(8);
    column.padding = {14, 0, 14, 0};
    column.align = LayoutAlign::FILL;
    column.spread = LayoutAlign::MIDDLE;
    auto& ground = made.Add<Image>("interface/pill");
    ground.catchesPointer = false;
    auto& line = made.Add<InGameChatMessageController>();
    line.ground = &ground;
    SceneObject& words = made.Child("Words");
    words.Add<RowLayout>(10);
    line.usernameText = &AddMessageWords(words);
    line.usernameText->style.wraps = false;
    line.messageText = &AddMessageWords(words);
    if (enableTools) line.AddTools();
    // Comes last, when the texts and any tools are in place.
    line.HandleSelectionStateChange(false);
    return line;
}

void InGameChatMessageController::AddTools() {
    constexpr float LEAST_HEIGHT = 68;
    // The row isn't stored, so it is found again as the parent of the name; the texts must stay
    // its direct children.
    SceneObject& words = *usernameText->object.Parent();
    words.Add<LayoutSize>().leastHeight = LEAST_HEIGHT;
    // Ground and texts let the pointer through, so this unseen image gives the button something to
    // be hit on.
    words.Add<Image>().color = CLEAR;
    words.Add<Button>().Clicked.Add([this] { OnTextClicked(); });
    // Relies on the `LayoutSize` that `AddMessageWords` gave the text. The message takes the width
    // that the name leaves.
    messageText->object.Get<LayoutSize>().widthGrowth = 1;
    toolsPanel = &object.Child("Tools");
    toolsPanel->Add<RowLayout>(8);
    BasicButton& mute = AddTool(*toolsPanel, "icons/sound", style::BUTTON);
    muteButton = &mute.object.Add<ChatPanelMuteButton>();
    // Finds the image by the name given in `AddTool`; the two must stay the same.
    muteButton->icon = mute.object.FindChild("Icon")->Find<Image>();
    mute.label.object.Add<LumoLocalizedText>("ChatPanel/Mute");
    mute.SetClickCallback([this] { muteButton->ToggleMute(); });
    BasicButton& report = AddTool(*toolsPanel, "icons/flag", style::DANGER);
    report.label.object.Add<LumoLocalizedText>("Settings/Report");
    report.SetClickCallback([this] { OnReportButtonPressed(); });
}

}  // namespace zandrel
