/*
 * Fills the collection page with guardians: which ones to list, which are owned, unlocked or
 * chosen, and a card for each. The constructor also puts three customization buttons on the
 * showcase of the detail page. The callback given to a card calls ShowDetail, OnDetailShown stores
 * the guardian, and those buttons open their dialogs for the one stored last.
 */
#include "client/collection/GuardianListUI.h"

#include <algorithm>
#include <array>

#include "accounts/DrovanBackendService.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/collection/CharacterCardUI_NEW.h"
#include "client/collection/GuardianAbilityDetailUI.h"
#include "client/collection/LoadoutDialogs.h"
#include "client/collection/UnlockOverrides.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

const Template GuardianListUI::LOOK{"Guardians", [](SceneObject& panel) { panel.Add<GuardianListUI>(); }};

GuardianListUI::GuardianListUI()
    : CollectionUI({OverlayState::CHARACTERS, "Lobby/Menu/Guardians", "hasSeenGuardiansList"}) {
    // The base class has to have made the detail page by now, with its showcase laid out, as the
    // panel is hung on it here.
    customizationPanel = &AddRectangle(*detail->showcase, "Customization", {});
    customizationPanel->Rect().SetAnchors({0, 1});
    customizationPanel->Rect().SetPivot({0, 1});
    auto& column = customizationPanel->Add<ColumnLayout>(8);
    column.fitsWidth = column.fitsHeight = true;
    AddCustomization("icons/emote", "Generic/Emotes", ShowEmoteCustomization);
    AddCustomization("icons/mark", "Generic/Marks", ShowMarkCustomization);
    AddCustomization("icons/tombstone", "Generic/Tombstones", ShowTombstoneCustomization);
}

void GuardianListUI::AddCustomization(const char* picture, const char* text,
                                      void (*open)(GameManager& hub, MetaID guardian)) {
    constexpr Vector2 SIZE{114, 96};
    SceneObject& button = AddRectangle(*customizationPanel, text, SIZE);
    button.Add<LayoutSize>(SIZE.x, SIZE.y);
    button.Add<Image>("interface/panel");
    AddImage(button, "Icon", picture, {0.5F, 0.5F}, {0, 14}, {50, 50}).catchesPointer = false;
    Text& name = AddLabel(button, "", style::SMALL_SIZE);
    name.style.smallestSize = 9;
    // Leaves a strip from 6 to 34 above the lower edge; the icon, 50 high around 48 + 14 = 62,
    // begins at 37 and stays clear of it.
    name.rect.Stretch(2, 6, 2, SIZE.y - 34);
    name.object.Add<LumoLocalizedText>(text);
    // shownGuardian is read at the click, not when the button is made, so the same buttons serve
    // whichever guardian is shown.
    button.Add<Button>().Clicked.Add([this, open] { open(gameManager, shownGuardian); });
    button.Add<ButtonSound>(*gameManager.audioManager);
}

std::vector<MetaID> GuardianListUI::AllItems() const {
    std::vector<ObjectType> types = gameManager.lobbyUIManager->Guardians();
    // Sorts a copy, so the lobby's own list keeps its order; the items follow the values of
    // ObjectType.
    std::ranges::sort(types);
    std::vector<MetaID> items;
    for (const ObjectType type : types)
        items.push_back(Shared().configurationManager->GetMetaID(type));
    return items;
}

/// Who has no account plays with the first three.
bool GuardianListUI::IsOwned(MetaID item) const {
    // With an account the metagame alone decides, and the three below are not granted on top.
    if (gameManager.backendService->IsAuthenticatedForMeta()) return gameManager.metagameManager->IsOwned(item);
    constexpr std::array FIRST{ObjectType::WIZARD, ObjectType::WARRIOR, ObjectType::ARCHER};
    return std::ranges::find(FIRST, Shared().configurationManager->GetObjectType(item)) != FIRST.end();
}

bool GuardianListUI::IsUnlocked(MetaID item) const {
    // The override opens every guardian without making it owned: IsOwned still answers as before.
    return gameManager.unlockOverrides->guardians || IsOwned(item);
}

bool GuardianListUI::IsChosen(MetaID item) const {
    return Shared().configurationManager->GetObjectType(item) == gameManager.desiredPlayerType;
}

void GuardianListUI::AddCard(SceneObject& place, MetaID item) {
    const bool isChosen = IsChosen(item);
    auto& card = place.Add<CharacterCardUI_NEW>();
    card.Show(item, !IsUnlocked(item), isChosen, [this, item] { ShowDetail(item); });
    card.Pointed.Add([this, &card] { SetCurrentCard(card); });
    // If no card is the chosen one, none is marked here until one of them reports Pointed.
    if (isChosen) SetCurrentCard(card);
}

void GuardianListUI::SetCurrentCard(CharacterCardUI_NEW& card) {
    // Unmarking comes first, so a card pointed at twice in a row still ends up marked.
    if (currentCard) currentCard->SetIsCurrentPage(false);
    currentCard = &card;
    card.SetIsCurrentPage(true);
}

void GuardianListUI::OnDetailShown(MetaID item) {
    shownGuardian = item;
}

}  // namespace zandrel
