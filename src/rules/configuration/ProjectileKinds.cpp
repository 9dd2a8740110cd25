/*
 * Tells projectiles apart by a compile-time table from object type to a set of traits. A lookup
 * hands back the row of the type, and a type without a row gets the traits of a plain arrow.
 */
#include "rules/configuration/ProjectileKinds.h"

#include "core/KindTable.h"

namespace zandrel {

namespace {

// A row names only the traits that differ from an arrow, and the rest keep their default of false.
// Within a row the traits must stand in the order in which ProjectileKind declares them, or it
// does not compile.
constexpr KindRow<ObjectType, ProjectileKind> ROWS[] = {
    {ObjectType::BULLET_ARROW_STRONG, {.needsRoom = true}},
    {ObjectType::BULLET_ARROW_POISON, {.poisons = true}},
    {ObjectType::BULLET_POISON_SPIT, {.poisons = true}},
    {ObjectType::BULLET_AZTEC, {.poisons = true}},
    {ObjectType::BULLET_ICE, {.slows = true}},
    {ObjectType::BULLET_HOOK, {.returns = true}},
    {ObjectType::BULLET_SHAMAN, {.pierces = true, .bitesAtOnce = true, .healsFriends = true}},
    {ObjectType::BULLET_TRIDENT, {.pierces = true, .canBeTakenBack = true}},
    {ObjectType::BULLET_ROCK, {.explodes = true, .piercesWhenFull = true}},
    {ObjectType::BULLET_ICE_PRINCESS, {.explodes = true, .slows = true}},
    {ObjectType::BULLET_CREEP_ICE_PRINCESS, {.explodes = true}},
    {ObjectType::BULLET_ALCHEMIST, {.explodes = true, .leavesPoison = true}},
    {ObjectType::BULLET_ARROW_SILENCE, {.explodes = true}},
    {ObjectType::BULLET_CATAPULT_BALL, {.explodes = true}},
    {ObjectType::BULLET_FIREBALL, {.explodes = true}},
    {ObjectType::BULLET_LONG_SHOT, {.explodes = true}},
    {ObjectType::BULLET_MAIN_TOWER, {.explodes = true}},
    {ObjectType::THROWABLE_BOMB, {.explodesLater = true}},
};
constexpr KindTable<ROWS> PROJECTILES;

}  // namespace

const ProjectileKind& ProjectileKindOf(ObjectType type) {
    return PROJECTILES[type];
}

}  // namespace zandrel
