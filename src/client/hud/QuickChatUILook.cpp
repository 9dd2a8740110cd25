#include "client/app/LumoLocalizedBehaviour.h"
#include "client/hud/ChatButton.h"
#include "client/hud/CornerSheet.h"
#include "client/hud/QuickChatUI.h"
#include "client/people/InGameChatManager.h"
#include "client/ui/BasicButton.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Vector2 PHRASE_SIZE{194, 52};
constexpr float GAP = 8;

}  // namespace

void QuickChatUI::Build() {
    constexpr float EDGE = 14;
    object.Add<RowLayout>();
    sheet = &CornerSheet::Add(object, "icons/chat");
    auto& column = sheet->content->Add<ColumnLayout>(GAP);
    column.padding = LayoutGroup::Padding::All(EDGE);
    column.align = LayoutAlign::FILL;
    column.fitsWidth = column.fitsHeight = true;

    SceneObject& phrases = sheet->content->Child("Phrases");
    phrases.Add<GridLayout>(PHRASE_SIZE, Vector2{GAP, GAP}).columns = 2;
    for (const InGameChatManager::Phrase& phrase : InGameChatManager::Phrases())
        AddPhrase(phrases, phrase.type, phrase.picture, phrase.text);

    BasicButton& write = AddBasicButton(*sheet->content, "");
    write.object.Add<LayoutSize>(std::nullopt, PHRASE_SIZE.y);
    write.label.object.Add<LumoLocalizedText>("Chat/Write");
    write.SetClickCallback([this] { OnTextChatButtonClicked(); });
    textChatButton = &write.object;
}

void QuickChatUI::AddPhrase(SceneObject& grid, ChatType type, const char* picture, const char* text) {
    constexpr Color GROUND = Color::Hex(0x2D5A6D);
    constexpr float ICON = 34;
    constexpr float LEFT = 54;
    SceneObject& made = AddRectangle(grid, "Phrase", PHRASE_SIZE);
    made.Add<Image>("interface/tab").color = GROUND;
    SceneObject& icon = AddRectangle(made, "Icon", {ICON, ICON});
    icon.Rect().SetPlace({0, 0.5F}, {LEFT / 2 + 1, 0});
    icon.Add<Image>(picture).keepsAspect = true;
    Text& words = AddLabel(made, "", 17);
    words.style.align = TextAlign::START;
    words.style.wraps = false;
    words.style.smallestSize = 12;
    words.rect.Stretch(LEFT, 2, 8, 2);
    words.object.Add<LumoLocalizedText>(text);
    made.Add<Button>();
    made.Add<ChatButton>(type).SetClickCallback([this] { sheet->Close(); });
}

}  // namespace zandrel
