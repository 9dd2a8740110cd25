/*
 * Builds the description panel as a column of fixed width whose height follows its lines. The
 * column takes them in the order they are made, so moving a call moves the line on screen. The
 * texts stay empty here, except for the drop hint, which never changes with the ability.
 */
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/hud/AbilityDescriptionsUINew.h"
#include "client/hud/ResourceUI.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float PANEL_WIDTH = 300;
// As many counters as are made in advance; ShowCosts reuses them and adds no more.
constexpr std::size_t MOST_COSTS = 2;

Text& AddLine(SceneObject& parent, float size) {
    Text& line = AddLabel(parent, "", size);
    line.style.align = TextAlign::START;
    line.catchesPointer = false;
    return line;
}

}  // namespace

void AbilityDescriptionsUINew::Build() {
    auto& ground = object.Add<Image>("interface/panel");
    ground.color.a = 0.94F;
    ground.catchesPointer = false;
    // Only the width is given, the height is left to the column.
    object.Add<LayoutSize>(PANEL_WIDTH, std::nullopt);
    auto& column = object.Add<ColumnLayout>(6);
    column.padding = LayoutGroup::Padding::All(16);
    column.align = LayoutAlign::START;
    column.fitsHeight = true;

    titleText = &AddLine(object, 22);
    titleText->color = style::MARK;
    abilityLevelText = &AddLine(object, 16);
    descriptionText = &AddLine(object, 17);
    costs = &object.Child("Costs");
    auto& row = costs->Add<RowLayout>(14);
    row.fitsWidth = row.fitsHeight = true;
    while (costObjects.size() < MOST_COSTS)
        costObjects.push_back(&ResourceUI::Add(*costs, StatisticType::MANA, 26));
    // Shares the row with the counters and is added after them, so it stands behind the prices.
    limitText = &AddLine(*costs, 17);
    rightClickText = &AddLine(object, 15);
    rightClickText->color = style::FAINT_TEXT;
    rightClickText->object.Add<LumoLocalizedText>("InGame/DropAbilityHint");
}

}  // namespace zandrel
