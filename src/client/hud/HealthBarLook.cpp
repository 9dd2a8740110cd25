/*
 * Defines the template from which health bars are made: the bar itself, the level beside it and
 * the action above. BuildBar fills in the public pointers of HealthBar, which its methods use
 * without a check, so each of them must be set here.
 */
#include "client/hud/HealthBar.h"
#include "client/hud/ResourceUI.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/ui/Bar.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Vector2 BAR_SIZE{58, 11};
constexpr float LETTERS = 15;

// The action stands above the bar, the level at its end.
void BuildBar(SceneObject& object) {
    object.Rect().SetSize({0, 0});
    // HealthBar binds its despawning to this component in OnCreated, so it is added first.
    object.Add<ScavenoRecyclableObject>();
    auto& bar = object.Add<HealthBar>();
    bar.group = &object.Add<ElementGroup>();
    bar.group->catchesPointer = false;
    bar.health = &AddRectangle(object, "Health", BAR_SIZE).Add<Bar>();

    bar.levelText = &AddLabel(object, "", LETTERS);
    bar.levelText->outline = style::OUTLINE;
    bar.levelText->color = style::MARK;
    bar.levelText->style.wraps = false;
    // From the middle, half the bar and one letter size to the right: 29 + 15 = 44.
    bar.levelText->rect.SetAnchoredPosition({BAR_SIZE.x / 2 + LETTERS, 0});

    SceneObject& action = AddRectangle(object, "Action", {0, 0});
    // Held by the middle of its lower edge, the action grows upwards and to both sides and never
    // down over the bar.
    action.Rect().SetPivot({0.5F, 0});
    action.Rect().SetAnchoredPosition({0, BAR_SIZE.y});
    auto& ground = action.Add<Image>("interface/pill");
    ground.color = style::EDGE.WithAlpha(0.78F);
    ground.borderPixelsPerUnit = 1.2F;
    auto& row = action.Add<RowLayout>(style::GAP / 2);
    row.padding = {12, 4, 12, 4};
    row.fitsWidth = row.fitsHeight = true;
    bar.action = &action;
    bar.actionText = &AddLabel(action, "", LETTERS);
    bar.actionText->style.wraps = false;
    // Gold is only what it starts with; ShowAction sets the resource each time.
    bar.actionCost = &ResourceUI::Add(action, StatisticType::GOLD, 20);
    action.SetActive(false);
}

}  // namespace

const Template HealthBar::LOOK{"HealthBar", BuildBar};

}  // namespace zandrel
