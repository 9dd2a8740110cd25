#pragma once

#include "authoring/Picture.h"

namespace zandrel {

struct MapSource;

/// The map from above with a key that names and counts what stands on it.
Picture DrawMap(const MapSource& map);

}  // namespace zandrel
