/*
 * Makes a hidden label above an object and shows it for a moment with new words.
 */
#include "client/ui/Tip.h"

#include "client/ui/UIUtility.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

Text& AddTip(SceneObject& owner, Vector2 size) {
    SceneObject& tip = AddRectangle(owner, "Tip", size);
    // Its lower edge hangs on the owner's upper edge, 8 units above it.
    tip.Rect().SetAnchors({0.5F, 1});
    tip.Rect().SetPivot({0.5F, 0});
    tip.Rect().SetAnchoredPosition({0, 8});
    Image& ground = tip.Add<Image>("interface/tab");
    ground.color = style::EDGE;
    ground.catchesPointer = false;
    Text& text = AddLabel(tip, "");
    text.style.smallestSize = style::TEXT_SIZE;
    text.rect.Stretch(14, 6, 14, 6);
    tip.SetActive(false);
    return text;
}

void ShowTip(Text& tip, std::string_view words) {
    tip.SetText(words);
    // Shows the text's parent, ground included, so the text must be one that AddTip returned.
    UIUtility::DisplayAndFadeTooltip(*tip.object.Parent());
}

}  // namespace zandrel
