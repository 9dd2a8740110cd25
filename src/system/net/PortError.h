#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>

namespace zandrel {

/// A server could not take its port.
class PortError : public std::runtime_error {
public:
    /// The kind is "TCP" or "UDP".
    PortError(const std::string& kind, std::uint16_t port)
        : std::runtime_error(
              kind + " port " + std::to_string(port) +
              " cannot be used. Another game or backend seems to run on this machine: close it and try again.") {}
};

}  // namespace zandrel
