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
                base + "/cdn-cgi/trace"};
    }

    std::string projectID;
    std::string functions;  // before "/GameFunction/…"
    std::string rooms;
    std::string authentication;
    std::string database;
    std::string content;
    std::string trace;
};

}  // namespace zandrel
