#pragma once

#include <string>

#include "schema/Types.h"

namespace zandrel {

class ConfigurationManager;
class SpriteIndex;

/// A guardian in a skin, or as usual while nobody has drawn that one.
std::string GuardianDrawing(const SpriteIndex& sprites, ObjectType character, int skinID);

std::string TombstonePicture(MetaID tombstone);
/// Marks that nobody has drawn share a sign.
std::string MarkPicture(const SpriteIndex& sprites, MetaID mark);

/// How an item of the catalogue is drawn.
struct ItemPicture {
    std::string name;
    /// For a `FigureImage` instead of an `Image`.
    bool isFigure = false;
};

ItemPicture PictureOfItem(const SpriteIndex& sprites, const ConfigurationManager& configuration, MetaID id);

}  // namespace zandrel
