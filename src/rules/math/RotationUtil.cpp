#include "rules/math/RotationUtil.h"

namespace zandrel {

namespace {

constexpr float HALF_TURN = 3.1415927F;
constexpr float EIGHTH = HALF_TURN * 0.125F;
constexpr float QUARTER = HALF_TURN * 0.25F;

}  // namespace

float RotationUtil::ConvertRotationEnumToFloat(RotationEnum step) {
    switch (step) {
        case RotationEnum::PI_1_4:
            return QUARTER;
        case RotationEnum::PI_1_2:
            return HALF_TURN * 0.5F;
        case RotationEnum::PI_3_4:
            return HALF_TURN * 0.75F;
        case RotationEnum::PI:
            return HALF_TURN;
        case RotationEnum::MINUS_PI_1_4:
            return -QUARTER;
        case RotationEnum::MINUS_PI_1_2:
            return -HALF_TURN * 0.5F;
        case RotationEnum::MINUS_PI_3_4:
            return -HALF_TURN * 0.75F;
        default:
            return 0;
    }
}

RotationEnum RotationUtil::ConvertRotationToEnum(float radians) {
    constexpr float THREE = EIGHTH * 3;
    constexpr float FIVE = EIGHTH * 5;
    constexpr float SEVEN = EIGHTH * 7;
    if (-EIGHTH < radians && radians < EIGHTH) return RotationEnum::ZERO;
    if (EIGHTH <= radians && radians < THREE) return RotationEnum::PI_1_4;
    if (THREE <= radians && radians < FIVE) return RotationEnum::PI_1_2;
    if (FIVE <= radians && radians < SEVEN) return RotationEnum::PI_3_4;
    if (radians <= -SEVEN || radians >= SEVEN) return RotationEnum::PI;
    if (-THREE < radians && radians <= -EIGHTH) return RotationEnum::MINUS_PI_1_4;
    if (-FIVE < radians && radians <= -THREE) return RotationEnum::MINUS_PI_1_2;
    if (-SEVEN < radians && radians <= -FIVE) return RotationEnum::MINUS_PI_3_4;
    return RotationEnum::ZERO;
}

}  // namespace zandrel
