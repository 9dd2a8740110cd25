#pragma once

#include <cstdint>
#include <vector>

#include "protocol/Message.h"
#include "protocol/UpdateEvent.h"

namespace zandrel {

/// What a client tells the server: its events that the server has not acknowledged yet, oldest first.
struct ClientUpdate : Message<ClientUpdate> {
    std::uint32_t ackServerToClientEventIndex = 0;  // the server's last event that the client has consumed
    std::vector<UpdateEvent> updateEvents;

    static void Describe(auto& fields, auto& message) {
        fields.Varint("ackServerToClientEventIndex", message.ackServerToClientEventIndex);
        fields("updateEvents", message.updateEvents);
    }
};

}  // namespace zandrel
