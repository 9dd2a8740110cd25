/*
 * Builds a dialog in which the player picks one item to receive scrolls. LOOK creates the widgets
 * and stores pointers to them in the content, and Initialize relies on these pointers. It fills in
 * the texts and adds a card for each candidate; a click on a card goes to OnSelected, which marks
 * it and enables the button, and the button hands the choice to the callback and closes the
 * dialog. The grid is cut into pages, and the arrows move by whole ones.
 */
#include "client/rewards/SelectScrollDialogContent.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "ConfigData.pb.h"

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/collection/UnlockOverrides.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/GridPageLayoutGroup.h"
#include "client/ui/ItemCard.h"
#include "client/ui/MetaIDWidgets.h"
#include "client/ui/PageArrows.h"
#include "core/LoggerBase.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/MetaIDType.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

struct Sizes {
    float width;
    PageGrid page;
};
constexpr Sizes USUAL_SIZES{830, {.columns = 4, .rows = 2, .cell = {144, 158}, .spacing = {10, 10}}};
/// There is more room beside each other than below.
constexpr Sizes SIZES_ON_PHONES{900, {.columns = 4, .rows = 1, .cell = {156, 150}, .spacing = {10, 10}}};

const Sizes& SizesFor(const GameManager& hub) {
    return hub.screenManager->IsScreenSmall() ? SIZES_ON_PHONES : USUAL_SIZES;
}

}  // namespace

const Template SelectScrollDialogContent::LOOK{
    "SelectScroll", [](SceneObject& content) {
        constexpr float EDGES = 2 * style::GAP;  // of a road
        const auto& [width, page] = SizesFor(GameManager::Of(content.scene));
        constexpr float SECONDS_TO_PAGE = 0.5F;
        auto& dialog = content.Add<SelectScrollDialogContent>();
        AddDialogColumn(content, width);
        dialog.bodyText = &AddDialogText(content);
        SceneObject& count = content.Child("Count");
        count.Add<RowLayout>(style::GAP).spread = LayoutAlign::MIDDLE;
        SceneObject& picture = AddRectangle(count, "Scrolls", {44, 44});
        dialog.scrollsItem = &picture.Add<MetaIDItem>();
        picture.Add<MetaIDImage>();
        dialog.countText = &AddTitle(count, "", 30);
        SceneObject& room = content.Child("Choices");
        room.Add<LayoutSize>(std::nullopt, page.Height() + EDGES);
        dialog.pages = &AddRoad(AddRectangle(room, "Pages", {page.Width() + EDGES, page.Height() + EDGES}));
        dialog.choices = &dialog.pages->content->Child("Grid");
        dialog.choices->Add<GridPageLayoutGroup>(page);
        // Initialize divides by this to count the pages, so it must come from the same grid that
        // lays out the cards: 4 x 2 = 8 usually, 4 x 1 = 4 on small screens.
        dialog.itemsPerPage = page.columns * page.rows;
        auto& arrows = room.Add<PageArrows>(*dialog.pages, Vector2{58, 78}, SECONDS_TO_PAGE);
        arrows.goal = [&dialog](int direction) { return dialog.PositionOfPage(direction); };
        arrows.isOnPhones = true;
        dialog.assignButton =
            AddDialogButtons(content, {{Translate(content, "Lobby/AssignScrolls/Assign"), style::MAIN_BUTTON}})[0];
        dialog.assignButton->SetClickCallback([&dialog] { dialog.OnAssignClicked(); });
    }};

void SelectScrollDialogContent::Initialize(MetaID scrolls, std::function<void(MetaID)> assign) {
    assignCallback = std::move(assign);
    if (scrolls == MetaID::CURRENCY_CHARACTER_SCROLLS) {
        bodyText->SetText(Translate(object, "Lobby/AssignCharacterScrolls/Body"));
    } else if (scrolls == MetaID::CURRENCY_ABILITY_SCROLLS) {
        bodyText->SetText(Translate(object, "Lobby/AssignAbilityScrolls/Body"));
    }
    scrollsItem->Set(scrolls);
    countText->SetText(std::to_string(gameManager.metagameManager->GetCurrencyBalance(scrolls)));
    const std::vector<MetaID> candidates = Candidates(gameManager, scrolls);
    for (const MetaID item : candidates)
        AddChoice(item);
    // Rounds up, so that 9 items at 8 per page give (9 + 7) / 8 = 2 pages. With no items the
    // division gives 0, and max keeps at least one page, which the clamps to numPages - 1 rely on.
    numPages = std::max(1, (static_cast<int>(candidates.size()) + itemsPerPage - 1) / itemsPerPage);
    // Nothing is chosen yet; OnSelected enables the button.
    assignButton->button.interactable = false;
}

std::vector<MetaID> SelectScrollDialogContent::Candidates(const GameManager& hub, MetaID scrolls) {
    const MetaIDType wanted = scrolls == MetaID::CURRENCY_CHARACTER_SCROLLS ? MetaIDType::CHARACTER
                              : scrolls == MetaID::CURRENCY_ABILITY_SCROLLS ? MetaIDType::ABILITY
                                                                            : MetaIDType::UNKNOWN;
    // Any currency but the two kinds of scrolls yields an empty list before the inventory is read.
    if (wanted == MetaIDType::UNKNOWN) return {};
    const MetagameManager& metagame = *hub.metagameManager;
    std::vector<MetaID> items;
    for (const InventoryItem& item : metagame.GetMetagameInventory()) {
        const bool fits =
            GetMetaIDType(hub.sharedGameManager->configurationManager->GetConfigData(item.metaID)) == wanted;
        if (fits && !metagame.IsMetaIDAtOrUpgradeableToMaxLevel(item.metaID)) items.push_back(item.metaID);
    }
    if (!hub.unlockOverrides->guardians) return items;
    for (const ObjectType type : hub.lobbyUIManager->Guardians()) {
        const MetaID guardian = hub.sharedGameManager->configurationManager->GetMetaID(type);
        // An item may have come from the inventory already. A second copy would get a second card
        // but share its entry in marks, so only one of the two could ever be lit.
        if (std::ranges::find(items, guardian) == items.end()) items.push_back(guardian);
    }
    return items;
}

// Scales the position, 0 to 1, by the page count. With 3 pages the stops are 0, 0.5 and 1, giving
// 0, 1.5 and 3; floor and clamp turn these into pages 0, 1 and 2. The clamp also catches positions
// beyond either end.
int SelectScrollDialogContent::GetCurrentPageIndex() const {
    const float page = std::floor(pages->Position().x * static_cast<float>(numPages));
    return std::clamp(static_cast<int>(page), 0, numPages - 1);
}

// Inverse of GetCurrentPageIndex: the first page is at 0 and the last at 1, so the divisor is one
// less than the page count. A step past an end stays on that end, and with a single page the max
// avoids 0 / 0.
float SelectScrollDialogContent::PositionOfPage(int direction) const {
    const int page = std::clamp(GetCurrentPageIndex() + direction, 0, numPages - 1);
    return static_cast<float>(page) / static_cast<float>(std::max(1, numPages - 1));
}

void SelectScrollDialogContent::AddChoice(MetaID item) {
    SceneObject& card = AddItemCard(*choices, item, SizesFor(gameManager).page.cell).item.object;
    SceneObject& mark = card.Child("Chosen");
    mark.Rect().Stretch(-5, -5, -5, -5);
    auto& frame = mark.Add<Image>("interface/chosen");
    // The frame covers the card, so it has to let clicks through to the card's button.
    frame.catchesPointer = false;
    frame.hasMiddle = false;
    frame.color = style::MARK;
    mark.SetActive(false);
    marks[item] = &frame;
    card.Add<Button>().Clicked.Add([this, item] { OnSelected(item); });
    card.Add<ButtonSound>(*gameManager.audioManager);
}

void SelectScrollDialogContent::OnSelected(MetaID item) {
    selected = item;
    Log().Debug("Selected: {0}", NameOf(item));
    // Goes through all marks, so the earlier choice goes dark in the same pass.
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
