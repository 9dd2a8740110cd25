/*
 * Builds the common pieces of social lists, so that their rows line up. `AddSocialRow` puts a
 * horizontal layout on a row, and the other pieces are added to it as children, from left to right
 * in the order of the calls. Each takes its height from `SOCIAL_BUTTON`, while the name takes up
 * the width that is left.
 */
#include "client/people/SocialLooks.h"

#include "client/ui/BasicButton.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

void AddSocialRow(SceneObject& row, float height) {
    row.Add<LayoutSize>(std::nullopt, height);
    row.Add<Image>("interface/tab").color = style::WELL.WithAlpha(0.8F);
    row.Add<RowLayout>(8).padding = {10, 4, 8, 4};
}

NameAndLine AddNameAndLine(SceneObject& row) {
    SceneObject& place = row.Child("Name");
    // It asks for no width of its own and only grows, so a long name cannot push the buttons out
    // of the row; it shrinks to size 13 and is then shortened.
    place.Add<LayoutSize>(0, SOCIAL_BUTTON).widthGrowth = 1;
    auto& column = place.Add<ColumnLayout>();
    column.padding = {6, 0, 0, 0};
    column.align = LayoutAlign::FILL;
    column.spread = LayoutAlign::MIDDLE;
    const auto add = [&place](float size) -> Text& {
        Text& text = AddLabel(place, "", size);
        text.style.align = TextAlign::START;
        text.style.wraps = false;
        text.style.smallestSize = 13;
        text.style.shortens = true;
        text.object.Add<LayoutSize>(0, SOCIAL_BUTTON / 2);
        return text;
    };
    // The name must be made before the line, since the column stacks them in this order.
    Text& name = add(20);
    return {name, add(16)};
}

Text& AddCount(SceneObject& row, std::string_view picture, float width) {
    constexpr float ICON = 30;
    SceneObject& place = AddPlace(row, "Count", width);
    AddImage(place, "Icon", picture, {0, 0.5F}, {ICON / 2, 0}, {ICON, ICON}).catchesPointer = false;
    Text& count = AddLabel(place, "", style::TEXT_SIZE);
    count.style.align = TextAlign::START;
    count.style.wraps = false;
    count.style.smallestSize = 11;
    // Keeps the number clear of the icon: of a width of 104, 70 remain for it.
    count.rect.Stretch(ICON + 4, 0, 0, 0);
    return count;
}

Text& AddMedals(SceneObject& row) {
    Text& count = AddCount(row, "icons/medal");
    count.color = Hsv(style::GOLD, 0.52, 1);
    return count;
}

SceneObject& AddPlace(SceneObject& row, const char* name, float width) {
    SceneObject& place = row.Child(name);
    place.Add<LayoutSize>(width, SOCIAL_BUTTON);
    return place;
}

BasicButton& AddRowButton(SceneObject& place) {
    BasicButton& button = AddBasicButton(place, "");
    // The size comes from the place's `LayoutSize`; the button only follows it.
    button.object.Rect().Stretch();
    button.label.style.size = 20;
    button.label.style.smallestSize = 11;
    button.label.rect.Stretch(13, 8, 13, 2);
    return button;
}

BasicButton& AddCrossButton(SceneObject& place) {
    BasicButton& button = AddRowButton(place);
    button.SetColor(FAINT_BUTTON);
    AddImage(button.object, "Cross", "interface/icon-close", {0.5F, 0.5F}, {0, 3}, {28, 28}).catchesPointer = false;
    return button;
}

bool IsAtEnd(const ScrollView& messages) {
    constexpr float NEAR = 20;
    const float hidden = messages.content->Rect().Height() - messages.object.Rect().Height();
    // The position is 0 at the end and is a share of what is hidden. With 500 of content in a view
    // of 300, 200 are hidden: 0.05 is 10 away and counts as the end, 0.5 is 100 away and does not.
    // Content that fits is at its end anyway.
    return hidden <= NEAR || messages.Position().y * hidden <= NEAR;
}

}  // namespace zandrel
