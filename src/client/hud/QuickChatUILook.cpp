#include "client/app/LumoLocalizedBehaviour.h"
#include "client/hud/ChatButton.h"
#include "client/hud/CornerSheet.h"
#include "client/hud/QuickChatUI.h"
#include "client/people/InGameChatManager.h"
#include "client/ui/BasicButton.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"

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
        sheet->AddLine(phrases, phrase.picture, phrase.text, PHRASE_SIZE).Add<ChatButton>(phrase.type);

    BasicButton& write = AddBasicButton(*sheet->content, "");
    write.object.Add<LayoutSize>(std::nullopt, PHRASE_SIZE.y);
    write.label.object.Add<LumoLocalizedText>("Chat/Write");
    write.SetClickCallback([this] { OnTextChatButtonClicked(); });
    textChatButton = &write.object;
}

}  // namespace zandrel
