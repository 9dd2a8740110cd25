#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <string>
#include <thread>

#include "backend/server/Places.h"
#include "backend/server/Turns.h"
#include "system/net/Reach.h"

namespace zandrel {

class GuardedServer;
class Office;

/// Brings requests to the office, on threads of its own.
class HttpServer {
public:
    /// Port 0 takes any free one. Throws when the port cannot be had. `health` is what GET /health answers.
    HttpServer(Office& office, std::uint16_t port, Reach reach, std::string health, double secondsBetweenSigns);
    ~HttpServer();

    std::uint16_t Port() const { return usedPort; }

private:
    void AddRoutes(const std::string& health);

    Office& office;
    const std::chrono::milliseconds betweenSigns;  // of life, to those who listen
    Places streams;                                // by address
    Turns turns;                                   // of those who want an answer
    Turns turnsOfSigns;  // of life: whoever gives none for a while counts as gone, and they cost next to nothing
    std::unique_ptr<GuardedServer> server;
    std::uint16_t usedPort = 0;
    std::thread listening;
};

}  // namespace zandrel
