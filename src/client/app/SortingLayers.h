#pragma once

#include "engine/draw/Layers.h"

namespace zandrel {

/// Names the layers of everything that a match draws, from back to front.
void SetSortingLayers(Layers& layers);

}  // namespace zandrel
