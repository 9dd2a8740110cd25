/*
 * Ties kinds of objects to their sounds in a table that is built at compile time. The helper
 * Guardian fills the rows that have a win sound, while the other rows list their sounds directly.
 * All rows feed the KindTable OF. A sound that a row leaves out stays SoundType{}.
 */
#pragma once

#include "client/app/SoundType.h"
#include "core/KindTable.h"
#include "schema/Types.h"

namespace zandrel {

/// What one hears of a kind of object, besides its abilities.
struct ObjectSounds {
    // Spawn and death must stay the first two fields, in this order: rows such as the one for RAT
    // give them by position, and swapping the fields would still compile but exchange the two
    // sounds.
    SoundType spawn{};
    SoundType death{};
    SoundType win{};
    SoundType runLoop{};     // as long as it dashes
    SoundType chargeLoop{};  // as long as it charges or blocks
};

namespace object_sounds {

// Spawn is PLAYER_SPAWN for all of them, and death stays SoundType{}. To give a charge loop
// without a run loop, pass {} in between, as ROCK_THROWER does: runLoop is then SoundType{} and
// chargeLoop is ROCKTHROWER_CHARGE_LOOP.
constexpr ObjectSounds Guardian(SoundType win, SoundType runLoop = {}, SoundType chargeLoop = {}) {
    return {.spawn = SoundType::PLAYER_SPAWN, .win = win, .runLoop = runLoop, .chargeLoop = chargeLoop};
}

// Rows with both sounds write spawn, then death; rows with a single one name its field, since a
// lone unnamed value would land in spawn.
constexpr KindRow<ObjectType, ObjectSounds> ROWS[] = {
    {ObjectType::WIZARD, Guardian(SoundType::WIN_ZARO)},
    {ObjectType::WARRIOR, Guardian(SoundType::WIN_BORIS)},
    {ObjectType::ROGUE, Guardian(SoundType::WIN_KADIRA)},
    {ObjectType::ARCHER, Guardian(SoundType::WIN_AZAI)},
    {ObjectType::SHAMAN, Guardian(SoundType::WIN_URSA)},
    {ObjectType::ICE_PRINCESS, Guardian(SoundType::WIN_ELSIE)},
    {ObjectType::FALCONER, Guardian(SoundType::WIN_FALCONER)},
    {ObjectType::NINJA, Guardian(SoundType::WIN_HANZO, SoundType::NINJA_RUN_LOOP)},
    {ObjectType::REAPER, Guardian(SoundType::WIN_GRIMM)},
    {ObjectType::AZTEC, Guardian(SoundType::WIN_COATL)},
    {ObjectType::MECHANIC, Guardian(SoundType::WIN_MECHANIC)},
    {ObjectType::ALCHEMIST, Guardian(SoundType::WIN_OKOYO)},
    {ObjectType::DIGGER, Guardian(SoundType::WIN_DIGGER, SoundType::DIGGER_RUN_LOOP)},
    {ObjectType::ROCK_THROWER, Guardian(SoundType::WIN_ROCKTHROWER, {}, SoundType::ROCKTHROWER_CHARGE_LOOP)},
    {ObjectType::SHIELD_MAIDEN, Guardian(SoundType::WIN_SHIELDMAIDEN, {}, SoundType::SHIELD_MAIDEN_BLOCK_LOOP)},
    {ObjectType::HOOKSHOT, Guardian(SoundType::WIN_HOOKSHOT)},
    {ObjectType::RAMMER, Guardian(SoundType::WIN_RAMMER, {}, SoundType::RAMMER_CHARGE_LOOP)},
    {ObjectType::DURGA, Guardian(SoundType::WIN_DURGA)},
    {ObjectType::SMITER, Guardian(SoundType::WIN_SMITER)},
    {ObjectType::SPINNER, Guardian(SoundType::WIN_SPINNER)},

    {ObjectType::WATER_ELEMENTAL, {SoundType::WATERELEMENTAL_SPAWN, SoundType::WATERELEMENTAL_DEATH}},
    {ObjectType::FIRE_ELEMENTAL, {SoundType::FIRE_ELEMENTAL_SPAWN, SoundType::FIRE_ELEMENTAL_DEATH}},
    {ObjectType::EARTH_ELEMENTAL, {SoundType::EARTH_ELEMENTAL_SPAWN, SoundType::EARTH_ELEMENTAL_DEATH}},
    {ObjectType::AIR_ELEMENTAL, {SoundType::AIRELEMENTAL_SPAWN, SoundType::AIRELEMENTAL_DEATH}},
    {ObjectType::RAT, {SoundType::RAT_SPAWN, SoundType::RAT_DEATH}},
    {ObjectType::SPIDER, {SoundType::SPIDER_SPAWN, SoundType::SPIDER_DEATH}},
    {ObjectType::WRAITH, {SoundType::WRAITH_SPAWN, SoundType::WRAITH_DEATH}},
    {ObjectType::PIKEMAN, {SoundType::PIKEMAN_SPAWN, SoundType::PIKEMAN_DEATH}},
    {ObjectType::CREEP_WARRIOR, {.death = SoundType::PIKEMAN_DEATH}},
    {ObjectType::CREEP_ICE_PRINCESS, {.death = SoundType::WRAITH_DEATH}},
    {ObjectType::CREEP_NINJA, {.death = SoundType::DECOY_DEATH}},
    {ObjectType::DECOY, {.death = SoundType::DECOY_DEATH}},
    {ObjectType::POISON_CLOUD, {.spawn = SoundType::POISON_CLOUD_SPAWN}},
    {ObjectType::DEFENSE_CRYSTAL, {.death = SoundType::CRYSTAL_BREAK}},
};
constexpr KindTable<ROWS> OF;

}  // namespace object_sounds
}  // namespace zandrel
