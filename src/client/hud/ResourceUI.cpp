/*
 * Shows a resource as an icon with an amount beside it. Add builds the row and picks the first
 * icon through Show; after that, owners call SetValue as amounts change, and the text is only
 * rewritten when the number differs.
 */
#include "client/hud/ResourceUI.h"

#include <string>
#include <utility>

#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

std::string_view GetSpriteForResourceType(StatisticType resource) {
    switch (resource) {
        case StatisticType::WOOD:
            return "objects/loot-wood";
        case StatisticType::STONE:
            return "objects/loot-stone";
        case StatisticType::MANA:
            return "icons/mana";
        case StatisticType::GOLD:
            return "icons/gold";
        default:
            return "";
    }
}

// Icon and text scale with `height`: at 20 the gap is 2.5 and the text size 16. Show has to come
// after `resourceImage` is set, as it works through it.
ResourceUI& ResourceUI::Add(SceneObject& parent, StatisticType resource, float height) {
    SceneObject& made = AddRectangle(parent, "Resource", {height, height});
    auto& row = made.Add<RowLayout>(height / 8);
    row.fitsWidth = row.fitsHeight = true;
    auto& counter = made.Add<ResourceUI>();
    counter.resourceImage = &AddRectangle(made, "Icon", {height, height}).Add<Image>();
    counter.resourceImage->keepsAspect = true;
    counter.resourceImage->catchesPointer = false;
    counter.amountText = &AddLabel(made, "0", height * 0.8F);
    counter.Show(resource);
    return counter;
}

// A statistic without a picture hides the icon and leaves the amount in view.
void ResourceUI::Show(StatisticType resource) {
    const std::string_view picture = GetSpriteForResourceType(resource);
    resourceImage->object.SetActive(!picture.empty());
    if (!picture.empty()) resourceImage->sprite = scene.sprites.Find(picture);
}

void ResourceUI::SetValue(int amount) {
    // The exchange stores the new amount and yields the old one, so equal values in a row build no
    // string.
    if (std::exchange(shownAmount, amount) != amount) amountText->SetText(std::to_string(amount));
}

}  // namespace zandrel
