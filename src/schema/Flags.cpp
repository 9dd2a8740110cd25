/*
 * Evaluates the switch records of features and offers.
 */
#include "schema/Flags.h"

#include "FlagData.pb.h"

namespace zandrel {

bool IsOn(const ::FlagData::FlagData& feature) {
    // Any mode but ALWAYS counts as off, which inversion turns into on.
    return (feature.mode() == ::EnableMode::ALWAYS) != feature.inverted();
}

bool IsOffered(const ::FlagData::FlagData* enableData, int requiredGameVersion) {
    // A missing record means not offered.
    return enableData && enableData->mode() == ::EnableMode::ALWAYS &&
           enableData->requiredversion() <= requiredGameVersion;
}

}  // namespace zandrel
