#pragma once

#include <vector>

#include "engine/ui/Graphic.h"

namespace zandrel {

/// What a text field shows behind its letters: the caret, what is selected, and a line under what is being composed.
/// Areas lie in its object's own space.
class TextCursor final : public Graphic {
public:
    TextCursor() { catchesPointer = false; }

    std::vector<Rectangle> selected;
    std::vector<Rectangle> lines;  // in the colour of the letters

    void Draw(QuadList& quads, float alpha) const override;
};

}  // namespace zandrel
