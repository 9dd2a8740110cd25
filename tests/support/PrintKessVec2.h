#pragma once

#include <ostream>

#include "rules/math/KessVec2.h"

namespace zandrel {

/// Failed tests show places as numbers.
inline void PrintTo(KessVec2 v, std::ostream* out) {
    *out << v.ToString();
}

}  // namespace zandrel
