/*
 * Builds a dialog with a description, a card for the key doublers that have just come and a line
 * with the balance. The template creates the empty places and the OK button, and Initialize fills
 * them, so it has to be called after the dialog is built.
 */
#include "client/seasons/KeyDoublerDialogContent.h"

#include <string>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/metagame/MetagameManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/ItemCard.h"
#include "engine/scene/Template.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Vector2 KEY_CARD{150, 160};

}  // namespace

const Template KeyDoublerDialogContent::LOOK{
    "KeyDoublers", [](SceneObject& content) {
        auto& dialog = content.Add<KeyDoublerDialogContent>();
        AddDialogColumn(content, style::QUESTION_WIDTH);
        AddDialogText(content).SetText(Translate(content, "Event/Progression/KeyDoublers/Description"));
        dialog.goods = &content.Child("Goods");
        // The card's 160 and 12 to spare, reserved before Initialize adds the card.
        dialog.goods->Add<LayoutSize>(std::nullopt, KEY_CARD.y + 12);
        dialog.goods->Add<RowLayout>(style::GAP).spread = LayoutAlign::MIDDLE;
        dialog.total = &AddDialogText(content);
        // The button belongs to the same content as the dialog, so the captured reference is used
        // only from within it.
        AddDialogButtons(content, {{Translate(content, "Generic/OK"), style::MAIN_BUTTON}})[0]->SetClickCallback(
            [&dialog] { dialog.Close(); });
    }};

void KeyDoublerDialogContent::Initialize(int count) const {
    // The count is only what came now, while the total below is asked from the metagame, so the
    // two may differ.
    AddItemCard(*goods, MetaID::CURRENCY_KEY_DOUBLERS, KEY_CARD).SetAmount("×" + std::to_string(count));
    const int balance = gameManager.metagameManager->GetCurrencyBalance(MetaID::CURRENCY_KEY_DOUBLERS);
    total->SetText(Translate(object, "Event/Progression/KeyDoublers/Total", {{"count", std::to_string(balance)}}));
}

}  // namespace zandrel
