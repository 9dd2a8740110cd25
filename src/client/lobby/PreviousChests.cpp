/*
 * Offers chests through a lobby button that is there only while one of two kinds can be redeemed.
 * OnFrame asks for this anew in each frame, so no signals are needed. A press opens a framed
 * dialog with one chest for regular and one for victory keys, and clicking a chest closes that
 * dialog.
 */
#include "client/lobby/PreviousChests.h"

#include "accounts/DrovanBackendService.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/lobby/ChestButtonUI_NEW.h"
#include "client/metagame/MetagameManager.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

const Template PreviousChestsDialogContent::LOOK{
    "PreviousChests", [](SceneObject& content) {
        constexpr Vector2 CHEST{120, 130};
        constexpr float APART = 80;
        auto& dialog = content.Add<PreviousChestsDialogContent>();
        AddDialogColumn(content, style::FORM_WIDTH);
        SceneObject& row = content.Child("Chests");
        row.Add<LayoutSize>(std::nullopt, CHEST.y + 20);
        for (const KeyType keyType : {KeyType::REGULAR, KeyType::VICTORY}) {
            SceneObject& place = AddRectangle(row, "Chest", CHEST);
            // Places the centres 80 to either side; at a width of 120 this leaves 40 between the
            // two.
            place.Rect().SetAnchoredPosition({keyType == KeyType::REGULAR ? -APART : APART, 0});
            place.Add<ChestButtonUI_NEW>(keyType).ButtonClickedEvent.Add([&dialog] { dialog.Close(); });
        }
    }};

// All that is visible hangs on the child `chest`, so OnFrame can hide it while the object that
// carries this behaviour stays active and goes on checking.
PreviousChestsButton::PreviousChestsButton() : chest(object.Child("Chest")) {
    chest.Rect().Stretch();
    chest.Add<Image>("interface/button").color = Hsv(style::TEAL, 0.7, 0.46);
    AddImage(chest, "Picture", "items/chest-common", {0.5F, 0.5F}, {0, 10}, {50, 50}).catchesPointer = false;
    Text& name = AddLabel(chest, Translate(object, "Shop/Category/Chests"), 14);
    name.rect.SetPlace({0.5F, 0}, {0, 14});
    chest.Add<Button>().Clicked.Add([this] {
        gameManager.dialogManager->ShowFramed<PreviousChestsDialogContent>(Translate(object, "Lobby/PreviousChests"));
    });
    chest.Add<ButtonSound>(*gameManager.audioManager);
}

void PreviousChestsButton::OnFrame() {
    const auto hasChest = [this](KeyType keyType) {
        return gameManager.metagameManager->GetKeyInventory(keyType).IsChestRedeemable();
    };
    // The inventories are asked only once the user data is loaded, since the first condition cuts
    // off the others.
    chest.SetActive(gameManager.backendService->IsUserDataLoaded() &&
                    (hasChest(KeyType::REGULAR) || hasChest(KeyType::VICTORY)));
}

}  // namespace zandrel
