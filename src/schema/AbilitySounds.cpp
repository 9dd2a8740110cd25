/*
 * Maps abilities to the names of their sound clips through a single switch, in which many
 * abilities share a clip. The result is a view of a string literal, so it stays valid for the
 * whole run and callers may keep it. An ability can stand under one clip only, since the compiler
 * refuses a repeated case; to give it another sound, move its case instead of adding a second one.
 */
#include "schema/AbilitySounds.h"

namespace zandrel {

std::string_view ClipOf(AbilityType ability) {
    switch (ability) {
        case AbilityType::BULLET_ARROW:
        case AbilityType::BULLET_ARROW_POISON:
        case AbilityType::BULLET_ARROW_SILENCE:
        case AbilityType::BULLET_BOLT:
        case AbilityType::MULTI_SHOT:
        case AbilityType::RAPID_FIRE_ARROW:
            return "arrow";
        // Kept apart from the other arrows, which share the plain clip above.
        case AbilityType::BULLET_LONG_SHOT:
            return "bow-strong";
        case AbilityType::BULLET_FIRE:
        case AbilityType::BULLET_FIREBALL:
        // The clip follows the sound wanted, not the name: this one shares the fire clip, while
        // other BULLET_ values are spread over many groups.
        case AbilityType::BULLET_MAIN_TOWER:
            return "fire";
        case AbilityType::BULLET_ICE:
        case AbilityType::BULLET_ICE_PRINCESS:
        case AbilityType::BULLET_CREEP_ICE_PRINCESS:
            return "ice";
        case AbilityType::BULLET_SHAMAN:
        case AbilityType::BULLET_SPARK:
        case AbilityType::ORB_DAMAGE:
            return "magic";
        // Only the falcon's launch sounds like a throw; its blow, BIRD_FALCON_MELEE, has the claw
        // clip.
        case AbilityType::BIRD_FALCON:
        case AbilityType::BULLET_ROCK:
        case AbilityType::BULLET_TRIDENT:
        case AbilityType::THROWABLE_BOMB:
            return "throw";
        case AbilityType::BULLET_NINJA:
        case AbilityType::BULLET_CREEP_NINJA:
            return "star";
        case AbilityType::BULLET_AZTEC:
        case AbilityType::BULLET_POISON_SPIT:
            return "spit";
        case AbilityType::BULLET_HOOK:
            return "hook";
        case AbilityType::BULLET_ALCHEMIST:
            return "bottle";
        case AbilityType::BULLET_CATAPULT_BALL:
            return "catapult";

        case AbilityType::CREEP_WARRIOR_MELEE:
        case AbilityType::DURGA_MELEE:
        case AbilityType::HOOKSHOT_MELEE:
        case AbilityType::PIKEMAN_MELEE:
        // Sounds like a blade and not like the dashes below, although its name speaks of a dash.
        case AbilityType::ROGUE_DASH_ATTACK:
        case AbilityType::SPINNER_DAMAGE:
        case AbilityType::SPINNER_MELEE:
        case AbilityType::WARRIOR_MELEE:
            return "sword";
        case AbilityType::DIGGER_MELEE:
        case AbilityType::EARTH_ELEMENTAL_MELEE:
        case AbilityType::MECHANIC_MELEE:
        case AbilityType::RAMMER_MELEE:
        case AbilityType::SHIELD_MELEE:
        case AbilityType::SMITER_MELEE:
            return "heavy";
        case AbilityType::BIRD_FALCON_MELEE:
        case AbilityType::RAT_MELEE:
            return "claw";
        // Blows of summoned beings are separate abilities from their summoning: WRAITH_MELEE gives
        // "scythe", but WRAITH gives "summon".
        case AbilityType::AIR_ELEMENTAL_MELEE:
        case AbilityType::REAPER_MELEE:
        case AbilityType::WRAITH_MELEE:
            return "scythe";

        case AbilityType::DASH:
        case AbilityType::LONG_DASH:
        case AbilityType::QUICK_DASH:
            return "dash";
        case AbilityType::RAM_CHARGE:
            return "ram";
        // Grouped with PHASE, so this projectile is heard as a phase and not as a shot.
        case AbilityType::BULLET_TELEPORT:
        case AbilityType::PHASE:
            return "phase";
        case AbilityType::THUNDERCLAP:
            return "thunder";
        case AbilityType::CHAIN_LIGHTNING:
            return "lightning";
        case AbilityType::HEALING_TOTEM:
        case AbilityType::SMITER_HEAL:
            return "heal";
        // Has a clip of its own, apart from the two healing abilities above.
        case AbilityType::HEALTH_POTION:
            return "drink";
        case AbilityType::MAGIC_ARMOR:
        case AbilityType::MECHANIC_BUFF:
            return "shield";
        case AbilityType::BERSERK:
        case AbilityType::DAMAGE_BONUS:
            return "rage";
        case AbilityType::DISGUISE:
            return "disguise";
        case AbilityType::MARK:
            return "mark";

        case AbilityType::AIR_ELEMENTAL:
        case AbilityType::EARTH_ELEMENTAL:
        case AbilityType::FIRE_ELEMENTAL:
        case AbilityType::PORTAL:
        // Counts as a summoning here, not as one of the traps below.
        case AbilityType::SPIDER_WEB:
        case AbilityType::WATER_ELEMENTAL:
        case AbilityType::WRAITH:
            return "summon";
        case AbilityType::HIDDEN_MINE:
        case AbilityType::POISON_TRAP:
        case AbilityType::PUSH_TRAP:
        case AbilityType::SLOW_TRAP:
        case AbilityType::SPIKE_TRAP:
            return "trap";
        case AbilityType::UNBUILD:
            return "unbuild";
        // Whatever is set up on the map as a structure shares one clip, from WALL to
        // EXPLODING_BARREL.
        case AbilityType::BARRACKS:
        case AbilityType::CATAPULT:
        case AbilityType::DECOY:
        case AbilityType::EXPLODING_BARREL:
        case AbilityType::RATS_NEST:
        case AbilityType::RETRACTABLE_TURRET:
        case AbilityType::TURRET:
        case AbilityType::WALL:
            return "build";
        // Takes in every value not listed above. Because of it the compiler doesn't report a
        // missing case, so a new ability stays silent until it is added here.
        default:
            return "";
    }
}

}  // namespace zandrel
