/*
 * Sets the drawing order by position in the list: moving a name changes what covers what.
 */
#include "client/app/SortingLayers.h"

namespace zandrel {

void SetSortingLayers(Layers& layers) {
    layers.Set({"Background", "Decorations", "Players", "Enemies", "Walls", "Fog", "Projectiles", "Interface", "Map",
                "Start"});
}

}  // namespace zandrel
