#pragma once

#include <nlohmann/json.hpp>
#include <string>

#include "system/net/HttpClient.h"

namespace zandrel {

/// The error that is told when a server has said nothing that could be understood: for the player, and in detail.
inline nlohmann::ordered_json NoAnswer(const HttpReply& reply) {
    return {{"message", "Backend/NoAnswer"},
            {"details", reply.error.empty() ? "HTTP " + std::to_string(reply.status) : reply.error}};
}

}  // namespace zandrel
