#pragma once

#include <string>

#include "schema/Types.h"

namespace zandrel {

class ConfigurationManager;
class GameManager;
class SpriteIndex;

/// A guardian in a skin, or as usual while nobody has drawn that one.
std::string GuardianDrawing(const SpriteIndex& sprites, ObjectType character, int skinID);

/// Somebody of this match, in the skin that they have chosen.
std::string DrawingOfPlayer(const GameManager& hub, int serverID);
/// The one that the player has chosen for the next match.
std::string DrawingOfOwnGuardian(const GameManager& hub);

/// How an item of the catalogue is drawn.
struct ItemLook {
    std::string name;
    /// For a `FigureImage` instead of an `Image`.
    bool isFigure = false;
};

ItemLook LookOfItem(const SpriteIndex& sprites, const ConfigurationManager& configuration, MetaID id);

}  // namespace zandrel
