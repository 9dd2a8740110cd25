#pragma once

#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

class GameManager;

/// Where a building will stand, and whether it may: the cell beside the player to which the player points, or the
/// player's own one when all others are taken.
class BuildPlacement {
public:
    explicit BuildPlacement(GameManager& hub) : gameManager(hub) {}

    /// On the first free cell around the player, best in the wanted direction. For `UNBUILD`, the object that stands
    /// there is to go.
    void Begin(ObjectType type, bool removes, int builderID, Vector2 playerPosition, Vector2 direction);
    /// Without a direction, it stays on the same side of the player.
    void Follow(Vector2 playerPosition, Vector2 direction);

    ObjectType Type() const { return objectType; }
    Vector2 Position() const { return position; }
    bool IsValid() const { return isValid; }

private:
    Vector2 FindOpenDirection(Vector2 playerPosition, Vector2 wanted) const;
    bool IsValidAt(Vector2 place) const;
    bool IsOwnObjectAt(Vector2 place) const;

    GameManager& gameManager;
    ObjectType objectType = ObjectType::UNINITIALIZED;
    bool isForRemoval = false;
    int ownerID = 0;
    Vector2 side;  // from the player; zero for the player's own cell
    Vector2 position;
    bool isValid = false;
};

}  // namespace zandrel
