/*
 * Lays out and fills a dialog with the card of one item, a text below it and a single button that
 * closes it. The template builds the empty parts and stores pointers to them; Initialize then puts
 * in the item and the words.
 */
#include "client/seasons/MetaItemDialogContent.h"

#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/ItemCard.h"
#include "engine/scene/Template.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

// Width and height of the card.
constexpr Vector2 CARD{170, 190};

}  // namespace

const Template MetaItemDialogContent::LOOK{"MetaItem", [](SceneObject& content) {
                                               auto& dialog = content.Add<MetaItemDialogContent>();
                                               AddDialogColumn(content, style::QUESTION_WIDTH);
                                               dialog.place = &content.Child("Item");
                                               // The card's height and 12 more, 202 in all, so the
                                               // row keeps some air around it.
                                               dialog.place->Add<LayoutSize>(std::nullopt, CARD.y + 12);
                                               dialog.place->Add<RowLayout>(style::GAP).spread = LayoutAlign::MIDDLE;
                                               dialog.body = &AddDialogText(content);
                                               dialog.button = AddDialogButtons(content, {{"", style::MAIN_BUTTON}})[0];
                                               dialog.button->SetClickCallback([&dialog] { dialog.Close(); });
                                           }};

// Works only on a dialog that LOOK has built, because the three pointers are null before that.
void MetaItemDialogContent::Initialize(MetaID item, const std::string& bodyText, const std::string& buttonText) const {
    AddItemCard(*place, item, CARD);
    body->SetText(bodyText);
    button->SetText(buttonText);
}

}  // namespace zandrel
