#pragma once

#include <string>

namespace zandrel {

/// Where the backend is reached. Whoever finds it keeps this true; each request reads it anew, since a backend on this
/// machine can come back elsewhere.
struct ServiceAddresses {
    /// All services of one server, such as "http://localhost:5001".
    static ServiceAddresses OnOneServer(const std::string& base, const std::string& projectID) {
        return {projectID,
                base,
                base + "/Function",
                base + "/auth",
                base + "/database",
                base + "/content",
                base + "/cdn-cgi/trace",
                base + "/health",
                ""};
    }

    std::string projectID;
    std::string functions;  // before "/GameFunction/…"
    std::string rooms;
    std::string authentication;
    std::string database;
    std::string content;
    std::string trace;
    std::string health;  // tells who it is
    /// Only the backend of this machine has told it to this player; empty elsewhere.
    std::string ownerKey;
};

}  // namespace zandrel
