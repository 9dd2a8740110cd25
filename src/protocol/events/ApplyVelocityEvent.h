#pragma once

#include <cstdint>

namespace zandrel {

/// An object is pushed.
struct ApplyVelocityEvent {
    std::uint16_t serverObjectID = 0;
    float xVelocity = 0;
    float yVelocity = 0;
    float pushTime = 0;              // seconds
    std::uint32_t commandIndex = 0;  // the pushed player's last command when the push began; 0 in short pushes

    static void Describe(auto& fields, auto& event) {
        fields("serverObjectID", event.serverObjectID);
        fields("xVelocity", event.xVelocity);
        fields("yVelocity", event.yVelocity);
        fields("pushTime", event.pushTime);
        fields("commandIndex", event.commandIndex);
    }
};

}  // namespace zandrel
