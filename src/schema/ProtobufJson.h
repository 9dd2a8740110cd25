#pragma once

#include <google/protobuf/message.h>
#include <string>
#include <string_view>

namespace zandrel {

/// What to do with JSON members that the message does not have: newer backends and older configurations send some.
enum class UnknownMembers { REFUSED, IGNORED };

/// Reads the JSON form of a message. Throws `std::invalid_argument` for what is no JSON of it; that includes an unknown
/// name of an enumeration value, whatever happens to unknown members. The message then stays as it was.
void ParseJson(std::string_view json, google::protobuf::Message& message, UnknownMembers unknownMembers);

/// The binary form, the same for the same content, whatever the order of its maps in memory.
std::string DeterministicBytes(const google::protobuf::Message& message);

/// Field by field, floats by their bits, unknown fields included.
bool AreEqual(const google::protobuf::Message& a, const google::protobuf::Message& b);

}  // namespace zandrel
