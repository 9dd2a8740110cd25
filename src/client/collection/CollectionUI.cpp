/*
 * Runs a panel that shows either a grid of cards or the details of one item. shownItem tells
 * which: UNINITIALIZED means the cards, and anything else means that item's details, during which
 * the cards are not rebuilt. Show, changes of the inventory or medals and a new width all lead to
 * UpdateAllCards or ShowDetail. Subclasses say which items exist, who owns them and how a card is
 * made. The title is shared with the details, so leaving them has to set it back.
 */
#include "client/collection/CollectionUI.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <string>
#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/app/AudioManager.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/collection/GuardianAbilityDetailUI.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/ui/CountBadge.h"
#include "client/ui/CurrencyChip.h"
#include "client/ui/PanelPage.h"
#include "engine/ui/Button.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr float PAGE_MARGIN = 24;
constexpr float PADDING = 8;

}  // namespace

CollectionUI::CollectionUI(const Kind& shownKind) : kind(shownKind) {
    // Overrides of a subclass are not in force yet while this constructor runs. Build therefore
    // only makes the frame of the panel, and the cards come later.
    Build();
}

void CollectionUI::Build() {
    const PanelPage page = AddPanelPage(object, kind.title);
    AddCurrencyChip(page.corner, MetaID::COINS, 132);
    AddCurrencyChip(page.corner, MetaID::GEMS, 112);
    SceneObject& bar = *page.corner.Parent();
    title = &page.title.object.Get<LumoLocalizedText>();
    AddSwitch(bar);
    SceneObject& place = page.room.Child("Cards");
    place.Rect().Stretch(PAGE_MARGIN, 0, PAGE_MARGIN, 0);
    list = &AddList(place);
    list->content->Get<ColumnLayout>().padding = {PADDING, 20, PADDING, 20};
    detail = &page.room.Child("Detail").Add<GuardianAbilityDetailUI>();
    detail->title = title;
}

/// Between guardians and abilities, with the number of what is here and of what is new there.
void CollectionUI::AddSwitch(SceneObject& bar) {
    constexpr Vector2 SIZE{326, 54};
    kindSwitch = &AddRectangle(bar, "Switch", SIZE);
    kindSwitch->Rect().SetAnchoredPosition({28, 2});
    kindSwitch->Add<Image>("interface/tab").color = style::EDGE;
    countText = &AddLabel(*kindSwitch, "", 20);
    countText->color = style::FAINT_TEXT;
    countText->style.align = TextAlign::RIGHT;
    countText->rect.SetAnchors({0, 0.5F});
    countText->rect.SetSize({90, 40});
    countText->rect.SetAnchoredPosition({-64, 0});
    SceneObject& halves = kindSwitch->Child("Halves");
    halves.Rect().Stretch(4, 4, 4, 4);
    halves.Add<RowLayout>(4).align = LayoutAlign::FILL;
    struct Half {
        OverlayState panel;
        const char* text;
        const char* icon;
    };
    for (const Half& half : {Half{OverlayState::CHARACTERS, "Lobby/Menu/Guardians", "icons/guardians"},
                             Half{OverlayState::ABILITIES, "Lobby/Menu/Abilities", "icons/abilities"}}) {
        // The half for this panel is only marked. The other one gets the button and the badge, so
        // newBadge and newCount belong to the kind that is not shown here.
        const bool isHere = half.panel == kind.panel;
        SceneObject& place = halves.Child("Half");
        // Beside the words there has to be room for the number of what is new.
        const float besideWords = isHere ? 6 : 18;
        place.Add<LayoutSize>(besideWords, std::nullopt).widthGrowth = 1;
        place.Add<Image>("interface/tab").color = isHere ? style::MARK : style::EDGE;
        AddImage(place, "Icon", half.icon, {0, 0.5F}, {20, 0}, {30, 30}).catchesPointer = false;
        Text& name = AddLabel(place, "", style::TEXT_SIZE);
        if (isHere) name.color = style::DARK_TEXT;
        name.style.smallestSize = 10;
        name.rect.Stretch(36, 4, besideWords, 4);
        name.object.Add<LumoLocalizedText>(half.text);
        if (isHere) continue;
        // The panel is copied into the closure, because half is gone by the time of the click.
        place.Add<Button>().Clicked.Add([this, other = half.panel] {
            Close();
            gameManager.lobbyUIManager->PushUI(other);
        });
        place.Add<ButtonSound>(*gameManager.audioManager);
        newBadge = &AddCountBadge(place, newCount);
    }
}

/// Long titles reach there on a phone.
void CollectionUI::HideCountBelowTitle() const {
    const Text& words = title->object.Get<Text>();
    // The preferred width is in the text's own units and has to be scaled to compare with world
    // corners. A title that starts at 100 and is 200 wide at scale 1.5 ends at 400, so the count
    // shows only if it begins beyond 400.
    const float end = words.rect.WorldCorners()[0].x + words.PreferredWidth() * words.transform.Scale().x;
    countText->object.SetActive(end < countText->rect.WorldCorners()[0].x);
}

void CollectionUI::UpdateSwitch() const {
    const NewTagsManager& tags = *gameManager.newTagsManager;
    const int count = kind.panel == OverlayState::CHARACTERS ? tags.CountNewAbilities() : tags.CountNewGuardians();
    newBadge->SetActive(count > 0);
    newCount->SetText(std::to_string(count));
}

void CollectionUI::OnCreated() {
    MetagameManager& metagame = *gameManager.metagameManager;
    const auto refresh = [this] {
        // A hidden panel may skip the news, since Show builds the cards or the details anew.
        if (IsActive()) UpdateAllCards();
    };
    news.push_back(metagame.InventoryChangedEvent.Subscribe(refresh));
    news.push_back(metagame.MedalsChangedEvent.Subscribe(refresh));
    news.push_back(metagame.InventoryItemUpdated.Subscribe([this](const InventoryItem& item) {
        if (!IsActive()) return;
        // Does nothing while details are open, and then the rest of this handler renews them if
        // they are about this very item.
        UpdateAllCards();
        if (item.metaID != shownItem) return;
        gameManager.audioManager->PlaySound(SoundType::PROGRESS_BAR_FILL);
        ShowDetail(shownItem);
    }));
}

/// The cards fill their rows, and the details have another place on a phone.
void CollectionUI::OnLateFrame() {
    // The exchange stores the new width and hands back the old one, so the work is done only in a
    // frame where the width differs. shownWidth starts at 0, so the first real width counts as a
    // change.
    if (std::exchange(shownWidth, object.Rect().Width()) == object.Rect().Width()) return;
    shownItem == MetaID::UNINITIALIZED ? UpdateAllCards() : ShowDetail(shownItem);
}

void CollectionUI::Show() {
    UIController::Show();
    if (shownItem != MetaID::UNINITIALIZED) return ShowDetail(shownItem);  // back from another panel
    HideDetail();
    UpdateAllCards();
    // UpdateAllCards keeps the former scroll position, so a fresh visit has to reset it before it
    // moves on to the chosen card.
    list->SetVerticalPosition(1);
    if (chosenCard) list->Reveal(*chosenCard);
    NoteVisit();
}

void CollectionUI::Hide() {
    gameManager.backendService->SavePlayerDataIfNecessary();
    UIController::Hide();
}

void CollectionUI::NoteVisit() const {
    DrovanBackendService& backend = *gameManager.backendService;
    // Without loaded user data the visit is not noted, and a later one will be. Once the flag is
    // set, nothing more is saved or raised.
    if (!backend.IsUserDataLoaded() || backend.userAccountData.IsFlagSet(kind.seenFlag)) return;
    backend.userAccountData.SetFlag(kind.seenFlag);
    backend.SavePlayerData();
    gameManager.newTagsManager->NewTagsChanged.Raise();
}

// --- All of it -------------------------------------------------------------------------------------------------------

/// As many in a row as stand well beside each other.
void CollectionUI::UpdateAllCards() {
    constexpr float GAP = 16;
    constexpr float NARROWEST = 180;
    if (shownItem != MetaID::UNINITIALIZED) return;  // they are made when the player comes back to them
    const float height = gameManager.screenManager->IsScreenSmall() ? 250.0F : 280.0F;
    const float room = list->object.Rect().Width() - 2 * PADDING;
    // A row of n cards has n - 1 gaps, hence the one GAP added to the room. With 760 of room, 776
    // / 196 gives 3 columns, and each card is 258 - 16 = 242 wide, so the row takes 758. At least
    // one column remains however narrow the list is.
    const float columns = std::max(1.0F, std::floor((room + GAP) / (NARROWEST + GAP)));
    const Vector2 size{std::floor((room + GAP) / columns) - GAP, height};

    const float place = list->Position().y;
    list->content->DestroyChildren();
    SceneObject& grid = list->content->Child("Grid");
    grid.Add<GridLayout>(size, Vector2{GAP, GAP});
    std::vector<MetaID> items = AllItems();
    std::ranges::stable_sort(items, std::less(), [this](MetaID item) {
        // False sorts before true, so owned items come first, then lower rarity values. The stable
        // sort keeps the order of AllItems among equals.
        return std::pair(!IsOwned(item), Shared().gameData->GetRarityType(item));
    });
    // The old card was destroyed with the list's children, so the pointer must not outlive it when
    // no item is chosen now.
    chosenCard = nullptr;
    for (const MetaID item : items) {
        SceneObject& card = AddRectangle(grid, "Card", size);
        if (IsChosen(item)) chosenCard = &card;
        AddCard(card, item);
    }
    const auto owned = std::ranges::count_if(items, [this](MetaID item) { return IsOwned(item); });
    countText->SetText(std::to_string(owned) + "/" + std::to_string(items.size()));
    HideCountBelowTitle();
    UpdateSwitch();
    // Arranged at once, so that the position is set back on the new content and not on a list
    // still to be laid out.
    LayoutGroup::Arrange(list->object);
    list->SetVerticalPosition(place);
}

// --- One of them -----------------------------------------------------------------------------------------------------

void CollectionUI::ShowDetail(MetaID item) {
    shownItem = item;
    gameManager.newTagsManager->RemoveNewTag(NameOf(item));
    list->object.SetActive(false);
    kindSwitch->SetActive(false);
    detail->object.SetActive(true);
    // Run when the player has selected the item. Leaving the details first clears shownItem, so
    // the next Show starts with the cards.
    detail->Show(item, !IsUnlocked(item), [this] {
        HideDetail();
        Close();
    });
    OnDetailShown(item);
}

void CollectionUI::HideDetail() {
    shownItem = MetaID::UNINITIALIZED;
    title->SetTranslation(kind.title);
    detail->Leave();
    detail->object.SetActive(false);
    list->object.SetActive(true);
    kindSwitch->SetActive(true);
}

bool CollectionUI::StepBack() {
    // False tells the caller that there was nothing to step back from.
    if (shownItem == MetaID::UNINITIALIZED) return false;
    HideDetail();
    // Has to follow HideDetail, because it returns at once while shownItem is set.
    UpdateAllCards();
    return true;
}

}  // namespace zandrel
