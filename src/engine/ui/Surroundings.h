#pragma once

#include <optional>

#include "engine/scene/Rectangle.h"

namespace zandrel {

/// What an element has from those that it lies below.
struct Surroundings {
    float alpha = 1;
    bool usable = true;             // its controls react
    bool catchesPointer = true;     // otherwise fingers and the mouse reach what lies behind
    std::optional<Rectangle> clip;  // in the world; nothing outside is shown or touched

    void Clip(const Rectangle& area) { clip = clip ? clip->Overlap(area) : area; }
};

}  // namespace zandrel
