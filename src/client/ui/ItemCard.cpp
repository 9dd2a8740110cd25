/*
 * Builds item cards out of nested rectangles, and the small decorations that go on cards or behind
 * pictures. One MetaIDItem sits on the card itself, and the widgets on the card and below find it
 * through their parents, so setting that item updates ground, picture, name and level together.
 * The name and the amount share one line at the bottom, and only one of them is visible at a time.
 */
#include "client/ui/ItemCard.h"

#include <algorithm>

#include "client/app/LumoLocalizedBehaviour.h"
#include "client/ui/MetaIDItem.h"
#include "client/ui/MetaIDWidgets.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void ItemCard::SetAmount(std::string_view text) const {
    amount.SetText(text);
    amount.object.SetActive(true);
    // Narrow cards start with the whole line hidden, so showing the label alone would not be
    // enough there.
    amount.object.Parent()->SetActive(true);
    name.object.SetActive(false);
}

ItemCard AddItemCard(SceneObject& parent, MetaID shown, Vector2 size) {
    constexpr float SMALLEST_WITH_NAME = 100;
    // A card 214 high would get 83 and is held at 51, one of 100 gets 39, and anything below about
    // 67 stays at 26.
    const float lineHeight = std::clamp(size.y * 0.39F, 26.0F, 51.0F);  // for two lines
    SceneObject& card = AddRectangle(parent, "Item", size);
    card.Add<LayoutSize>(size.x, size.y);
    auto& item = card.Add<MetaIDItem>(shown);
    card.Add<Image>("interface/card");
    card.Add<MetaIDRarityColor>(1.0F);

    SceneObject& picture = card.Child("Picture");
    picture.Rect().Stretch(14, lineHeight + 16, 14, 14);
    picture.Add<MetaIDImage>();
    SceneObject& line = card.Child("Line");
    line.Rect().SetAnchors({0, 0}, {1, 0});
    line.Rect().SetPivot({0.5F, 0});
    line.Rect().SetSizeDelta({-8, lineHeight});
    line.Rect().SetAnchoredPosition({0, 15});
    Image& ground = line.Add<Image>("interface/tab");
    ground.color = style::EDGE.WithAlpha(0.5F);
    ground.catchesPointer = false;

    Text& name = AddLabel(line, "", style::TEXT_SIZE);
    name.style.smallestSize = 11;
    name.rect.Stretch(2, 0, 2, 0);
    name.object.Add<MetaIDName>();
    if (size.x < SMALLEST_WITH_NAME) {  // nobody could read it
        line.SetActive(false);
        // Without the line the picture takes over its room, with an even margin of 8.
        picture.Rect().Stretch(8, 8, 8, 8);
    }
    Text& amount = AddTitle(line, "", 25);
    amount.style.smallestSize = 14;
    amount.rect.Stretch(6, 2, 6, 2);
    amount.object.SetActive(false);
    AddLevelSign(card);
    return {item, name, amount};
}

void AddLight(SceneObject& place, float height) {
    const auto add = [&place](Vector2 size, Vector2 middle, const Color& color) {
        Image& image = AddImage(place, "Disc", "interface/disc", {0.5F, 0.5F}, middle, size);
        image.color = color;
        image.catchesPointer = false;
    };
    // Sizes are shares of the height: for 100, the light is 86 across and the shadow a flat 76 by
    // 16, its middle 42 below the centre.
    add(Vector2{0.86F, 0.86F} * height, {}, WHITE.WithAlpha(0.18F));
    add(Vector2{0.76F, 0.16F} * height, {0, -0.42F * height}, style::EDGE.WithAlpha(0.3F));
}

void AddLevelSign(SceneObject& card) {
    constexpr float SIZE = 58;
    Image& mark = AddImage(card, "Level", "interface/diamond", {0, 1}, {SIZE * 0.4F, -SIZE * 0.4F}, {SIZE, SIZE});
    mark.color = style::MARK;
    mark.catchesPointer = false;
    AddTitle(mark.object, "", 23).rect.SetAnchoredPosition({0, 2});
    // It sits on the diamond and not on the label, so that hiding the level hides its ground too.
    // The number is written to the label added just before.
    mark.object.Add<MetaIDLevel>();
}

SceneObject& AddNewSign(SceneObject& card) {
    Image& ground = AddImage(card, "New", "interface/tab", {1, 1}, {-44, -13}, {92, 34});
    ground.color = style::CLOSE;
    ground.catchesPointer = false;
    SceneObject& sign = ground.object;
    sign.transform.SetLocalRotation(-8);
    Text& word = AddLabel(sign, "", style::SMALL_SIZE);
    word.outline = style::OUTLINE;
    word.style.smallestSize = 12;
    word.rect.Stretch(4, 2, 4, 2);
    word.object.Add<LumoLocalizedText>("Generic/New");
    return sign;
}

}  // namespace zandrel
