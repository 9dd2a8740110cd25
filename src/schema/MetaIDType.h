#pragma once

#include <cstdint>

#include "schema/Messages.h"

namespace zandrel {

/// What an item of the catalogue is to the lobby.
enum class MetaIDType : std::uint8_t { UNKNOWN, CHARACTER, ABILITY, CURRENCY, CHEST };

/// Told by the records of its entry, never by its name.
MetaIDType GetMetaIDType(const ::ConfigData::ConfigData& entry);

}  // namespace zandrel
