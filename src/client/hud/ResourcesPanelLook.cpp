/*
 * Fills the resource panel with a row that fits its content: a bar for mana, then the gold
 * counter. It keeps pointers to the bar, its text and the counter, so that other code of the panel
 * can change what they show.
 */
#include "client/hud/ResourceUI.h"
#include "client/hud/ResourcesPanel.h"
#include "client/ui/Bar.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void ResourcesPanel::Build() {
    constexpr Vector2 BAR_SIZE{212, 24};
    constexpr float DROP_SIZE = 36;
    auto& row = object.Add<RowLayout>(style::GAP);
    row.fitsWidth = row.fitsHeight = true;

    SceneObject& mana = AddRectangle(object, "Mana", BAR_SIZE);
    manaSlider = &mana.Add<Bar>();
    manaSlider->color = Color::Hex(0x5B8DFF);
    manaSlider->ground = Color::Hex(0x15303C);
    manaSlider->edge = 3;
    Image& picture = AddImage(mana, "Drop", GetSpriteForResourceType(StatisticType::MANA), {0, 0.5F}, {2, 2},
                              {DROP_SIZE, DROP_SIZE});
    // The drop is mere decoration, so it lets the pointer through.
    picture.catchesPointer = false;
    manaText = &AddLabel(mana, "");
    manaText->outline = 2;
    manaText->rect.Stretch();

    gold = &ResourceUI::Add(object, StatisticType::GOLD, 28);
    gold->amountText->outline = style::OUTLINE;
}

}  // namespace zandrel
