#pragma once

#include <nlohmann/json.hpp>
#include <string>

#include "system/net/HttpClient.h"

namespace zandrel {

/// The text for a player whom a server has told nothing that could be understood.
inline constexpr const char* NO_ANSWER = "Backend/NoAnswer";

/// The error that is handed on then, with the reason.
inline nlohmann::ordered_json NoAnswer(const HttpReply& reply) {
    return {{"message", NO_ANSWER},
            {"details", reply.error.empty() ? "HTTP " + std::to_string(reply.status) : reply.error}};
}

}  // namespace zandrel
