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

BasicButton& AddTool(SceneObject& tools, const char* icon, const Color& color) {
    constexpr float SIZE = 44;
    constexpr float ICON = 28;
    BasicButton& tool = AddBasicButton(tools, "", color);
    tool.object.Add<LayoutSize>(SIZE, SIZE);
    // It is smaller than their borders.
    tool.object.Get<Image>().borderPixelsPerUnit = tool.object.FindChild("Light")->Get<Image>().borderPixelsPerUnit =
        1.3F;
    SceneObject& picture = AddRectangle(tool.object, "Icon", {ICON, ICON});
    picture.Rect().SetAnchoredPosition({0, 2});
    picture.Add<Image>(icon).catchesPointer = false;
    return tool;
}

}  // namespace

InGameChatMessageController& InGameChatMessageController::Add(SceneObject& parent, bool enableTools) {
    SceneObject& made = parent.Child("Message");
    made.Add<RowLayout>(10).padding = {14, 5, 14, 5};
    auto& ground = made.Add<Image>("interface/pill");
    ground.catchesPointer = enableTools;
    auto& line = made.Add<InGameChatMessageController>();
    line.ground = &ground;
    line.usernameText = &AddMessageWords(made);
    line.usernameText->style.wraps = false;
    line.messageText = &AddMessageWords(made);
    if (enableTools) line.AddTools();
    line.HandleSelectionStateChange(false);
    return line;
}

void InGameChatMessageController::AddTools() {
    constexpr float LEAST_HEIGHT = 54;
    object.Add<LayoutSize>().leastHeight = LEAST_HEIGHT;
    object.Add<Button>().Clicked.Add([this] { OnTextClicked(); });
    messageText->object.Get<LayoutSize>().widthGrowth = 1;
    toolsPanel = &object.Child("Tools");
    toolsPanel->Add<RowLayout>(6);
    BasicButton& mute = AddTool(*toolsPanel, "icons/sound", style::BUTTON);
    muteButton = &mute.object.Add<ChatPanelMuteButton>();
    muteButton->icon = mute.object.FindChild("Icon")->Find<Image>();
    mute.SetClickCallback([this] { muteButton->ToggleMute(); });
    AddTool(*toolsPanel, "icons/flag", style::DANGER).SetClickCallback([this] { OnReportButtonPressed(); });
}

}  // namespace zandrel
