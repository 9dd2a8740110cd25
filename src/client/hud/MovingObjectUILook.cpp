/*
 * Builds the panel that hangs over a moving object: three stacked bars, and above them a column
 * with speech bubble, icons, level and name. BuildPanel is the builder behind LOOK; it leaves
 * pointers to the parts in MovingObjectUI, through which other code such as OverheadPanels reaches
 * them. Positions are measured from a root of no size, with y going up. LiftName later moves the
 * column as a whole and leaves the bars where they are.
 */
#include "client/hud/EmoteButton.h"
#include "client/hud/MovingObjectUI.h"
#include "client/hud/ResourceUI.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/ui/Bar.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float WIDTH = 66;
/// Of the health bar; helmets reach up to it.
constexpr float BOTTOM = 12;
constexpr float HEALTH_HEIGHT = 12;
constexpr float CHARGE_HEIGHT = 9;
constexpr float DASH_HEIGHT = 8;
constexpr float NAME_SIZE = 15;
constexpr float ICON_SIZE = 26;
constexpr float EMOTE_SIZE = 48;

// The pivot is the middle of the upper edge, so `top` is where the bar ends and `height` extends
// down from there.
Bar& AddBar(SceneObject& parent, const char* name, float height, float top) {
    SceneObject& made = AddRectangle(parent, name, {WIDTH, height});
    made.Rect().SetPivot({0.5F, 1});
    made.Rect().SetAnchoredPosition({0, top});
    return made.Add<Bar>();
}

Text& AddLine(SceneObject& parent) {
    Text& line = AddLabel(parent, "", NAME_SIZE);
    line.outline = 2.2F;
    line.outlineColor = style::EDGE;
    line.style.wraps = false;
    return line;
}

// Starts out inactive, so whoever gives it something to show must activate it as well. An empty
// `picture` leaves the sprite unset, for icons whose picture is chosen later.
Image& AddIcon(SceneObject& parent, const char* picture, float size) {
    auto& icon = AddRectangle(parent, "Icon", {size, size}).Add<Image>();
    if (*picture) icon.sprite = parent.scene.sprites.Find(picture);
    icon.keepsAspect = true;
    icon.catchesPointer = false;
    icon.object.SetActive(false);
    return icon;
}

/// A bubble with a tail that points to whom it belongs to.
void AddSpeech(SceneObject& above, MovingObjectUI& panel) {
    constexpr Vector2 TAIL{24, 17};
    constexpr float EDGE = 4;  // of the bubble; the tail opens it
    SceneObject& made = above.Child("Speech");
    panel.speech = &made.Add<ElementGroup>();
    // Negative spacing pulls bubble and tail together, so that they overlap by the 4 units of the
    // edge.
    made.Add<ColumnLayout>(-EDGE);
    SceneObject& bubble = made.Child("Bubble");
    bubble.Add<Image>("interface/bubble");
    bubble.Add<RowLayout>(5).padding = {12, 8, 12, 8};
    panel.emoteDisplay = &EmoteButton::Add(AddIcon(bubble, "", EMOTE_SIZE).object);
    panel.phrasePicture = &AddIcon(bubble, "", ICON_SIZE);
    panel.chatMessageText = &AddLabel(bubble, "", NAME_SIZE);
    panel.chatMessageText->color = style::EDGE;
    panel.chatMessageText->outline = 0;
    panel.chatMessageText->object.Add<LayoutSize>();
    AddRectangle(made, "Tail", TAIL).Add<Image>("interface/bubble-tail");
    // The phrase picture inside is inactive on its own account, so showing it takes activating
    // both.
    made.SetActive(false);
}

// Names and icons pile up above the health bar, what only the player has hangs below.
void BuildPanel(SceneObject& object) {
    object.Rect().SetSize({0, 0});
    object.Add<ScavenoRecyclableObject>();
    auto& panel = object.Add<MovingObjectUI>();
    panel.group = &object.Add<ElementGroup>();
    panel.group->catchesPointer = false;

    // Neighbouring bars overlap by 1: health covers 12 to 24, charge 4 to 13 and dash -3 to 5.
    // Whoever changes one height must check the offsets of the others.
    panel.dash = &AddBar(object, "Dash", DASH_HEIGHT, BOTTOM + 2 - CHARGE_HEIGHT);
    panel.attackCharge = &AddBar(object, "Charge", CHARGE_HEIGHT, BOTTOM + 1);
    panel.attackCharge->color = Color::Hex(0xFFCC33);
    panel.attackCharge->ground = Color::Hex(0x4B4431);
    panel.attackCharge->firstPartColor = Color::Hex(0xFF3232);
    panel.health = &AddBar(object, "Health", HEALTH_HEIGHT, BOTTOM + HEALTH_HEIGHT);

    SceneObject& above = AddRectangle(object, "Above", {0, 0});
    // Pivoted at its lower edge, the column grows upwards when speech or icons appear, and its
    // foot stays on the health bar.
    above.Rect().SetPivot({0.5F, 0});
    panel.above = &above;
    // Works through `panel.above`, so it has to come after that is set.
    panel.LiftName(0);
    auto& column = above.Add<ColumnLayout>();
    column.fitsWidth = column.fitsHeight = true;
    AddSpeech(above, panel);
    panel.icons = &above.Child("Icons");
    panel.icons->Add<RowLayout>(2);
    panel.crownImage = &AddIcon(*panel.icons, "icons/crown", ICON_SIZE);
    panel.selectedAbilityImage = &AddIcon(*panel.icons, "", ICON_SIZE);
    panel.silencedIcon = &AddIcon(*panel.icons, "icons/silenced", ICON_SIZE);
    panel.carriedGold = &ResourceUI::Add(*panel.icons, StatisticType::GOLD, ICON_SIZE * 0.8F);
    panel.levelText = &AddLine(above);
    panel.playerNameText = &AddLine(above);
}

}  // namespace

// Replaces the former lift and does not add to it: 0 puts the column's foot at 24, the upper edge
// of the health bar, and 18 puts it at 42.
void MovingObjectUI::LiftName(float height) {
    above->Rect().SetAnchoredPosition({0, BOTTOM + HEALTH_HEIGHT + height});
}

const Template MovingObjectUI::LOOK{"OverheadPanel", BuildPanel};

}  // namespace zandrel
