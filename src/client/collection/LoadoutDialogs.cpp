/*
 * Runs the dialogs in which a guardian's emotes, marks or tombstone are chosen. The base class
 * builds the scene in its constructor; a derived Initialize then calls Show, which fills the slots
 * and selects the first. The slots are the state that the rest works from: picking a slot or an
 * option changes the selection or its item, and the preview and the options are then redone.
 * Derived classes say which items exist, which are unlocked and how the slots are saved, and
 * OnClose calls their Save.
 */
#include "client/collection/LoadoutDialogs.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>

#include "ConfigData.pb.h"

#include "client/app/AudioManager.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/CarouselButtons.h"
#include "client/ui/CarouselItem.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/MetaIDItem.h"
#include "client/ui/MetaIDWidgets.h"
#include "client/ui/UIUtility.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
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

namespace {

using Items = CharacterLoadout::Items;

// The measures that differ between small and other screens. They depend on each other: the options
// have to fit beside the column, as worked out in Build.
struct Sizes {
    Vector2 dialog;
    float guardian;  // above two rows of places
    float option;
};
constexpr Sizes USUAL{{1010, 470}, 218, 124};
constexpr Sizes ON_PHONES{{930, 432}, 180, 109};
constexpr float LEFT = 320;
constexpr float SLOT = 68;

const Sizes& SizesFor(const GameManager& hub) {
    return hub.screenManager->IsScreenSmall() ? ON_PHONES : USUAL;
}

Items IdsOf(const ConfigurationManager::Entries& entries) {
    Items items;
    for (const auto* entry : entries)
        items.push_back(entry->metaid());
    return items;
}

// For the Try lookups, which return a pointer: null becomes an empty list, so callers need no
// check of their own.
Items IdsOf(const ConfigurationManager::Entries* entries) {
    return entries ? IdsOf(*entries) : Items();
}

Items Joined(Items first, const Items& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

bool Holds(const Items& items, MetaID item) {
    return std::ranges::find(items, item) != items.end();
}

}  // namespace

// --- Laid out once ---------------------------------------------------------------------------------------------------

LoadoutDialog::LoadoutDialog() {
    // Runs while the base class is being constructed, so Build must not call AllItems,
    // UnlockedItems or Save, which have no implementation yet. Whatever depends on the guardian
    // waits for Show.
    Build();
}

void LoadoutDialog::Build() {
    const Sizes& sizes = SizesFor(gameManager);
    // The grid has to fit into what the column leaves. Usually that is 5 * 124 + 4 * 10 = 660 of
    // 1010 - 328 - 16 = 666, and on phones 5 * 109 + 40 = 585 of 586, so larger options need a
    // wider dialog.
    const PageGrid page{.columns = 5, .rows = 2, .cell = {sizes.option, sizes.option}, .spacing = {10, 10}};
    object.Add<LayoutSize>(sizes.dialog.x, sizes.dialog.y);
    SceneObject& left = object.Child("Loadout");
    left.Rect().SetAnchors({0, 0}, {0, 1});
    left.Rect().SetPivot({0, 0.5F});
    left.Rect().SetSizeDelta({LEFT, 0});
    slotColumn = &left;
    auto& column = left.Add<ColumnLayout>(8);
    column.padding = {16, 14, 12, 12};
    column.align = LayoutAlign::START;
    SceneObject& stand = left.Child("Guardian");
    stand.Add<LayoutSize>(LEFT - 28, sizes.guardian);
    SceneObject& somebody = stand.Child("Figure");
    somebody.Rect().Stretch(0, -10, 0, -16);
    figure = &somebody.Add<FigureImage>();
    bubble = &AddRectangle(stand, "Bubble", {104, 92});
    bubble->Rect().SetAnchors({1, 1});
    bubble->Rect().SetPivot({0, 0});
    bubble->Rect().SetAnchoredPosition({-104, -88});
    AddImage(*bubble, "Tail", "interface/bubble-tail", {0, 0}, {26, -6}, {26, 26});
    SceneObject& shown = bubble->Child("Item");
    shown.Rect().Stretch(14, 12, 14, 12);
    preview = &shown.Add<MetaIDItem>();
    shown.Add<MetaIDImage>();
    characterLabel = &AddLabel(left, "", 20);

    SceneObject& right = object.Child("Choices");
    right.Rect().Stretch(LEFT + 8, 14, 16, 12);
    SceneObject& room = AddRectangle(right, "Options", {page.Width(), page.Height()});
    room.Rect().SetCorner({0.5F, 1}, {0, -16});
    options = &room.Add<CarouselItem>(page);
    SceneObject& pages = AddRectangle(right, "Pages", {page.Width(), 60});
    pages.Rect().SetCorner({0.5F, 1}, {0, -page.Height() - 28});
    AddCarouselButtons(pages, *options);
    Text& tip = AddLabel(right, "", style::TEXT_SIZE);
    tip.style.align = TextAlign::START;
    tip.style.smallestSize = style::TEXT_SIZE;
    tip.rect.SetAnchors({0, 0}, {1, 0});
    tip.rect.SetPivot({0.5F, 0});
    tip.rect.SetOffsetMin({4, 4});
    tip.rect.SetOffsetMax({-240, 66});
    tip.object.Add<LumoLocalizedText>("Collection/LockedTip");
    lockedTip = &tip.object;
    // Stays hidden until a click on a locked option shows it for a while.
    lockedTip->SetActive(false);
    BasicButton& done = AddBasicButton(right, "", style::MAIN_BUTTON);
    done.object.Rect().SetSize({230, 66});
    done.object.Rect().SetCorner({1, 0}, {0, 0});
    done.label.object.Add<LumoLocalizedText>("Generic/Done");
    done.SetClickCallback([this] { Close(); });
}

/// `UNINITIALIZED` leaves it empty.
SceneObject& LoadoutDialog::AddCell(SceneObject& parent, float size, MetaID item) const {
    SceneObject& cell = AddRectangle(parent, "Cell", {size, size});
    cell.Add<LayoutSize>(size, size);
    cell.Add<Image>("interface/button").color = style::BUTTON * Color{0.6F, 0.65F, 0.7F};
    // The id is given to this component alone and not to the image below, so SetItem can change a
    // finished cell through it.
    cell.Add<MetaIDItem>(item);
    SceneObject& picture = cell.Child("Picture");
    picture.Rect().Stretch(size * 0.15F, size * 0.2F, size * 0.15F, size * 0.12F);
    picture.Add<MetaIDImage>();
    cell.Add<Button>();
    cell.Add<ButtonSound>(*gameManager.audioManager);
    return cell;
}

void LoadoutDialog::AddSlots(SlotTypes type, const Items& items) {
    // Without items there is no row, so that no gap is left in the column.
    if (items.empty()) return;
    SceneObject& row = slotColumn->Child("Slots");
    // The width of 300 holds four places: 4 * 68 + 3 * 8 = 296.
    row.Add<LayoutSize>(LEFT - 20, SLOT);
    row.Add<RowLayout>(8);
    for (const MetaID item : items) {
        SceneObject& cell = AddCell(row, SLOT, item);
        SceneObject& frame = cell.Child("Selected");
        frame.Rect().Stretch(-4, -2, -4, -4);
        Image& outline = frame.Add<Image>("interface/chosen");
        outline.color = style::CHOSEN;
        outline.hasMiddle = false;
        outline.catchesPointer = false;
        frame.SetActive(false);
        // The size before push_back is the index of the slot added next. The button keeps an index
        // and not a pointer, because slots may move its elements while it grows; the scene objects
        // that a Slot points to stay where they are.
        cell.Get<Button>().Clicked.Add([this, index = slots.size()] { SelectSlot(index); });
        slots.push_back({type, item, &frame, &cell.Get<MetaIDItem>()});
    }
}

// --- Choosing --------------------------------------------------------------------------------------------------------

void LoadoutDialog::Show(MetaID character, const Items& guardianItems, const Items& playerItems) {
    // Has to be set before SelectSlot below, since FillOptions asks the derived class for items
    // and that reads guardian. The guardian's slots are added before the player's, so slot 0 is
    // the guardian's own if there is one.
    guardian = character;
    const ObjectType type = Shared().configurationManager->GetObjectType(character);
    const int skin = gameManager.metagameManager->GetSkinSelectedForCharacter(type);
    figure->SetDrawing(GuardianDrawing(scene.sprites, type, skin));
    characterLabel->SetText(Translate(object, LocalizationManager::MakeCharacterNameLocId(type, 0)));
    bubble->FindChild("Tail")->SetActive(isSpoken);
    // isSpoken has to be set before Show is called. Otherwise the item stands beside the guardian
    // without a speech bubble or its tail.
    if (isSpoken) bubble->Add<Image>("interface/bubble");
    AddSlots(SlotTypes::GUARDIAN, guardianItems);
    if (!playerItems.empty()) {
        AddLabel(*slotColumn, "", 20).object.Add<LumoLocalizedText>("Collection/AllGuardians");
        AddSlots(SlotTypes::PLAYER, playerItems);
    }
    SelectSlot(0);
}

// Takes the frame from the old slot before selected changes, as nothing else remembers which one
// had it. A single slot gets no frame, because there is nothing to tell it apart from.
void LoadoutDialog::SelectSlot(std::size_t index) {
    slots[selected].outline->SetActive(false);
    selected = index;
    slots[selected].outline->SetActive(slots.size() > 1);
    ShowPreview(slots[selected].item);
    FillOptions();
}

void LoadoutDialog::ShowPreview(MetaID item) {
    constexpr float SECONDS = 0.25F;
    // Drops a pending return from a locked preview, which would otherwise replace the newer item
    // up to two seconds later.
    lockedPreview.Kill();
    bubble->SetActive(item != MetaID::UNINITIALIZED);
    // An empty place hides the bubble and keeps the old item in it unseen.
    if (!bubble->IsActive()) return;
    preview->Set(item);
    bubble->transform.SetLocalScale(0.6F);
    ScaleTo(*bubble, 1, SECONDS).SetEase(Ease::OUT_BACK);
}

void LoadoutDialog::PreviewLocked(MetaID item) {
    constexpr float SECONDS = 2;
    ShowPreview(item);
    // Has to come after ShowPreview, which kills the sequence held here. The item to go back to is
    // read when the time is up, not now.
    lockedPreview = Sequence(object);
    lockedPreview.Wait(SECONDS).Call([this] { ShowPreview(slots[selected].item); });
}

// Lists the unlocked items first and then the rest of the catalogue, so that one number tells them
// apart. With A and C unlocked out of A, B and C, the list is A, C, B and numUnlocked is 2, which
// makes index 2 the locked B.
void LoadoutDialog::FillOptions() {
    const SlotTypes type = slots[selected].type;
    Items offered = UnlockedItems(type);
    const std::size_t numUnlocked = offered.size();
    // The lambda searches its own copy, which holds the unlocked items alone while offered grows.
    std::ranges::copy_if(AllItems(type), std::back_inserter(offered),
                         [unlocked = offered](MetaID item) { return !Holds(unlocked, item); });
    // An item that is not offered, such as an empty place, gives offered.size() here, and the
    // carousel then starts at 0.
    const auto chosen = static_cast<std::size_t>(std::ranges::find(offered, slots[selected].item) - offered.begin());
    options->Init(
        offered.size(),
        [this, offered, numUnlocked](SceneObject& page, std::size_t index) {
            AddOption(page, offered[index], index >= numUnlocked);
        },
        chosen < offered.size() ? chosen : 0);
}

void LoadoutDialog::AddOption(SceneObject& page, MetaID item, bool isLocked) {
    SceneObject& cell = AddCell(page, SizesFor(gameManager).option, item);
    const auto addSign = [&cell](const char* picture, Vector2 corner, float size) -> Image& {
        Image& sign = AddImage(cell, "Sign", picture, corner, {-20, corner.y > 0 ? -18.0F : 30.0F}, {size, size});
        sign.catchesPointer = false;
        return sign;
    };
    // A locked option never reaches ChangeSelectedSlot: its click shows the tip and a short
    // preview, and the return keeps the normal handler off.
    if (isLocked) {
        cell.Get<Image>().color = style::WELL;
        cell.FindBelow<MetaIDImage>()->SetColor(Color{0.5F, 0.5F, 0.55F, 0.7F});
        addSign("icons/lock", {1, 0}, 36);
        cell.Get<Button>().Clicked.Add([this, item] {
            UIUtility::DisplayAndFadeTooltip(*lockedTip);
            PreviewLocked(item);
        });
        return;
    }
    // Looks at the slots of the selected type, so the mark also appears on items in other places.
    // The one in the selected slot is the brighter green.
    if (Holds(Equipped(slots[selected].type), item)) {
        const bool isHere = slots[selected].item == item;
        cell.Get<Image>().color = Hsv(style::GREEN, 0.7, isHere ? 0.6 : 0.42);
        Image& sign = addSign("interface/round", {1, 1}, 34);
        sign.color = Hsv(style::GREEN, 0.8, 0.75);
        AddRectangle(sign.object, "Check", {19, 19}).Add<Image>("interface/check").catchesPointer = false;
    }
    cell.Get<Button>().Clicked.Add([this, item] { ChangeSelectedSlot(item); });
}

// Keeps an item from standing in two places of one type. With A, B, C in the slots and the first
// selected, choosing C puts A into the third slot and C into the first. Choosing the item that is
// already there trades the slot with itself and changes nothing.
void LoadoutDialog::ChangeSelectedSlot(MetaID item) {
    Slot& slot = slots[selected];
    const auto holder =
        std::ranges::find_if(slots, [&](const Slot& other) { return other.type == slot.type && other.item == item; });
    if (holder != slots.end()) SetItem(*holder, slot.item);
    SetItem(slot, item);
    ShowPreview(item);
    FillOptions();
}

void LoadoutDialog::SetItem(Slot& slot, MetaID item) {
    slot.item = item;
    slot.display->Set(item);
}

Items LoadoutDialog::Equipped(SlotTypes type) const {
    // The items keep the order of the slots, empty ones included, so a position in the saved list
    // is a place in the dialog.
    Items items;
    for (const Slot& slot : slots) {
        if (slot.type == type) items.push_back(slot.item);
    }
    return items;
}

/// Before the account is there, the places are empty for everybody: that must not replace what was chosen.
void LoadoutDialog::OnClose(bool isCancel) {
    DialogContent::OnClose(isCancel);
    // slots is empty until Show has run, and an empty list must not be saved either. isCancel
    // makes no difference here.
    if (!slots.empty() && gameManager.metagameManager->IsInventoryLoaded()) Save();
}

// --- Emotes ----------------------------------------------------------------------------------------------------------

const Template EmoteCustomizationDialog::LOOK{"EmoteCustomization",
                                              [](SceneObject& content) { content.Add<EmoteCustomizationDialog>(); }};

void EmoteCustomizationDialog::Initialize(MetaID character) {
    const EquippedEmotes equipped = gameManager.metagameManager->GetEquippedEmotes(character);
    // Show sets this too, but AllItems is asked before that and reads it.
    guardian = character;
    isSpoken = true;
    // A guardian without emotes in the catalogue gets no row of its own, whatever the account
    // holds.
    const bool hasOwn = !AllItems(SlotTypes::GUARDIAN).empty();
    Show(character, hasOwn ? equipped.GuardianEmotes : Items(), equipped.PlayerEmotes);
}

Items EmoteCustomizationDialog::AllItems(SlotTypes type) const {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    return type == SlotTypes::PLAYER ? IdsOf(configuration.GetPlayerEmotes())
                                     : IdsOf(configuration.TryGetGuardianEmotes(guardian));
}

Items EmoteCustomizationDialog::UnlockedItems(SlotTypes type) const {
    // The player's own emotes are kept under UNINITIALIZED in place of a guardian.
    return gameManager.metagameManager->GetUnlockedEmotes(type == SlotTypes::PLAYER ? MetaID::UNINITIALIZED : guardian);
}

void EmoteCustomizationDialog::Save() {
    Items own = Equipped(SlotTypes::GUARDIAN);
    // Equipped returns nothing for a guardian without a row, so the list is filled up with empty
    // places to its full length.
    own.resize(MetagameManager::LOADOUT_SLOTS, MetaID::UNINITIALIZED);
    gameManager.metagameManager->SaveEquippedEmotes(guardian, Equipped(SlotTypes::PLAYER), own);
}

// --- Marks -----------------------------------------------------------------------------------------------------------

const Template MarkCustomizationDialog::LOOK{"MarkCustomization",
                                             [](SceneObject& content) { content.Add<MarkCustomizationDialog>(); }};

void MarkCustomizationDialog::Initialize(MetaID character) {
    // All places are of type GUARDIAN, which is why the methods below can ignore the type.
    Show(character, gameManager.metagameManager->GetEquippedMarks(character).CharacterMarks);
}

Items MarkCustomizationDialog::AllItems(SlotTypes) const {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    // The guardian's marks come before the player's, in the same order as in UnlockedItems. Either
    // lookup may have none.
    return Joined(IdsOf(configuration.TryGetCharacterMarks(guardian)), IdsOf(configuration.TryGetPlayerMarks()));
}

Items MarkCustomizationDialog::UnlockedItems(SlotTypes) const {
    const MetagameManager& metagame = *gameManager.metagameManager;
    return Joined(metagame.GetUnlockedMarks(guardian), metagame.GetUnlockedMarks(MetaID::UNINITIALIZED));
}

void MarkCustomizationDialog::Save() {
    // The player's list is written as empty places, since this dialog has none for it.
    gameManager.metagameManager->SaveEquippedMarks(guardian, Equipped(SlotTypes::GUARDIAN),
                                                   Items(MetagameManager::LOADOUT_SLOTS, MetaID::UNINITIALIZED));
}

// --- Tombstones ------------------------------------------------------------------------------------------------------

const Template TombstoneCustomizationDialog::LOOK{
    "TombstoneCustomization", [](SceneObject& content) { content.Add<TombstoneCustomizationDialog>(); }};

void TombstoneCustomizationDialog::Initialize(MetaID character) {
    Show(character, {gameManager.metagameManager->GetEquippedTombstone(character)});
}

Items TombstoneCustomizationDialog::AllItems(SlotTypes) const {
    return IdsOf(Shared().configurationManager->GetTombstones(guardian));
}

Items TombstoneCustomizationDialog::UnlockedItems(SlotTypes) const {
    return gameManager.metagameManager->GetUnlockedTombstones(guardian);
}

void TombstoneCustomizationDialog::Save() {
    // Initialize passes exactly one item, and OnClose skips Save while there are no slots, so
    // front() has an element.
    gameManager.metagameManager->SaveEquippedTombstone(guardian, Equipped(SlotTypes::GUARDIAN).front());
}

// --- Opening them ----------------------------------------------------------------------------------------------------

namespace {

// The dialog type needs an Initialize that takes the guardian. It runs after ShowFramed has made
// the content, because the constructor knows no guardian.
template <class Dialog>
void Open(GameManager& hub, const char* title, MetaID guardian) {
    hub.dialogManager->ShowFramed<Dialog>(Translate(hub.object, title)).Initialize(guardian);
}

}  // namespace

void ShowEmoteCustomization(GameManager& hub, MetaID guardian) {
    Open<EmoteCustomizationDialog>(hub, "Generic/Emotes", guardian);
}

void ShowMarkCustomization(GameManager& hub, MetaID guardian) {
    Open<MarkCustomizationDialog>(hub, "Generic/Marks", guardian);
}

void ShowTombstoneCustomization(GameManager& hub, MetaID guardian) {
    Open<TombstoneCustomizationDialog>(hub, "Generic/Tombstones", guardian);
}

}  // namespace zandrel
