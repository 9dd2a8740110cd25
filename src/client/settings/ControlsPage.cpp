/*
 * Builds the settings page for keys, switches and language, in an order that depends on how the
 * player plays. BuildControlsPage() lays out the sections, and OptionsUI is the one for keys. It
 * creates its rows once in Build(); Refresh() then only recolours and relabels them from the
 * pending keys of KeyBindings. The switches made by AddSwitch() take their state from a preference
 * or a feature when the page is built, and write it back on a change.
 */
#include "client/settings/ControlsPage.h"

#include <algorithm>

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/Haptics.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PerformanceManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/ScreenManager.h"
#include "client/controls/InputManager.h"
#include "client/settings/LanguageSelectUI.h"
#include "client/settings/SettingsPages.h"
#include "client/ui/BasicToggle.h"
#include "client/ui/UIManager.h"
#include "core/Names.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr Vector2 ROW_SIZE{370, 52};
constexpr Vector2 CAP_SIZE{100, 42};
constexpr Color CAP = Color::Hex(0xFFF4E0);
constexpr Color CAP_TWICE = Color::Hex(0xFFD6D4);
constexpr Color TWICE = Color::Hex(0xC22A2A);
constexpr Color WAITS = Color::Hex(0x5C5C5C);

/// The texts of `KeyBindings::INPUTS`, in their order.
constexpr const char* NAMES[] = {"Up",   "Right",    "Down",     "Left",     "Attack", "Dash",
                                 "Wall", "Ability1", "Ability2", "Ability3", "Map"};
// One index serves NAMES, INPUTS and the rows, so an input without a text must not compile. A
// swapped order would still compile and put wrong names beside the keys.
static_assert(std::size(NAMES) == KeyBindings::INPUTS.size());

constexpr Vector2 SWITCH_SIZE{370, 52};

/// Two cells side by side, narrower on a narrow phone.
SceneObject& AddGrid(SceneObject& column, Vector2 cell) {
    constexpr float BESIDE = 60 + 214 + 48 + style::GAP;  // the screen's margins, the tabs, and the page's own margins
    const RectTransform& screen = GameManager::Of(column.scene).uiManager->Layer(ScreenLayer::DIALOGS).Rect();
    // Cells only ever shrink here. The first three numbers of BESIDE make 322, so a screen 900
    // wide leaves each cell 289 less half a gap, while from 1062 and a gap upwards the full 370
    // stays.
    cell.x = std::min(cell.x, (screen.Width() - BESIDE) / 2);
    constexpr float FOR_THUMBS = 64;
    // Replaces the height asked for: 52 becomes 64.
    if (GameManager::Of(column.scene).screenManager->IsScreenSmall()) cell.y = FOR_THUMBS;
    SceneObject& grid = column.Child("Grid");
    grid.Add<GridLayout>(cell, Vector2{style::GAP, 8}).columns = 2;
    return grid;
}

void AddSwitch(SceneObject& parent, const std::string& id, bool isOn, std::function<void(bool)> changed) {
    Toggle& toggle = AddBasicToggle(parent, Translate(parent, id));
    // Set silently and before the listener is there, so that building the page writes nothing
    // back.
    toggle.SetOnSilently(isOn);
    toggle.Changed.Add(std::move(changed));
}

void AddTouchSwitches(SceneObject& grid, GameManager& hub) {
    if (!hub.services.device.IsMobile()) return;
    const bool isOn = hub.playerPrefsManager->GetPrefInt(PlayerPrefKey::VIBRATION) == 1;
    AddSwitch(grid, "Settings/Controls/Vibration", isOn, [&hub](bool vibrates) {
        hub.playerPrefsManager->SetPrefInt(PlayerPrefKey::VIBRATION, vibrates ? 1 : 0);
        Vibrate(hub, Haptic::MEDIUM);
    });
}

/// What a slow machine can do without. Whatever the player chooses stays so.
template <class Feature>
void AddFeatureSwitches(SceneObject& grid, PerformanceManager& performance, Feature first,
                        bool (PerformanceManager::*isEnabled)(Feature) const,
                        void (PerformanceManager::*setEnabled)(Feature, bool, bool)) {
    // Walks the enum by number, so its values have to follow each other without gaps and end with
    // END, which gets no switch itself. Features before `first` are left out. The name of each one
    // completes the id of its text, so a new feature needs a translation too.
    for (int number = static_cast<int>(first); number < static_cast<int>(Feature::END); ++number) {
        const auto feature = static_cast<Feature>(number);
        AddSwitch(grid, "Settings/Controls/PerformanceFeature/" + std::string(NameOf(feature)),
                  (performance.*isEnabled)(feature),
                  [&performance, setEnabled, feature](bool isOn) { (performance.*setEnabled)(feature, isOn, true); });
    }
}

}  // namespace

void OptionsUI::OnCreated() {
    // Comes before Refresh(), which shows the pending keys.
    gameManager.inputManager->Bindings().BeginChanges();
    Build();
    Refresh();
}

/// What is typed on another page is no key for this one.
void OptionsUI::OnDisabled() {
    KeyBindings& bindings = gameManager.inputManager->Bindings();
    // Asking for the input that is already waited for ends the waiting; a second tap on its cap
    // makes the same call.
    bindings.WaitForKey(bindings.WaitsFor());
}

void OptionsUI::Build() {
    object.Add<ColumnLayout>(style::GAP).align = LayoutAlign::FILL;
    warning = &AddLabel(object, "");
    warning->style.align = TextAlign::START;

    SceneObject& grid = AddGrid(object, ROW_SIZE);
    for (std::size_t index = 0; index < NUM_ROWS; ++index)
        AddRow(grid, index);

    KeyBindings& bindings = gameManager.inputManager->Bindings();
    AddButton(grid, Translate(object, "Settings/Controls/Reset")).Clicked.Add([&bindings] {
        bindings.ResetKeysToDefault();
    });
    SceneObject& switches = AddGrid(object, SWITCH_SIZE);
    PlayerPrefsManager& prefs = *gameManager.playerPrefsManager;
    AddSwitch(switches, "Settings/Controls/FlipMouse", prefs.GetPrefInt(PlayerPrefKey::INPUT_MOUSE_FLIP) == 1,
              [&prefs](bool isOn) { prefs.SetPrefInt(PlayerPrefKey::INPUT_MOUSE_FLIP, isOn ? 1 : 0); });
    const int ability = static_cast<int>(PlayerPrefKey::INPUT_ABILITY_1);
    const int dash = static_cast<int>(PlayerPrefKey::INPUT_DASH);
    // One preference holds the number of the action for the right button: on means the first
    // ability, off the dash. Any other stored value appears as off, and stays stored until the
    // switch is used.
    AddSwitch(switches, "Settings/Controls/RightButton", prefs.GetPrefInt(PlayerPrefKey::INPUT_RMB_ACTION) == ability,
              [&prefs, ability, dash](bool isOn) {
                  prefs.SetPrefInt(PlayerPrefKey::INPUT_RMB_ACTION, isOn ? ability : dash);
              });
}

void OptionsUI::AddRow(SceneObject& grid, std::size_t index) {
    SceneObject& row = grid.Child("Row");
    row.Add<Image>("interface/field");
    Text& name = AddLabel(row, Translate(object, std::string("Settings/Controls/") + NAMES[index]));
    name.style.align = TextAlign::START;
    // The cap takes 100 and stands 6 from the edge, so keeping 116 free leaves 10 between the name
    // and the cap.
    name.rect.Stretch(18, 0, CAP_SIZE.x + 16, 0);

    SceneObject& cap = AddAt(row, "Cap", {1, 0.5F}, {-6, 0}, CAP_SIZE);
    rows[index].cap = &cap.Add<Image>("interface/button");
    rows[index].key = &AddLabel(cap, "");
    rows[index].key->style.smallestSize = style::SMALL_SIZE * 0.7F;
    rows[index].key->rect.Stretch(6, 6, 6, 2);
    cap.Add<Button>().Clicked.Add(
        [&bindings = gameManager.inputManager->Bindings(), index] { bindings.WaitForKey(KeyBindings::INPUTS[index]); });
}

void OptionsUI::Refresh() {
    const KeyBindings& bindings = gameManager.inputManager->Bindings();
    std::string shared;
    for (std::size_t index = 0; index < NUM_ROWS; ++index) {
        const PlayerPrefKey input = KeyBindings::INPUTS[index];
        const bool waits = bindings.WaitsFor() == input;
        const bool isTwice = bindings.IsPendingTwice(input);
        const std::string key = KeyBindings::Label(bindings.PendingKeyFor(input));
        // The last clash wins: if Up and Left share one key, and Attack and Dash another, all four
        // count as twice but the warning names the key of Dash. Once that is solved, the next
        // refresh names the other.
        if (isTwice) shared = key;
        // Waiting comes before a clash, so a row that waits for a key shows neither its old key
        // nor the red.
        rows[index].cap->color = waits ? style::MAIN_BUTTON : isTwice ? CAP_TWICE : CAP;
        rows[index].key->color = waits ? WAITS : isTwice ? TWICE : style::EDGE;
        rows[index].key->SetText(waits ? "[ . . . ]" : key);
    }
    warning->color = shared.empty() ? style::FAINT_TEXT : Hsv(style::RED, 0.5, 1);
    warning->SetText(shared.empty() ? Translate(object, "Settings/Controls/Explanation")
                                    : Translate(object, "Settings/Controls/Twice", {{"key", shared}}));
}

namespace {

// Another language begins the game anew, which would end a match.
void AddLanguages(SceneObject& column, GameManager& hub) {
    const bool canChooseLanguage =
        !IsMatch(hub.gameState) &&
        hub.sharedGameManager->configurationManager->IsFlagEnabled(ConfigurationManager::Flag::ENABLE_LOCALIZATION);
    if (!canChooseLanguage) return;
    AddPageHeading(column, "Settings/Language");
    column.Child("Languages").Add<LanguageSelectUI>();
}

void AddPictureSwitches(SceneObject& column, const GameManager& hub) {
    PerformanceManager& performance = *hub.performanceManager;
    // On phones the map is only ever opened.
    const InGameFeature first =
        hub.screenManager->IsScreenSmall() ? InGameFeature::BULLET_PARTICLE_TRAILS : InGameFeature::MINIMAP;
    AddPageHeading(column, "Settings/Controls/Picture");
    SceneObject& features = AddGrid(column, SWITCH_SIZE);
    // Starting later in the enum leaves out whatever stands before it, so the order of
    // InGameFeature decides what a small screen is offered.
    AddFeatureSwitches(features, performance, first, &PerformanceManager::IsInGameFeatureEnabled,
                       &PerformanceManager::SetInGameFeatureEnabled);
    AddFeatureSwitches(features, performance, LobbyFeature::GUARDIAN_ANIMATIONS,
                       &PerformanceManager::IsLobbyFeatureEnabled, &PerformanceManager::SetLobbyFeatureEnabled);
}

}  // namespace

void BuildControlsPage(SceneObject& page) {
    GameManager& hub = GameManager::Of(page.scene);
    SceneObject& column = AddPageList(page);
    // Used at two places: without play by touch the keys come right after the languages. With it
    // they come last, and not at all on a mobile device.
    const auto addKeys = [&column] { column.Child("Controls").Add<OptionsUI>(); };
    if (!PlaysByTouch(hub)) {
        AddLanguages(column, hub);
        addKeys();
        return AddPictureSwitches(column, hub);
    }
    // This grid holds the sound switch for everybody who plays by touch, and the one for vibration
    // only on a mobile device.
    SceneObject& grid = AddGrid(column, SWITCH_SIZE);
    AddSoundSwitch(grid);
    AddTouchSwitches(grid, hub);
    AddLanguages(column, hub);
    AddPictureSwitches(column, hub);
    if (!hub.services.device.IsMobile()) addKeys();
}

}  // namespace zandrel
