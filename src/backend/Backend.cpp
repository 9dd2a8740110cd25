/*
 * Puts one backend together and lets time pass in it. The constructor builds the office, then the
 * game server, then the HTTP server that answers from the office. Each Step moves the shared clock
 * on, steps the games and, about once a second, hands the office's upkeep to errands, which do it
 * on another thread. The end of a season is worked off there too, one errand after another.
 */
#include "backend/Backend.h"

#include "backend/Errands.h"
#include "backend/Office.h"
#include "backend/matches/GameServer.h"
#include "backend/server/HttpServer.h"
#include "backend/server/SteppedClock.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "hosting/ResourceFolder.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

/// Makes a server on the port or, where that is busy and does not matter, on a free one.
template <class Make>
auto Listen(const BackendSettings& settings, std::uint16_t port, Make make) {
    try {
        return make(port);
    } catch (const std::runtime_error&) {
        if (!settings.takesFreePorts) throw;
        return make(std::uint16_t{0});
    }
}

PlayerLines::Ports PortsFor(const BackendSettings& settings) {
    // Port 0 is looked at first, so matches get free ports then even without takesFreePorts.
    if (settings.port == 0) return PlayerLines::Ports::FREE;
    return settings.takesFreePorts ? PlayerLines::Ports::USUAL_OR_FREE : PlayerLines::Ports::USUAL;
}

}  // namespace

// Members end in the reverse of their order: HTTP, the games, then errands, whose destructor still
// does all open work. That work uses the office, so office has to stay above errands.
struct Backend::Parts {
    Parts(const BackendSettings& settings, const Clock& outside, LoggerBase& log)
        : clock(outside),
          resources(settings.resources),
          office(settings.folder.empty() ? "" : settings.folder / "tables", resources, clock, log) {
        if (!settings.mustKeep || office.store.IsKept()) return;
        throw std::runtime_error(
            Format("{0} cannot be used: {1}", (settings.folder / "tables").string(), office.store.Problem()));
    }

    const std::string instance = NewGuid();
    SteppedClock clock;
    ResourceFolder resources;
    Office office;
    Errands errands{office.logger};
    std::unique_ptr<GameServer> games;
    std::unique_ptr<HttpServer> http;
    double nextSecond = 0;
    bool isSeasonEnding = false;

    /// Bit by bit until all is done, and others have their turns in between.
    void EndSeason() {
        // Shared, since both functions outlive this call: the errand's thread writes it, and the
        // second function reads it on delivery.
        const auto goesOn = std::make_shared<bool>(false);
        isSeasonEnding = true;
        errands.Run([this, goesOn] { *goesOn = office.EndSeason(); },
                    [this, goesOn](const std::exception_ptr& error) {
                        // Cleared before the error goes on, so that a later Step can try again.
                        // Where more is left, the next errand queues behind those already waiting.
                        isSeasonEnding = false;
                        if (error) std::rethrow_exception(error);
                        if (*goesOn) EndSeason();
                    });
    }
};

Backend::Backend(const BackendSettings& settings, const Clock& clock, LoggerBase& logger)
    : parts(std::make_unique<Parts>(settings, clock, logger)) {
    const Reach reach = settings.isForNetwork ? Reach::NETWORK : Reach::THIS_MACHINE;
    const Json health{{"ok", true},
                      {"instance", parts->instance},
                      {"contract", CONTRACT},
                      {"id", parts->office.store.Id()},
                      {"sendsMail", false}};
    parts->office.isForDevelopers = settings.isForDevelopers;
    parts->office.ownerKey = settings.ownerKey;
    if (settings.seed) parts->office.random = Random(*settings.seed);
    parts->games =
        std::make_unique<GameServer>(parts->office, parts->errands, parts->resources, reach, PortsFor(settings));
    // Set before the HTTP server exists, since that may answer requests as soon as it is made.
    parts->office.gamePort = parts->games->Port();
    parts->http = Listen(settings, settings.port, [&](std::uint16_t port) {
        return std::make_unique<HttpServer>(parts->office, port, reach, health.dump(), settings.secondsBetweenSigns);
    });
    logger.Info("the backend answers at {0}, its data is in {1}", Address(), settings.folder.string());
}

Backend::~Backend() = default;

void Backend::Step() {
    parts->clock.Step();
    Guard(parts->office.logger, "Backend", [this] { parts->games->Step(); });
    if (parts->clock.Seconds() < parts->nextSecond) return;
    // Counted from now, not from when it was due: if steps pause from second 7.3 to 20, the work
    // is done once and is next due at 21.
    parts->nextSecond = parts->clock.Seconds() + 1;
    parts->errands.Run([this] { parts->office.DoOncePerSecond(); });
    if (!parts->isSeasonEnding) parts->EndSeason();
}

std::string Backend::Address() const {
    return Format("http://localhost:{0}", parts->http->Port());
}
const std::string& Backend::Instance() const {
    return parts->instance;
}
bool Backend::WasDamaged() const {
    return parts->office.store.WasDamaged();
}
bool Backend::IsKept() const {
    return parts->office.store.IsKept();
}

}  // namespace zandrel
