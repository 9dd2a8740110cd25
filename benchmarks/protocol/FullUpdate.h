#pragma once

#include "protocol/ServerUpdate.h"

namespace zandrel {

/// An update as full as it may be: 1,023 bytes with 40 object states and 20 events, as in a fight of many.
ServerUpdate MakeFullUpdate();

}  // namespace zandrel
