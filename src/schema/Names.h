#pragma once

#include <google/protobuf/generated_enum_reflection.h>
#include <string>
#include <string_view>

#include "schema/Types.h"

namespace zandrel {

/// The program's own form of a declared name: ICE_PRINCESS gives IcePrincess. Asset addresses, text ids, analytics and
/// logs are built from it.
std::string ProgramName(std::string_view declaredName);

std::string NameOf(const google::protobuf::EnumDescriptor& type, int value);
std::string Declared(const google::protobuf::EnumDescriptor& type, int value);

template <class Enum>
concept SchemaEnum = google::protobuf::is_proto_enum<Enum>::value;

/// The program name of a value, without the name of its type: COUNTER_TYPE_NONE gives None. A number without a name
/// gives its digits.
template <SchemaEnum Enum>
std::string NameOf(Enum value) {
    return NameOf(*google::protobuf::GetEnumDescriptor<Enum>(), value);
}

/// Modes and states keep their declared names: ROYALE_MODE.
std::string NameOf(NetworkGameMode mode);
std::string NameOf(NetworkGameState state);

/// The name as content and backend spell it: ICE_PRINCESS.
template <SchemaEnum Enum>
std::string Declared(Enum value) {
    return Declared(*google::protobuf::GetEnumDescriptor<Enum>(), value);
}

}  // namespace zandrel
