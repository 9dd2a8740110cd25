/*
 * Sorts a catalogue entry by the first record that fits.
 */
#include "schema/MetaIDType.h"

#include "ConfigData.pb.h"

namespace zandrel {

MetaIDType GetMetaIDType(const ::ConfigData::ConfigData& entry) {
    // Comes first, so a playable object stays a CHARACTER even beside other records.
    if (entry.objectdata().isplayer()) return MetaIDType::CHARACTER;
    if (entry.has_abilitydata()) return MetaIDType::ABILITY;
    if (entry.has_currencydata()) return MetaIDType::CURRENCY;
    if (entry.has_chestdata()) return MetaIDType::CHEST;
    return MetaIDType::UNKNOWN;
}

}  // namespace zandrel
