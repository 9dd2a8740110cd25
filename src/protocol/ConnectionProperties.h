#pragma once

#include <cstdint>

#include "protocol/RoomData.h"

namespace zandrel {

/// The room that a client looks for or joins.
struct ConnectionProperties : RoomData {
    std::int32_t numJoining = 1;  // players who join together

    static void Describe(auto& fields, auto& record) {
        RoomData::Describe(fields, record);
        fields("numJoining", record.numJoining);
    }
};

}  // namespace zandrel
