/*
 * Builds and fills a pill with an icon, words and a time. Two pill images lie inside each other:
 * the outer one gives the edge, the inner one the ground for the content. `Add` leaves it hidden
 * until the first `Show`, which replaces both texts at once.
 */
#include "client/hud/InfoPill.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

InfoPill& InfoPill::Add(SceneObject& parent, const char* picture, const Color& ground) {
    constexpr float ICON_SIZE = 32;
    constexpr float EDGE = 3;
    SceneObject& made = AddRectangle(parent, "InfoPill", {208, 44});
    auto& edge = made.Add<Image>("interface/pill");
    edge.color = style::EDGE;
    edge.catchesPointer = false;
    auto& row = made.Add<RowLayout>(style::GAP / 2);
    // The inner pill stays 3 away from each side, and that ring of the outer image is what is seen
    // as the edge.
    row.padding = LayoutGroup::Padding::All(EDGE);
    row.fitsWidth = row.fitsHeight = true;

    SceneObject& inside = made.Child("Inside");
    auto& fill = inside.Add<Image>("interface/pill");
    fill.color = ground;
    fill.catchesPointer = false;
    auto& content = inside.Add<RowLayout>(style::GAP / 2);
    content.padding = {8, 3, 16, 3};

    auto& pill = made.Add<InfoPill>();
    auto& icon = AddRectangle(inside, "Icon", {ICON_SIZE, ICON_SIZE}).Add<Image>(picture);
    icon.keepsAspect = true;
    icon.catchesPointer = false;
    pill.words = &AddLabel(inside, "");
    pill.time = &AddTitle(inside, "", 22);
    // Longer words make the pill wider, not higher.
    pill.words->style.wraps = pill.time->style.wraps = false;
    made.SetActive(false);
    return pill;
}

void InfoPill::Show(std::string_view newWords, std::string_view newTime) {
    words->SetText(newWords);
    words->object.SetActive(!newWords.empty());
    time->SetText(newTime);
    // Without a second argument the time is empty, so a time from an earlier call goes away, too.
    time->object.SetActive(!newTime.empty());
    object.SetActive(true);
}

void InfoPill::Hide() {
    object.SetActive(false);
}

}  // namespace zandrel
