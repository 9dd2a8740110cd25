#pragma once

#include <cstdint>

#include "schema/Types.h"

namespace zandrel {

/// What stands in one cell of a map template.
struct SimpleObjectState {
    std::int16_t x = 0;  // the column, relative to the template's origin
    std::int16_t y = 0;  // the row
    ObjectType objectType = ObjectType::UNINITIALIZED;
    std::uint16_t decoration = 0;  // the look

    static void Describe(auto& fields, auto& record) {
        fields("x", record.x);
        fields("y", record.y);
        fields("objectType", record.objectType);
        fields("decoration", record.decoration);
    }
};

}  // namespace zandrel
