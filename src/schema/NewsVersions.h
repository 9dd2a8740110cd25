#pragma once

#include "schema/Messages.h"

namespace zandrel {

/// The newest news page and the oldest one that is still shown.
struct NewsVersions {
    /// What clients show whose configuration does not tell.
    int latest = 32;
    int oldest = 21;

    /// What the configuration tells a client of that version.
    static NewsVersions For(int gameVersion, const ::Configuration::Configuration& configuration);
};

}  // namespace zandrel
