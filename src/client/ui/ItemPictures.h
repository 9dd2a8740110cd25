#pragma once

#include <string>

#include "schema/Types.h"

namespace zandrel {

class ConfigurationManager;
class SpriteIndex;

/// A guardian in a skin, or as usual while nobody has drawn that one.
std::string GuardianDrawing(const SpriteIndex& sprites, ObjectType character, int skinID);

/// How an item of the catalogue is drawn.
struct ItemLook {
    std::string name;
    /// For a `FigureImage` instead of an `Image`.
    bool isFigure = false;
};

ItemLook LookOfItem(const SpriteIndex& sprites, const ConfigurationManager& configuration, MetaID id);

}  // namespace zandrel
