#pragma once

#include <filesystem>
#include <string>

#include "RecordingLogger.h"
#include "backend/Office.h"
#include "backend/Request.h"
#include "core/Clock.h"
#include "hosting/ResourceFolder.h"

namespace zandrel {

/// The backend's office over a clock that the test moves, without threads and sockets.
struct TestOffice {
    /// Forgets everything at its end, unless it is given a file.
    explicit TestOffice(const std::filesystem::path& tables = {},
                        const std::filesystem::path& content = std::filesystem::path(BUILD_FOLDER) / "data/Resources")
        : resources(content), office(tables, resources, clock, logger) {}

    Reply Post(const std::string& path, const Json& body, const std::string& idToken = "") {
        return office.Answer({.path = path, .body = body.dump(), .idToken = idToken, .sender = "127.0.0.1"});
    }

    /// What came back inside "result", or the error with its status.
    Json Call(const std::string& function, const Json& data, const std::string& idToken) {
        const Reply reply = Post("/GameFunction/" + function, {{"data", data}}, idToken);
        const Json body = Json::parse(reply.body);
        return reply.status == 200 ? body.at("result") : Json{{"status", reply.status}, {"error", body.at("error")}};
    }

    Json SignIn(const std::string& operation, const Json& body = Json::object(), const std::string& idToken = "") {
        return Json::parse(Post("/auth/" + operation, body, idToken).body);
    }
    std::string NewUser() { return SignIn("signInAnonymously").at("idToken"); }

    /// On each of which it runs.
    void PassDays(int days) {
        for (int day = 0; day < days; ++day) {
            clock.Advance(86'400);
            office.DoOncePerSecond();
        }
    }

    ManualClock clock;
    RecordingLogger logger;
    ResourceFolder resources;
    Office office;
};

}  // namespace zandrel
