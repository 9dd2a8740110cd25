#pragma once

#include <string>
#include <string_view>

#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

// Under which ids the language tables hold what belongs to a kind.

/// The text is "Name", "Role", "ShortDescription", "Capabilities" or "Backstory".
std::string CharacterTextId(ObjectType type, int skinID, std::string_view text);

/// The text is "Name", "Type", "Capabilities" or "Backstory".
std::string AbilityTextId(AbilityType type, std::string_view text);

/// The name of an item; an item that the catalogue lacks has an empty entry.
std::string ItemNameTextId(MetaID id, const ::ConfigData::ConfigData& entry);

}  // namespace zandrel
