#pragma once

#include "protocol/events/RotationEnum.h"

namespace zandrel::RotationUtil {

/// Radians of one of the eight directions in which an object can be placed.
float ConvertRotationEnumToFloat(RotationEnum step);
/// The nearest of the eight for an angle from -π to π.
RotationEnum ConvertRotationToEnum(float radians);

}  // namespace zandrel::RotationUtil
