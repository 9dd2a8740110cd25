/*
 * Builds the four texts of MatchNotices in a column, all hidden until there is something to say.
 */
#include "client/hud/MatchNotices.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

Text& Hide(Text& text) {
    // Kept on one line, so a longer message widens the column instead of breaking.
    text.style.wraps = false;
    text.object.SetActive(false);
    return text;
}

Text& AddNotice(SceneObject& parent, float size) {
    Text& text = AddLabel(parent, "", size);
    text.outline = style::OUTLINE;
    return Hide(text);
}

}  // namespace

void MatchNotices::Build() {
    auto& column = object.Add<ColumnLayout>(4);
    column.fitsWidth = column.fitsHeight = true;
    // Needs no size here, as ShowLastSeconds sets one before it shows the text.
    centerTimeLeftText = &Hide(AddTitle(object, ""));
    respawnText = &Hide(AddTitle(object, "", 30));
    countdown.text = &AddNotice(object, 22);
    admin.text = &AddNotice(object, style::TEXT_SIZE);
}

}  // namespace zandrel
