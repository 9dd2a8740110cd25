/*
 * Keeps a fixed set of ability buttons in step with what the local player holds. Once a frame it
 * compares the inventory with the buttons, clears what is gone, fills free places with what is
 * new, and then settles which buttons can be seen and whether the drop area can. The first
 * NUM_STATIC places belong to the static abilities and the rest to what was found; searches, key
 * numbers and visibility all rely on that order. Buttons are made once and reused, so an empty one
 * is a free place and not a missing object.
 */
#include "client/hud/AbilityButtonPanelNEW.h"

#include <algorithm>
#include <utility>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/controls/InputManager.h"
#include "client/controls/KeyBindings.h"
#include "client/controls/TactraManager.h"
#include "client/effects/PolishManager.h"
#include "client/hud/AbilityButtonNEW.h"
#include "client/hud/TactraInGameUI.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "client/tutorial/TutorialManager.h"
#include "core/LoggerBase.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

// Build has to come first, because LayOut goes through the buttons and rows that it makes. LayOut
// also writes the key names, so they need no call of their own here.
void AbilityButtonPanelNEW::OnCreated() {
    Build();
    LayOut();
    gameManager.abilityButtonUIManager->abilityButtonPanel = this;
    InputManager& input = *gameManager.inputManager;
    wayChanges = input.WayOfPlayingChanged.Subscribe([this] { LayOut(); });
    hotkeyChanges = input.Bindings().HotkeysChangedEvent.Subscribe([this] { RefreshHotkeyNames(); });
    highlights = gameManager.playerNews->AbilityHighlighted.Subscribe([this](AbilityType ability) {
        for (AbilityButtonNEW* button : buttons) {
            // UNINITIALIZED stands for no single ability: then every held ability that can be
            // dropped is highlighted, otherwise just the button of the named one.
            const bool isMeant = ability == AbilityType::UNINITIALIZED
                                     ? gameManager.abilityButtonUIManager->IsAbilityDroppable(button->abilityType)
                                     : button->abilityType == ability;
            if (isMeant && !button->IsEmpty()) button->ApplyHighlightButtonJuice();
        }
    });
}

bool AbilityButtonPanelNEW::IsShownIn(UIState state) const {
    return (state == UIState::PLAYING || state == UIState::WAITING_AREA) && !IsSpectator();
}

// The chosen button and the open description both belong to buttons that are going out of sight,
// so neither may outlast the panel.
void AbilityButtonPanelNEW::OnDisabled() {
    gameManager.abilityButtonUIManager->ResetCurrentAbilityButton();
    gameManager.abilityButtonUIManager->HideAbilityDescriptionUIEvent.Raise();
}

// The key numbers leave a gap between the two groups: places 0 and 1 have the indices 0 and 1, but
// place 2 has 2 - 2 + 3 = 3 and place 3 has 4. FindButton undoes the same sum, so the two must
// change together.
void AbilityButtonPanelNEW::RefreshHotkeyNames() {
    for (int place = 0; place < static_cast<int>(buttons.size()); ++place) {
        const int index = place < NUM_STATIC ? place : place - NUM_STATIC + 3;
        buttons[static_cast<std::size_t>(place)]->SetHotkeyName(
            gameManager.inputManager->GetHotkeyNameForButtonIndex(index));
    }
}

// --- Finding one ----------------------------------------------------------------------------------------------------

AbilityButtonNEW* AbilityButtonPanelNEW::FindButton(int index) const {
    const int place = index < 3 ? index : index - 3 + NUM_STATIC;
    // Index 2 falls into the gap and has no button. With five buttons, index 5 leads to place 4,
    // while 6 would need place 5 and gives null, as does a negative index.
    const bool isKnown = index >= 0 && (index >= 3 || index < NUM_STATIC) && place < static_cast<int>(buttons.size());
    return isKnown ? buttons[static_cast<std::size_t>(place)] : nullptr;
}

// Takes the nearest button and then asks whether it is near enough. The result of the search is
// dereferenced at once, so the list must not be empty; that holds after Build, which makes at
// least NUM_STATIC buttons.
AbilityButtonNEW* AbilityButtonPanelNEW::FindButtonAt(Vector2 screen) const {
    constexpr float BESIDE_A_THUMB = 0.25F;  // cells
    const Vector2 world = object.FindInParents<Canvas>()->ScreenToWorld(screen);
    // A finger may miss by a quarter of a cell; for the mouse the distance has to be 0.
    const float reach = gameManager.inputManager->PlaysByTouch() ? BESIDE_A_THUMB : 0;
    const auto distance = [world](const AbilityButtonNEW* button) { return button->DistanceTo(world); };
    AbilityButtonNEW* nearest = *std::ranges::min_element(buttons, {}, distance);
    return distance(nearest) <= reach ? nearest : nullptr;
}

AbilityButtonNEW* AbilityButtonPanelNEW::FindButtonOf(AbilityType ability) const {
    const auto found = std::ranges::find_if(
        buttons, [ability](const AbilityButtonNEW* button) { return button->abilityType == ability; });
    return found == buttons.end() ? nullptr : *found;
}

AbilityButtonNEW* AbilityButtonPanelNEW::GetDashAbilityButton() const {
    // Asks for the whole family of dash variants, so callers need not know which one the player
    // has.
    const auto found = std::ranges::find_if(buttons, [this](const AbilityButtonNEW* button) {
        return Shared().gameData->IsDashVariantAbilityType(button->abilityType);
    });
    return found == buttons.end() ? nullptr : *found;
}

AbilityButtonNEW* AbilityButtonPanelNEW::GetFirstNonStartingAbilityButton() const {
    // First means by place, not by time: if place 2 is cleared and filled again, its new ability
    // comes before an older one in place 3.
    const auto found = std::find_if(buttons.begin() + NUM_STATIC, buttons.end(),
                                    [](const AbilityButtonNEW* button) { return !button->IsEmpty(); });
    return found == buttons.end() ? nullptr : *found;
}

// --- What is held ---------------------------------------------------------------------------------------------------

void AbilityButtonPanelNEW::OnFrame() {
    const PlayerHandler* player = gameManager.localPlayer;
    // The methods below use the local player without asking again, so this check has to stay ahead
    // of them.
    if (!player || !player->NetworkHandler().sharedAbilityHandler) return;
    // The inventory goes first, so that visibility and state are worked out from what the buttons
    // hold in this frame.
    TakeInventory(*player);
    ShowSlots();
    ShowDropArea();
    for (AbilityButtonNEW* button : buttons) {
        if (!button->IsEmpty()) button->ShowState(*player);
    }
}

// Attacks and what belongs to them are used without a button.
bool AbilityButtonPanelNEW::IsAbilityButtonHidden(AbilityType ability) const {
    switch (ability) {
        case AbilityType::UNBUILD:
        case AbilityType::MECHANIC_BUFF:
        case AbilityType::BULLET_TRIDENT:
        case AbilityType::RAM_CHARGE:
        case AbilityType::RAMMER_MELEE:
        case AbilityType::SMITER_HEAL:
        case AbilityType::HOOKSHOT_MELEE:
        case AbilityType::MARK:
            return true;
        // The hook has a button only where it replaces the wall. The wall loses its own there just
        // for HOOKSHOT, so other types keep it, unless the match allows a single ability.
        case AbilityType::BULLET_HOOK:
            return !gameManager.hookReplacesWall;
        case AbilityType::WALL:
            return (gameManager.hookReplacesWall && gameManager.localPlayer->Type() == ObjectType::HOOKSHOT) ||
                   Shared().UseSingleAbility();
        default:
            // The basic attack depends on who is played, so it can't be one of the cases above.
            // Dash variants are hidden as well when the match does without a dash.
            return ability == gameManager.localPlayer->GetBasicAttack() ||
                   (!Shared().UseDash() && Shared().gameData->IsDashVariantAbilityType(ability));
    }
}

bool AbilityButtonPanelNEW::IsStartingAbility(AbilityType ability) const {
    const auto& starting = Shared().gameData->GetStartingAbilitiesPerObjectType(gameManager.localPlayer->Type());
    return std::ranges::find(starting, ability) != starting.end();
}

/// A lesson may give buttons only to some of what is found.
bool AbilityButtonPanelNEW::HasButton(AbilityType ability) const {
    return !IsAbilityButtonHidden(ability) &&
           (IsStartingAbility(ability) || gameManager.tutorialManager->IsAbilityButtonWhitelisted(ability));
}

// Works in two passes, and the order matters: places are freed before new abilities look for one,
// so a swap within one frame finds room even when every place was taken.
void AbilityButtonPanelNEW::TakeInventory(const PlayerHandler& player) {
    const std::vector<AbilityInformation>& inventory = player.Abilities().currentAbilities;
    for (AbilityButtonNEW* button : buttons) {
        if (button->IsEmpty()) continue;
        const auto held = std::ranges::find(inventory, button->abilityType, &AbilityInformation::abilityType);
        if (held != inventory.end() && HasButton(held->abilityType)) {
            // ShowInformation reports whether this was an upgrade worth telling; for an unchanged
            // ability it is called every frame and has to return false, or the words would appear
            // again and again.
            if (button->ShowInformation(*held)) Announce(player, "InGame/ErrorMessage/Upgraded", held->abilityType);
        } else {
            // The manager hears of it while the button still carries its ability; after Clear it
            // could no longer tell what was removed.
            gameManager.abilityButtonUIManager->OnAbilityButtonRemoved(*button);
            button->Clear();
        }
    }
    for (const AbilityInformation& held : inventory) {
        // The search for an existing button also means that an ability listed twice gets only one.
        if (!FindButtonOf(held.abilityType) && HasButton(held.abilityType)) AddNewAbilityButton(player, held);
    }
}

void AbilityButtonPanelNEW::AddNewAbilityButton(const PlayerHandler& player, const AbilityInformation& held) {
    const AbilityType ability = held.abilityType;
    const bool isStatic = gameManager.abilityButtonUIManager->IsStaticAbility(ability);
    // Each group has its own range, so a found ability never takes a static place, even an empty
    // one, nor the other way round.
    const auto first = buttons.begin() + (isStatic ? 0 : NUM_STATIC);
    const auto last = isStatic ? buttons.begin() + NUM_STATIC : buttons.end();
    const auto free = std::find_if(first, last, [](const AbilityButtonNEW* button) { return button->IsEmpty(); });
    if (free == last) {  // it shows when a place is free
        // An ability without a place is tried again every frame. Remembering it keeps the same one
        // from writing the same warning each time.
        if (std::exchange(abilityWithoutPlace, ability) == ability) return;
        return Log().Warn("AddNewAbilityButton couldn't find an empty inventory slot for new ability button");
    }
    (*free)->Initialize(ability);
    (*free)->ShowInformation(held);

    // Starting abilities are there from the beginning, so they appear without words or sound.
    if (IsStartingAbility(ability)) return;
    Announce(player, "InGame/AbilityAddedMessage", ability);
    // The one that was chosen for the match is no find.
    const bool isFound =
        ability != gameManager.desiredAbilityType || ability == gameManager.abilityButtonUIManager->droppedAbility;
    // The chosen ability has been announced by now but gets no sound and no highlight. Once it was
    // dropped, picking it up again counts as a find.
    if (!isFound) return;
    gameManager.audioManager->PlaySound(SoundType::ABILITY_PICKED_UP);
    (*free)->ApplyNewButtonJuice();
}

// The name is translated first and then put into the translated sentence, so both are in the
// player's language.
void AbilityButtonPanelNEW::Announce(const PlayerHandler& player, const char* textID, AbilityType ability) const {
    const std::string name = Translate(object, LocalizationManager::MakeAbilityNameLocId(ability));
    gameManager.polishManager->SpawnWords(Translate(object, textID, {{"abilityName", name}}), player.Position());
}

// --- What is seen of it ---------------------------------------------------------------------------------------------

/// A lesson shows nothing that it has not come to yet.
bool AbilityButtonPanelNEW::IsLearnt(const AbilityButtonNEW& button, bool isStatic) const {
    const TutorialManager& tutorial = *gameManager.tutorialManager;
    if (!tutorial.IsTutorialActive()) return true;
    if (!isStatic) return tutorial.IsShown(TutorialUIVisibility::Abilities);
    // Among the static abilities a lesson can only ever show the dash; any other static button
    // stays hidden until the tutorial is no longer active.
    return &button == GetDashAbilityButton() && tutorial.IsShown(TutorialUIVisibility::DashAbility);
}

// Who aims with one ability needs none of the others.
void AbilityButtonPanelNEW::ShowSlots() const {
    const AbilityButtonUIManager& manager = *gameManager.abilityButtonUIManager;
    // Dragging alone is not aiming: a next shot or build mode must be active too. Until then the
    // other buttons stay in view.
    const bool isAiming =
        manager.isAbilityButtonDragged && (gameManager.isNextShotModeActive || gameManager.isBuildModeActive);
    for (std::size_t place = 0; place < buttons.size(); ++place) {
        AbilityButtonNEW& button = *buttons[place];
        // An empty static place vanishes, while an empty place for finds stays as an open slot.
        // Where only a single ability is used, there is nothing to wait for and it vanishes too.
        const bool isKept = !button.IsEmpty() || (place >= NUM_STATIC && !Shared().UseSingleAbility());
        button.object.SetActive(isKept && IsLearnt(button, place < NUM_STATIC) &&
                                (!isAiming || &button == manager.currentAbilityButton));
    }
}

void AbilityButtonPanelNEW::ShowDropArea() const {
    const AbilityButtonUIManager& manager = *gameManager.abilityButtonUIManager;
    // The current button is read only during a drag, since the first condition guards the second.
    const bool isShown =
        manager.isAbilityButtonDragged && manager.IsAbilityDroppable(manager.currentAbilityButton->abilityType);
    // Must come before the scale is set, because IsOverDropArea says no for an area that is not
    // active.
    dropAbilityArea->SetActive(isShown);
    if (isShown) dropAbilityArea->transform.SetLocalScale(IsOverDropArea() ? 1.25F : 1);
}

bool AbilityButtonPanelNEW::IsOverDropArea() const {
    // There may be no aiming finger at all, which counts as not being over the area. Its position
    // is in screen units and has to be converted before it is compared with the rectangle.
    const auto& finger = gameManager.inputManager->Touches().AimStick();
    return finger && dropAbilityArea->IsActive() &&
           dropAbilityArea->FindRect()->Contains(object.FindInParents<Canvas>()->ScreenToWorld(finger->position));
}

}  // namespace zandrel
