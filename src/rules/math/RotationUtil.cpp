/*
 * Translates between the eight placement directions and radians. One way is a plain table; the
 * other cuts the circle into sectors of a quarter of π, each centred on its direction.
 */
#include "rules/math/RotationUtil.h"

namespace zandrel {

namespace {

constexpr float HALF_TURN = 3.1415927F;
constexpr float EIGHTH_PI = HALF_TURN * 0.125F;
constexpr float QUARTER_PI = HALF_TURN * 0.25F;

}  // namespace

float RotationUtil::ConvertRotationEnumToFloat(RotationEnum step) {
    switch (step) {
        case RotationEnum::PI_1_4:
            return QUARTER_PI;
        case RotationEnum::PI_1_2:
            return HALF_TURN * 0.5F;
        case RotationEnum::PI_3_4:
            return HALF_TURN * 0.75F;
        case RotationEnum::PI:
            return HALF_TURN;
        case RotationEnum::MINUS_PI_1_4:
            return -QUARTER_PI;
        case RotationEnum::MINUS_PI_1_2:
            return -HALF_TURN * 0.5F;
        case RotationEnum::MINUS_PI_3_4:
            return -HALF_TURN * 0.75F;
        // Covers ZERO as well as any value that is not one of the steps.
        default:
            return 0;
    }
}

RotationEnum RotationUtil::ConvertRotationToEnum(float radians) {
    constexpr float THREE_EIGHTH_PI = EIGHTH_PI * 3;
    constexpr float FIVE_EIGHTH_PI = EIGHTH_PI * 5;
    constexpr float SEVEN_EIGHTH_PI = EIGHTH_PI * 7;
    // An angle exactly on a border goes to the step farther from zero, on both sides: π/8 gives
    // PI_1_4 and -π/8 gives MINUS_PI_1_4.
    if (-EIGHTH_PI < radians && radians < EIGHTH_PI) return RotationEnum::ZERO;
    if (EIGHTH_PI <= radians && radians < THREE_EIGHTH_PI) return RotationEnum::PI_1_4;
    if (THREE_EIGHTH_PI <= radians && radians < FIVE_EIGHTH_PI) return RotationEnum::PI_1_2;
    if (FIVE_EIGHTH_PI <= radians && radians < SEVEN_EIGHTH_PI) return RotationEnum::PI_3_4;
    // The half turn's sector lies at both ends of the range, so 3 and -3 both give PI. Angles are
    // not wrapped first: 6.2 would land here too, though it points almost to zero.
    if (radians <= -SEVEN_EIGHTH_PI || radians >= SEVEN_EIGHTH_PI) return RotationEnum::PI;
    if (-THREE_EIGHTH_PI < radians && radians <= -EIGHTH_PI) return RotationEnum::MINUS_PI_1_4;
    if (-FIVE_EIGHTH_PI < radians && radians <= -THREE_EIGHTH_PI) return RotationEnum::MINUS_PI_1_2;
    if (-SEVEN_EIGHTH_PI < radians && radians <= -FIVE_EIGHTH_PI) return RotationEnum::MINUS_PI_3_4;
    // Only not-a-number gets here, as it fails every comparison above.
    return RotationEnum::ZERO;
}

}  // namespace zandrel
