#pragma once

#include "protocol/events/DisconnectReason.h"

namespace zandrel {

/// The server is about to send the player away.
struct DisconnectPlayerEvent {
    DisconnectReason disconnectReason = DisconnectReason::Uninitialized;

    static void Describe(auto& fields, auto& event) { fields("disconnectReason", event.disconnectReason); }
};

}  // namespace zandrel
