#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace zandrel {

// The JSON form of the records that backends and join messages exchange: an object with a member for each field, under
// its name and in its order; enumerations are numbers. There are forms of PlayerMatchResult, PlayerProperties,
// RoomProperties, RoomData, ConnectionProperties, JoinRoomRequest and JoinRoomResponse.

template <class Record>
std::string ToJson(const Record& record);

/// A missing member keeps its default, an unknown one is ignored. Throws a `ProtocolError` for what is no JSON, for a
/// member of the wrong kind, and beyond `MAX_JSON_BYTES`.
template <class Record>
Record FromJson(std::string_view text);

inline constexpr std::size_t MAX_JSON_BYTES = 65536;

}  // namespace zandrel
