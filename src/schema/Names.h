#pragma once

#include <string>
#include <string_view>

#include "schema/Types.h"

namespace zandrel {

/// The program's own form of a declared name: ICE_PRINCESS gives IcePrincess. Asset addresses, text ids, analytics and
/// logs are built from it.
std::string ProgramName(std::string_view protoName);

/// The program names of values; a number without a name gives its digits.
std::string NameOf(ObjectType type);
std::string NameOf(AbilityType type);
std::string NameOf(StatisticType type);
std::string NameOf(StatusEffectType type);
std::string NameOf(MetaID id);
std::string NameOf(RarityType rarity);

/// Modes and states keep their declared names: ROYALE_MODE.
std::string NameOf(NetworkGameMode mode);
std::string NameOf(NetworkGameState state);

}  // namespace zandrel
