#pragma once

#include "schema/Types.h"

namespace zandrel {

/// A dead player continues as the given character.
struct ContinuePlayEvent {
    ObjectType objectType = ObjectType::UNINITIALIZED;

    static void Describe(auto& fields, auto& event) { fields("objectType", event.objectType); }
};

}  // namespace zandrel
