/*
 * Builds the parts of the lesson's card and chooses the keys shown in it. `Build` fills the
 * pointers that the rest of `TutorialUI` uses without checking, while `ShowKeys` makes the key row
 * anew each time the hint is shown. The hand and the device picture hang in the HUD layer instead
 * of in the card, since both can be needed while the card is hidden.
 */
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/controls/InputManager.h"
#include "client/hud/ExitTrainingButton.h"
#include "client/objects/PictureName.h"
#include "client/tutorial/TutorialHand.h"
#include "client/tutorial/TutorialManager.h"
#include "client/tutorial/TutorialUI.h"
#include "client/ui/BasicButton.h"
#include "client/ui/KeyCaps.h"
#include "client/ui/ScreenLooks.h"
#include "client/ui/UIManager.h"
#include "engine/figures/FigureImage.h"
#include "engine/ui/ElementMask.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Vector2 WORDS{330, 84};
constexpr float WORDS_BESIDE_KEYS = 230;  // on phones, where the card ends at the button that skips it
constexpr Color GLASS_OF_PORTRAIT = Color::Hex(0x8A3A1E);

void AddPortrait(SceneObject& row) {
    constexpr float SIZE = 84;
    constexpr float RIM = 4;
    constexpr float FIGURE = 150;
    SceneObject& rim = AddRectangle(row, "Portrait", {SIZE, SIZE});
    rim.Add<LayoutSize>(SIZE, SIZE);
    rim.Add<Image>("interface/tab").color = style::MARK;
    SceneObject& ground = AddRectangle(rim, "Ground", {SIZE - 2 * RIM, SIZE - 2 * RIM});
    ground.Add<Image>("interface/tab").color = GLASS_OF_PORTRAIT;
    ground.Add<ElementMask>();
    // The figure is 150 wide and the ground only 84 - 2 * 4 = 76, so it relies on the mask above
    // to stay within the rim.
    SceneObject& figure = AddRectangle(ground, "Guardian", {FIGURE, FIGURE});
    figure.Rect().SetAnchoredPosition({0, 4});
    figure.Add<FigureImage>(GuardianPicture(ObjectType::SHIELD_MAIDEN));
}

void AddPill(SceneObject& parent, Vector2 place, const char* textID) {
    Image& pill = AddImage(parent, "Name", "interface/pill", {0.5F, 0.5F}, place, {160, 40});
    pill.color = style::EDGE.WithAlpha(0.85F);
    Text& name = AddLabel(pill.object, "", style::TEXT_SIZE);
    name.color = style::MARK;
    // The smallest size equals the normal one, which leaves the letters no room to shrink.
    name.style.smallestSize = style::TEXT_SIZE;
    name.rect.Stretch(10, 0, 10, 0);
    name.object.Add<LumoLocalizedText>(textID);
}

}  // namespace

void TutorialSkipButton::OnCreated() {
    AddWayOut(object, "Tutorial/Skip").SetClickCallback([this] { gameManager.tutorialManager->OnSkipButtonClicked(); });
}

void TutorialUI::Build() {
    constexpr float LETTERS = 22;
    ground = &object.Add<Image>("interface/panel");
    // The card lies over the arena during play, so it must not take clicks and touches meant for
    // the game.
    ground->catchesPointer = false;
    auto& row = object.Add<RowLayout>(16);
    row.fitsWidth = row.fitsHeight = true;
    row.padding = {16, 12, 22, 14};
    // The row follows the order in which its children are added: portrait, words, keys.
    AddPortrait(object);
    words = &AddLabel(object, "", LETTERS);
    wordsSize = &words->object.Add<LayoutSize>(WORDS.x, WORDS.y);
    words->style.align = TextAlign::START;
    words->style.smallestSize = style::TEXT_SIZE;
    // Only a first text; `Show` replaces it as soon as it gets an id.
    portraitPanelText = &words->object.Add<LumoLocalizedText>("Tutorial/Walk");
    keys = &object.Child("Keys");
    auto& caps = keys->Add<RowLayout>(6);
    caps.fitsWidth = caps.fitsHeight = true;

    SceneObject& overControls = gameManager.uiManager->Layer(ScreenLayer::HUD).Child("TutorialHand");
    // Stretched over the layer, so that the hand can move to any of the controls.
    overControls.Rect().Stretch();
    hand = &overControls.Add<TutorialHand>(sticks);
    BuildHowToHoldDevice();
}

void TutorialUI::BuildHowToHoldDevice() {
    constexpr Vector2 SIZE{620, 440};
    holdDevicePanel = &gameManager.uiManager->Layer(ScreenLayer::HUD).Child("HowToHoldDevice");
    holdDevicePanel->Rect().Stretch();
    AddShade(*holdDevicePanel, 0.6F);
    SceneObject& stage = AddStage(*holdDevicePanel, SIZE);
    Text& title = AddTitle(stage, "", 40);
    title.rect.Stretch(0, SIZE.y - 60, 0, 0);
    title.style.smallestSize = 20;
    title.object.Add<LumoLocalizedText>("Tutorial/BothThumbs");
    Image& device = AddImage(stage, "Device", "lessons/hold-device", {0.5F, 0.5F}, {0, -40}, {520, 340});
    device.keepsAspect = true;
    // A child of the device picture, so both names are placed from its centre, 154 to either side.
    AddPill(device.object, {-154, 70}, "Tutorial/LeftThumb");
    AddPill(device.object, {154, 70}, "Tutorial/RightThumb");
    // Starts hidden, as an active panel would keep the card away. `ShowHint` switches it on, for
    // touch only.
    holdDevicePanel->SetActive(false);
}

void TutorialUI::ShowKeys() {
    using enum PlayerPrefKey;
    constexpr float MOUSE = 52;
    const InputManager& input = *gameManager.inputManager;
    // Built from nothing each time, because the player may have bound other keys or the hint may
    // point at another control.
    keys->DestroyChildren();
    keys->SetActive(hint.IsSet() && !input.PlaysByTouch());
    // Asks for the state set just above, so the order matters. Words shrink from 330 to 230 only
    // when keys stand beside them on a small screen.
    const bool isTight = keys->IsActive() && gameManager.screenManager->IsScreenSmall();
    wordsSize->preferredWidth = isTight ? WORDS_BESIDE_KEYS : WORDS.x;
    // Comes after the width is set, so that a card whose keys have gone gets its full width back.
    if (!keys->IsActive()) return;
    switch (hint.target) {
        case TutorialAnimTarget::LeftStick:
            AddKeyCaps(*keys, input.Bindings(), {INPUT_UP, INPUT_LEFT, INPUT_DOWN, INPUT_RIGHT});
            break;
        case TutorialAnimTarget::RightStick:
            AddMouse(*keys, MOUSE);
            break;
        case TutorialAnimTarget::AbilityButton:
            // Takes both: the key for the ability and the mouse beside it.
            AddKeyCaps(*keys, input.Bindings(), {INPUT_ABILITY_1});
            AddMouse(*keys, MOUSE);
            break;
        case TutorialAnimTarget::DashButton:
            AddKeyCaps(*keys, input.Bindings(), {INPUT_DASH});
            break;
        case TutorialAnimTarget::Uninitialized:
            break;
    }
}

}  // namespace zandrel
