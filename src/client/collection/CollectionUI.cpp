#include "client/collection/CollectionUI.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/collection/GuardianAbilityDetailUI.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/CurrencyChip.h"
#include "client/ui/PanelPage.h"
#include "engine/ui/GridLayout.h"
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

constexpr float MARGIN = 24;

}  // namespace

CollectionUI::CollectionUI(const Kind& shownKind) : kind(shownKind) {
    Build();
}

void CollectionUI::Build() {
    const PanelPage page = AddPanelPage(object, kind.title);
    AddCurrencyChip(page.corner, MetaID::COINS);
    AddCurrencyChip(page.corner, MetaID::GEMS);
    AddSwitch(*page.corner.Parent());
    SceneObject& place = page.room.Child("Cards");
    place.Rect().Stretch(MARGIN, 0, MARGIN, 0);
    list = &AddList(place);
    list->content->Get<ColumnLayout>().padding = {6, 20, 6, 20};
    detail = &page.room.Child("Detail").Add<GuardianAbilityDetailUI>();
}

/// Between guardians and abilities.
void CollectionUI::AddSwitch(SceneObject& bar) {
    constexpr Vector2 SIZE{320, 54};
    constexpr float CURRENCIES = 330;
    kindSwitch = &AddRectangle(bar, "Switch", SIZE);
    kindSwitch->Rect().SetAnchors({1, 0.5F});
    kindSwitch->Rect().SetPivot({1, 0.5F});
    kindSwitch->Rect().SetAnchoredPosition({-CURRENCIES, 0});
    kindSwitch->Add<RowLayout>(8);
    for (const auto& [panel, text] : {std::pair(OverlayState::CHARACTERS, "Lobby/Menu/Guardians"),
                                      std::pair(OverlayState::ABILITIES, "Lobby/Menu/Abilities")}) {
        const bool isHere = panel == kind.panel;
        BasicButton& button = AddBasicButton(*kindSwitch, "", isHere ? style::MAIN_BUTTON : style::BUTTON);
        button.object.Add<LayoutSize>(0, SIZE.y).widthGrowth = 1;
        button.label.style.size = 20;
        button.label.style.smallestSize = 11;
        button.label.object.Add<LumoLocalizedText>(text);
        if (isHere) continue;
        button.SetClickCallback([this, other = panel] {
            Close();
            gameManager.lobbyUIManager->PushUI(other);
        });
    }
}

void CollectionUI::OnCreated() {
    MetagameManager& metagame = *gameManager.metagameManager;
    const auto refresh = [this] {
        if (IsActive()) UpdateAllCards();
    };
    news.push_back(metagame.InventoryChangedEvent.Subscribe(refresh));
    news.push_back(metagame.MedalsChangedEvent.Subscribe(refresh));
    news.push_back(metagame.InventoryItemUpdated.Subscribe([this](const InventoryItem& item) {
        if (!IsActive()) return;
        UpdateAllCards();
        if (item.metaID != shownItem) return;
        gameManager.audioManager->PlaySound(SoundType::PROGRESS_BAR_FILL);
        ShowDetail(shownItem);
    }));
}

void CollectionUI::Show() {
    UIController::Show();
    if (shownItem != MetaID::UNINITIALIZED) return ShowDetail(shownItem);  // back from another panel
    HideDetail();
    UpdateAllCards();
    list->SetVerticalPosition(1);
    NoteVisit();
}

void CollectionUI::Hide() {
    gameManager.backendService->SavePlayerDataIfNecessary();
    UIController::Hide();
}

void CollectionUI::NoteVisit() const {
    DrovanBackendService& backend = *gameManager.backendService;
    if (!backend.IsUserDataLoaded() || backend.userAccountData.IsFlagSet(kind.seenFlag)) return;
    backend.userAccountData.SetFlag(kind.seenFlag);
    backend.SavePlayerData();
    gameManager.newTagsManager->NewTagsChanged.Raise();
}

// --- All of it -------------------------------------------------------------------------------------------------------

void CollectionUI::UpdateAllCards() {
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    const Vector2 size = isSmall ? Vector2{212, 250} : Vector2{188, 280};
    const float place = list->Position().y;
    list->content->DestroyChildren();
    SceneObject& grid = list->content->Child("Grid");
    grid.Add<GridLayout>(size, Vector2{16, 16});
    std::vector<MetaID> items = AllItems();
    std::ranges::stable_sort(items, std::less(), [this](MetaID item) {
        return std::pair(!IsUnlocked(item), Shared().gameData->GetRarityType(item));
    });
    for (const MetaID item : items)
        AddCard(AddRectangle(grid, "Card", size), item);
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
    detail->Show(item, !IsUnlocked(item), [this] {
        HideDetail();
        Close();
    });
    OnDetailShown(item);
}

void CollectionUI::HideDetail() {
    shownItem = MetaID::UNINITIALIZED;
    detail->object.SetActive(false);
    list->object.SetActive(true);
    kindSwitch->SetActive(true);
}

bool CollectionUI::StepBack() {
    if (shownItem == MetaID::UNINITIALIZED) return false;
    HideDetail();
    UpdateAllCards();
    return true;
}

}  // namespace zandrel
