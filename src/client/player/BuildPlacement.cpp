/*
 * Chooses the cell for a building and tells whether it may stand there. Begin stores what is to be
 * built or removed and searches for a side; Follow turns that side, or a newer direction, into a
 * snapped position and checks it. Both rely on IsValidAt, which reads the stored type, removal
 * flag and owner, so Begin has to come before Follow.
 */
#include "client/player/BuildPlacement.h"

#include <algorithm>
#include <array>

#include "client/app/GameManager.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/KessExtensions.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void BuildPlacement::Begin(ObjectType type, bool removes, int builderID, Vector2 playerPosition, Vector2 direction) {
    objectType = type;
    isForRemoval = removes;
    ownerID = builderID;
    // The search asks IsValidAt, so the three fields above must be set first.
    side = FindOpenDirection(playerPosition, direction);
    Follow(playerPosition, side);
}

void BuildPlacement::Follow(Vector2 playerPosition, Vector2 direction) {
    constexpr float DEAD_ZONE = 0.25F;
    // When FindOpenDirection gives zero, side stays zero and means the player's own cell. A turn
    // does not search again: it can lead onto a taken cell, and then isValid is false.
    if (direction.Length() > DEAD_ZONE) side = direction.Normalized();
    position = ToEngine(gameManager.sharedGameManager->gridManager->SnapPointToGrid(ToKess(playerPosition + side)));
    isValid = IsValidAt(position);
}

Vector2 BuildPlacement::FindOpenDirection(Vector2 playerPosition, Vector2 wanted) const {
    constexpr float DIAGONAL = 0.70710677F;
    constexpr Vector2 OWN_CELL;
    std::array<Vector2, 8> sides{{{0, 1},
                                  {DIAGONAL, DIAGONAL},
                                  {1, 0},
                                  {DIAGONAL, -DIAGONAL},
                                  {0, -1},
                                  {-DIAGONAL, -DIAGONAL},
                                  {-1, 0},
                                  {-DIAGONAL, DIAGONAL}}};
    const auto agreement = [wanted](Vector2 way) { return way.x * wanted.x + way.y * wanted.y; };
    // A wanted (1, 0) puts right first with 1, then the two right diagonals with about 0.71. Equal
    // ones keep the order above, so without a direction the search starts at (0, 1).
    std::stable_sort(sides.begin(), sides.end(),
                     [&](Vector2 one, Vector2 other) { return agreement(one) > agreement(other); });
    const auto open =
        std::find_if(sides.begin(), sides.end(), [&](Vector2 way) { return IsValidAt(playerPosition + way); });
    return open == sides.end() ? OWN_CELL : *open;
}

bool BuildPlacement::IsValidAt(Vector2 place) const {
    if (isForRemoval) return IsOwnObjectAt(place);
    return gameManager.sharedGameManager->IsValidBuildPosition(ToKess(place), objectType);
}

bool BuildPlacement::IsOwnObjectAt(Vector2 place) const {
    const SharedGameManager& shared = *gameManager.sharedGameManager;
    const int id = shared.gridManager->GetServerIDAtSnappedPosition(ToKess(place));
    // Id 0 counts as an empty cell and is not looked up.
    const ClientPhysicsComponent* object = id != 0 ? gameManager.GetPhysicsComponentByServerID(id) : nullptr;
    return object && object->GetOwnerServerID() == ownerID &&
           shared.gameData->IsGameGridObjectType(object->GetObjectType());
}

}  // namespace zandrel
