/*
 * Gives the name of a value from the schema's enums through overloads of one function, so that a
 * caller, such as a template, need not know which type or scope holds the name function for its
 * enum.
 */
#pragma once

#include <string>

#include "schema/Types.h"

namespace zandrel {

// Names as the source files spell them: ICE_PRINCESS.

inline std::string Declared(ObjectType type) {
    return ::ObjectType::ObjectType_Name(type);
}
inline std::string Declared(AbilityType type) {
    return ::AbilityType::AbilityType_Name(type);
}
inline std::string Declared(StatisticType type) {
    return ::Statistics::StatisticType_Name(type);
}
inline std::string Declared(MetaID item) {
    return ::MetaID::MetaID_Name(item);
}
inline std::string Declared(NetworkGameMode mode) {
    return ::NetworkGameMode::NetworkGameMode_Name(mode);
}
inline std::string Declared(NetworkGameState state) {
    return ::NetworkGameState::NetworkGameState_Name(state);
}

}  // namespace zandrel
