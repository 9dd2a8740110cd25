/*
 * Shows the chosen guardian and ability on a card between two arrows, and keeps it in step with
 * the player's choice and inventory. The constructor builds the widgets once; SetNarrow then sets
 * the sizes that depend on the room there is. OnCreated subscribes to the managers, whose events
 * lead to UpdateValues for everything or to UpdateSigns for badges and upgrade signs alone.
 * UpdateValues stores the current items in the two MetaIDItem components, and UpdateSigns reads
 * them from there, so the signs come last. Clicks change nothing here directly: they ask
 * LobbyUIManager to step or to open a list.
 */
#include "client/lobby/SelectedLoadoutUI_NEW.h"

#include <algorithm>
#include <string>

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/StringFormatManager.h"
#include "client/collection/Upgrades.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/objects/PictureName.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/quests/QuestsButton.h"
#include "client/ui/BasicButton.h"
#include "client/ui/CountBadge.h"
#include "client/ui/MetaIDItem.h"
#include "client/ui/MetaIDWidgets.h"
#include "client/ui/ScreenLooks.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr Vector2 ARROW{60, 78};
constexpr Vector2 LOADOUT_CARD{332, 78};
constexpr float NARROW_CARD = 216;
constexpr float ABOVE_CARD = 19;  // the middle of signs, so that fingers find what is below them and beside

/// In the colour of the item's rarity.
Text& AddLevel(SceneObject& parent, Vector2 place, float size) {
    Image& diamond = AddImage(parent, "Level", "interface/diamond", {0, 0.5F}, place, {size, size});
    // Lets the pointer through, or the diamond would take clicks meant for the button that it lies
    // on.
    diamond.catchesPointer = false;
    diamond.object.Add<MetaIDRarityColor>(0.9F);
    // The text shrinks with the diamond but stops at 14: a diamond of 72 gives 21.6, one of 38
    // would give 11.4 and gets 14.
    Text& level = AddTitle(diamond.object, "", std::max(size * 0.3F, 14.0F));
    level.rect.SetAnchoredPosition({0, size * 0.04F});
    return level;
}

}  // namespace

// SetNarrow has to come last, because it uses the name, the medal bar, the signs and the ability
// that the build methods create.
SelectedLoadoutUI_NEW::SelectedLoadoutUI_NEW() {
    AddStep(-1);
    card = &AddRectangle(object, "Card", LOADOUT_CARD);
    card->Add<Image>("interface/panel");
    BuildGuardian(*card);
    BuildAbility(*card);
    AddStep(1);
    SetNarrow(false);
}

void SelectedLoadoutUI_NEW::SetNarrow(bool narrow) {
    isNarrow = narrow;
    const float width = isNarrow ? NARROW_CARD : LOADOUT_CARD.x;
    // Room for an arrow and a gap of 8 on either side of the card: 332 + 2 * 68 = 468 when wide,
    // 216 + 136 = 352 when narrow.
    object.Rect().SetSize({width + 2 * (ARROW.x + 8), LOADOUT_CARD.y});
    card->Rect().SetSize({width, LOADOUT_CARD.y});
    // Capitals are wide, and long names would be too small to read.
    characterNameText->display = !isNarrow;
    characterNameText->style.smallestSize = isNarrow ? style::TEXT_SIZE : 13;
    // The wide card keeps 76 free on the side of the ability's picture; the narrow one hides the
    // picture and lets the name use that room.
    characterNameText->rect.Stretch(isNarrow ? 72.0F : 76.0F, 34, isNarrow ? 6.0F : 76.0F, 6);
    medalsBar->rect.SetSize({isNarrow ? 98.0F : 142.0F, 20});
    // The badge and the quest button share one place, as ShowSigns gives the button an item only
    // while the badge is hidden. In the wide card they stand further left, since the ability has
    // signs of its own at the right.
    const Vector2 corner{isNarrow ? -28.0F : -100.0F, ABOVE_CARD};
    characterSigns.newCountBadge->Rect().SetAnchoredPosition(corner);
    characterSigns.questButton->object.Rect().SetAnchoredPosition(corner);
    ShowAbility();
}

void SelectedLoadoutUI_NEW::AddStep(int step) {
    // A step of -1 sits at the left edge and +1 at the right one, halfway up.
    const Vector2 side{step < 0 ? 0.0F : 1.0F, 0.5F};
    BasicButton& button = AddBasicButton(object, "");
    button.object.name = step < 0 ? "Previous" : "Next";
    button.object.Rect().SetSize(ARROW);
    button.object.Rect().SetCorner(side, {0, 0});
    AddArrow(button, step < 0);
    button.SetClickCallback([this, step] {
        // WarnAboutReadyState returns true when the step must not be taken, so the guardian stays
        // as it is in that case.
        if (!gameManager.people->teamStart->WarnAboutReadyState()) gameManager.lobbyUIManager->StepCharacter(step);
    });
}

SelectedLoadoutUI_NEW::Signs SelectedLoadoutUI_NEW::AddSigns(SceneObject& owner, Vector2 place) {
    Signs signs;
    // AddCountBadge returns the badge and fills in newCount, its text, through the second
    // argument.
    signs.newCountBadge = &AddCountBadge(owner, signs.newCount);
    signs.newCountBadge->Rect().SetAnchoredPosition(place);
    signs.questButton = &AddQuestsButton(owner, place);
    return signs;
}

void SelectedLoadoutUI_NEW::BuildGuardian(SceneObject& card) {
    character = &card.Add<MetaIDItem>();
    // The whole card is the button for guardians; the ability's picture gets its own button in
    // BuildAbility.
    card.Add<Button>().Clicked.Add([this] { gameManager.lobbyUIManager->Open(OverlayState::CHARACTERS); });
    characterLevelText = &AddLevel(card, {38, 2}, 72);
    characterCanUpgrade = &AddUpgradeSign(card, 34);
    characterCanUpgrade->Rect().SetPlace({0, 1}, {62, -12});
    characterNameText = &AddTitle(card, "", 23);
    characterNameText->style.align = TextAlign::START;
    AddImage(card, "Medal", "icons/medal", {0, 0}, {88, 22}, {30, 30}).catchesPointer = false;
    medalsBar = &AddProgressBar(card, {142, 20}, style::FILL);
    medalsBar->rect.SetAnchors({0, 0});
    // With the pivot on its left end the bar keeps its start beside the medal when SetNarrow
    // changes its width.
    medalsBar->rect.SetPivot({0, 0.5F});
    medalsBar->rect.SetAnchoredPosition({104, 21});
    medalsText = &AddLabel(medalsBar->object, "", 14);
    medalsText->outline = style::OUTLINE;
    characterSigns = AddSigns(card, {-100, ABOVE_CARD});
}

void SelectedLoadoutUI_NEW::BuildAbility(SceneObject& card) {
    SceneObject& picture = AddRectangle(card, "Ability", {60, 60});
    picture.Rect().SetPlace({1, 0.5F}, {-42, 2});
    ability = &picture.Add<MetaIDItem>();
    abilityImage = &picture.Add<Image>();
    picture.Add<Button>().Clicked.Add([this] { gameManager.lobbyUIManager->Open(OverlayState::ABILITIES); });
    abilityLevelText = &AddLevel(picture, {54, -18}, 38);
    abilityCanUpgrade = &AddUpgradeSign(picture, 30);
    abilityCanUpgrade->Rect().SetPlace({0, 0}, {6, 10});
    // The 7 brings these signs level with the guardian's: the picture's top is 2 + 30 = 32 above
    // the middle of the card, whose own top is at 39.
    abilitySigns = AddSigns(picture, {-30, ABOVE_CARD + 7});
}

void SelectedLoadoutUI_NEW::OnCreated() {
    const auto refresh = [this] { UpdateValues(); };
    // New tags and currency touch only badges and upgrade signs, so names, levels and pictures are
    // not set again for them.
    changes.push_back(gameManager.newTagsManager->NewTagsChanged.Subscribe([this] { UpdateSigns(); }));
    changes.push_back(gameManager.lobbyUIManager->ChoiceChanged.Subscribe(refresh));
    changes.push_back(gameManager.metagameManager->InventoryChangedEvent.Subscribe(refresh));
    changes.push_back(gameManager.metagameManager->MedalsChangedEvent.Subscribe(refresh));
    changes.push_back(gameManager.metagameManager->CurrencyChangedEvent.Subscribe([this] { UpdateSigns(); }));
    changes.push_back(
        gameManager.metagameManager->InventoryItemUpdated.Subscribe([this](const InventoryItem&) { UpdateValues(); }));
    changes.push_back(gameManager.lumoLocalization.OnLocalizationChanged.Subscribe(refresh));
}

void SelectedLoadoutUI_NEW::UpdateValues() {
    const MetagameManager& metagame = *gameManager.metagameManager;
    const ObjectType guardian = gameManager.desiredPlayerType;
    character->Set(Shared().configurationManager->GetMetaID(guardian));
    characterNameText->SetText(Translate(object, LocalizationManager::MakeCharacterNameLocId(guardian, 0)));
    ShowMedals(metagame.GetMedalsForCharacterObjectType(guardian));
    characterLevelText->SetText(std::to_string(metagame.GetMetaLevelForObjectType(guardian)));

    // Has to run before the early return below, so that the picture also disappears when no
    // ability is chosen.
    ShowAbility();
    const AbilityType chosen = gameManager.desiredAbilityType;
    // Without an ability there is no picture or level to look up. The item keeps its former value,
    // but its object is hidden; the guardian's signs still need the update.
    if (chosen == AbilityType::UNINITIALIZED) return UpdateSigns();
    ability->Set(Shared().configurationManager->GetMetaID(chosen));
    abilityImage->sprite = scene.sprites.Find(AbilityPicture(chosen));
    abilityLevelText->SetText(std::to_string(metagame.GetMetaLevelForAbilityType(chosen)));
    UpdateSigns();
}

// The ability's level, upgrade sign and badge are children of its picture, so this one switch
// covers them too. Both conditions are checked here, so a new choice cannot bring the picture back
// into a narrow card.
void SelectedLoadoutUI_NEW::ShowAbility() {
    ability->object.SetActive(!isNarrow && gameManager.desiredAbilityType != AbilityType::UNINITIALIZED);
}

/// They lead to lists; without those there is nothing to look at.
void SelectedLoadoutUI_NEW::UpdateSigns() {
    // A list that cannot be opened counts as having nothing new, which hides the badge and leaves
    // the place to the quest button.
    const auto countOf = [this](OverlayState list, int count) {
        return gameManager.lobbyUIManager->CanOpen(list) ? count : 0;
    };
    const NewTagsManager& tags = *gameManager.newTagsManager;
    ShowSigns(characterSigns, countOf(OverlayState::CHARACTERS, tags.CountNewGuardians()), character->Get());
    ShowSigns(abilitySigns, countOf(OverlayState::ABILITIES, tags.CountNewAbilities()), ability->Get());
    characterCanUpgrade->SetActive(CanUpgrade(gameManager, character->Get()));
    abilityCanUpgrade->SetActive(CanUpgrade(gameManager, ability->Get()));
}

void SelectedLoadoutUI_NEW::ShowSigns(const Signs& signs, int newCount, MetaID item) {
    signs.newCount->SetText(std::to_string(newCount));
    signs.newCountBadge->SetActive(newCount > 0);
    // News goes before quests: with a count above 0 the quest button gets no item, otherwise it
    // gets the one shown.
    signs.questButton->SetMetaID(newCount > 0 ? MetaID::UNINITIALIZED : item);
}

/// Out of what the next rank takes, while there is one.
void SelectedLoadoutUI_NEW::ShowMedals(int medals) {
    const int nextRank = GameData::GetRankForMedals(medals) + 1;
    const bool isHighest = nextRank + 1 == static_cast<int>(GameData::numMedalsToRank.size());
    // At the highest rank the medals are measured against themselves, which fills the bar and
    // leaves out the slash. Below it, 30 medals of 40 read "30/40" and fill 0.75 of the bar.
    const int needed = isHighest ? medals : Shared().gameData->GetMedalsRequiredForRank(nextRank);
    const StringFormatManager& formats = *gameManager.stringFormatManager;
    medalsText->SetText(formats.FormatInt(medals) + (isHighest ? "" : "/" + formats.FormatInt(needed)));
    // Divided as floats, since whole numbers would give 0 for each part below the full amount.
    medalsBar->SetFilled(static_cast<float>(medals) / static_cast<float>(needed));
}

}  // namespace zandrel
