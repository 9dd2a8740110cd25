#include "client/rewards/SelectScrollDialogContent.h"

#include <string>

#include "ConfigData.pb.h"

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/metagame/MetagameManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/ItemCard.h"
#include "client/ui/MetaIDItem.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/MetaIDType.h"

namespace zandrel {

const Template SelectScrollDialogContent::LOOK{
    "SelectScroll", [](SceneObject& content) {
        constexpr float WIDTH = 830;
        constexpr float HEIGHT = 330;
        auto& dialog = content.Add<SelectScrollDialogContent>();
        AddDialogColumn(content, WIDTH);
        dialog.bodyText = &AddDialogText(content);
        dialog.countText = &AddTitle(content, "", 30);
        SceneObject& room = content.Child("Choices");
        room.Add<LayoutSize>(std::nullopt, HEIGHT);
        dialog.choices = &AddList(room).content->Child("Grid");
        auto& grid = dialog.choices->Add<GridLayout>(Vector2{144, 158}, Vector2{10, 10});
        grid.columns = 5;
        dialog.assignButton =
            AddDialogButtons(content, {{Translate(content, "Lobby/AssignScrolls/Assign"), style::MAIN_BUTTON}})[0];
        dialog.assignButton->SetClickCallback([&dialog] { dialog.OnAssignClicked(); });
    }};

void SelectScrollDialogContent::Initialize(MetaID scrolls, std::function<void(MetaID)> assign) {
    assignCallback = std::move(assign);
    bodyText->SetText(Translate(object, scrolls == MetaID::CURRENCY_CHARACTER_SCROLLS
                                            ? "Lobby/AssignCharacterScrolls/Body"
                                            : "Lobby/AssignAbilityScrolls/Body"));
    countText->SetText("+" + std::to_string(gameManager.metagameManager->GetCurrencyBalance(scrolls)));
    for (const MetaID item : Candidates(gameManager, scrolls))
        AddChoice(item);
    assignButton->button.interactable = false;
}

std::vector<MetaID> SelectScrollDialogContent::Candidates(const GameManager& hub, MetaID scrolls) {
    const MetaIDType wanted =
        scrolls == MetaID::CURRENCY_CHARACTER_SCROLLS ? MetaIDType::CHARACTER : MetaIDType::ABILITY;
    const MetagameManager& metagame = *hub.metagameManager;
    std::vector<MetaID> items;
    for (const InventoryItem& item : metagame.GetMetagameInventory()) {
        const bool fits =
            GetMetaIDType(hub.sharedGameManager->configurationManager->GetConfigData(item.metaID)) == wanted;
        if (fits && !metagame.IsMetaIDAtOrUpgradeableToMaxLevel(item.metaID)) items.push_back(item.metaID);
    }
    return items;
}

void SelectScrollDialogContent::AddChoice(MetaID item) {
    SceneObject& card = AddItemCard(*choices, item, {144, 158}).item.object;
    SceneObject& mark = card.Child("Chosen");
    mark.Rect().Stretch(-5, -5, -5, -5);
    auto& frame = mark.Add<Image>("interface/chosen");
    frame.catchesPointer = false;
    frame.hasMiddle = false;
    frame.color = style::MARK;
    mark.SetActive(false);
    marks[item] = &frame;
    card.Add<Button>().Clicked.Add([this, item] { Select(item); });
    card.Add<ButtonSound>(*gameManager.audioManager);
}

void SelectScrollDialogContent::Select(MetaID item) {
    selected = item;
    for (const auto& [choice, frame] : marks)
        frame->object.SetActive(choice == item);
    assignButton->button.interactable = true;
}

void SelectScrollDialogContent::OnAssignClicked() {
    if (selected == MetaID::UNINITIALIZED) return;
    if (assignCallback) assignCallback(selected);
    Close();
}

}  // namespace zandrel
