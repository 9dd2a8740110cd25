/*
 * Mixes colour, tint and surrounding alpha into the paint for drawing.
 */
#include "engine/ui/Graphic.h"

namespace zandrel {

Pigment Graphic::Paint(float alpha) const {
    Color shown = color * tint;
    shown.a *= alpha;
    return shown;
}

}  // namespace zandrel
