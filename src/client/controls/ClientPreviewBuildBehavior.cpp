/*
 * Shows where the local player would build: a grid of cells around the player, a ghost of the
 * object in the chosen cell and a sign that tells whether it can be built now. The pictures are
 * made once under a common parent, which OnFrame switches on only in building mode with a valid
 * aim. Show then moves and colours them in each such frame from the player's BuildPlacement, which
 * decides the type and the place.
 */
#include "client/controls/ClientPreviewBuildBehavior.h"

#include <cmath>

#include "client/app/GameManager.h"
#include "client/controls/InputManager.h"
#include "client/controls/TactraManager.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/PictureName.h"
#include "client/player/BuildPlacement.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/RotationUtil.h"

namespace zandrel {

namespace {

constexpr Color VALID = Color::Hex(0x00D300);
constexpr Color INVALID = Color::Hex(0xFF0000);

SpriteRenderer& AddPicture(SceneObject& parent, const char* sprite, const char* layer, int order) {
    auto& made = parent.Child("Picture").Add<SpriteRenderer>(sprite);
    made.SetLayer(layer);
    made.SetOrder(order);
    return made;
}

/// Half of the picture, half of the colour.
void Dye(SpriteRenderer& picture, const Color& color) {
    // The grey tint and the halved flash are meant to add up: a green of 0.83 gives a flash of
    // 0.41 over the darkened picture, so its shape stays visible.
    picture.color = {0.5F, 0.5F, 0.5F, 0.85F};
    picture.flash = {color.r / 2, color.g / 2, color.b / 2, 1};
}

}  // namespace

void ClientPreviewBuildBehavior::OnCreated() {
    all = &object.Child("Preview");
    // The grid lies one order below the chosen cell on the same layer, so the colour of the choice
    // is not covered.
    for (SpriteRenderer*& cell : cells)
        cell = &AddPicture(*all, "previews/cell", "Decorations", -9);
    chosenCell = &AddPicture(*all, "previews/cell-chosen", "Decorations", -8);
    ghost = &AddPicture(*all, "previews/cell", "Decorations", 0);
    arrow = &AddPicture(*all, "effects/push-arrow", "Projectiles", 0);
    possible = &AddPicture(*all, "previews/possible", "Projectiles", 1);
    impossible = &AddPicture(*all, "previews/impossible", "Projectiles", 1);
    all->SetActive(false);
}

void ClientPreviewBuildBehavior::OnFrame() {
    const PlayerHandler* player = gameManager.localPlayer;
    const bool isBuilding = player && player->playerMode == PlayerHandler::PlayerMode::BUILDING && IsAimed();
    all->SetActive(isBuilding);
    if (isBuilding) Show(*player);
}

/// A finger that lets go in the middle of its stick builds nothing.
bool ClientPreviewBuildBehavior::IsAimed() const {
    constexpr float DEAD_ZONE = 0.25F;
    const InputManager& input = *gameManager.inputManager;
    return !input.PlaysByTouch() || input.Touches().aimstickDirection.Length() > DEAD_ZONE;
}

/// There may be room for it and no mana, or the player still has to wait.
bool ClientPreviewBuildBehavior::CanBuild(const PlayerHandler& player) const {
    // The place is checked first. Free building skips the question about the ability, but never
    // the one about the place.
    return player.Placement().IsValid() &&
           (Shared().gameData->freeBuildingForCastleLayout || player.Abilities().CanUseAbility(player.buildAbility) ==
                                                                  SharedAbilityHandler::UseAbilityReturnType::SUCCESS);
}

void ClientPreviewBuildBehavior::Show(const PlayerHandler& player) {
    const BuildPlacement& placement = player.Placement();
    SetObjectType(placement.Type());
    // Snapped, so the grid jumps from cell to cell instead of gliding along with the player.
    const Vector2 own = ToEngine(Shared().gridManager->SnapPointToGrid(ToKess(player.Position())));
    for (int place = 0; place < static_cast<int>(cells.size()); ++place) {
        // Counts row by row around the player's cell: place 0 is (-1, -1), place 4 the cell itself
        // and place 5 is (1, 0).
        const Vector2 step{static_cast<float>(place % 3 - 1), static_cast<float>(place / 3 - 1)};
        cells[static_cast<std::size_t>(place)]->transform.SetPosition(own + step);
    }
    const bool isValid = CanBuild(player);
    const Color& color = isValid ? VALID : INVALID;
    const Vector2 place = placement.Position();
    chosenCell->color = color;
    Dye(*ghost, color);
    for (SpriteRenderer* picture : {chosenCell, ghost, arrow})
        picture->transform.SetPosition(place);
    for (SpriteRenderer* seal : {possible, impossible})
        seal->transform.SetPosition(place + Vector2{0.5F, -0.5F});
    possible->object.SetActive(isValid);
    impossible->object.SetActive(!isValid);
    const Vector2 way = place - player.Position();
    // Turning the angle into the enum and back rounds it to one of the directions that an object
    // can have, so the arrow does not follow each small move of the player.
    const float side =
        RotationUtil::ConvertRotationEnumToFloat(RotationUtil::ConvertRotationToEnum(std::atan2(way.y, way.x)));
    // The angle is in radians up to here, while the transform is given degrees.
    arrow->transform.SetRotation(side * DEGREES_PER_RADIAN);
}

void ClientPreviewBuildBehavior::SetObjectType(ObjectType type) {
    // Called in each frame, so the name and the sprite are looked up only when the type changes.
    if (objectType == type) return;
    objectType = type;
    const std::string picture = "objects/" + PictureName(type);
    // A type without a picture leaves the ghost without a sprite; the chosen cell and the sign
    // still give the answer.
    ghost->sprite = scene.sprites.Has(picture) ? scene.sprites.Find(picture) : nullptr;
    arrow->object.SetActive(type == ObjectType::PUSH_TRAP);
}

}  // namespace zandrel
