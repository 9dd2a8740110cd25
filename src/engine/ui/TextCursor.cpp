/*
 * Draws coloured rectangles in the object's own space: first the selected areas, then the lines
 * over them, both faded by the given alpha.
 */
#include "engine/ui/TextCursor.h"

#include "engine/draw/QuadList.h"
#include "engine/ui/Style.h"

namespace zandrel {

void TextCursor::Draw(QuadList& quads, float alpha) const {
    quads.Use(nullptr);
    const Rectangle whole{0, 0, 1, 1};
    for (const Rectangle& area : selected)
        quads.Add(transform.World(), area, whole, style::SELECTION.WithAlpha(style::SELECTION.a * alpha));
    for (const Rectangle& line : lines)
        quads.Add(transform.World(), line, whole, Paint(alpha));
}

}  // namespace zandrel
