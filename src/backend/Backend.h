#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>

namespace zandrel {

class Clock;
class LoggerBase;

struct BackendSettings {
    std::filesystem::path folder;     // of what is kept; empty: nothing is
    std::filesystem::path resources;  // the compiled content
    std::uint16_t port = 5001;        // of HTTP; 0: any free ones, for matches too
    /// Rather none than one that forgets everything at its end.
    bool mustKeep = false;
    /// Where a port is busy, any free one will do.
    bool takesFreePorts = false;
    /// Friends in the local network may come, too.
    bool isForNetwork = false;
    /// Whoever plays on this machine may change accounts, and make rooms without asking.
    bool isForDevelopers = false;
    /// A secret of who may read the data; empty: there is none.
    std::string ownerKey;
    /// Clients take a backend for lost that is silent for ten seconds of their time, which may go by faster than ours.
    double secondsBetweenSigns = 2;
    /// Decides what chests hold and which quests come; empty: each time others.
    std::optional<std::uint64_t> seed{};
};

/// Accounts, rooms and matches on one machine. It answers from the moment it is made; time passes for it in `Step`,
/// which somebody calls a hundred times a second.
class Backend {
public:
    /// Raised when older clients could not speak with this backend.
    static constexpr int CONTRACT = 1;

    /// Throws when a port is busy, when the content is missing, and when nothing can be kept that must be.
    Backend(const BackendSettings& settings, const Clock& clock, LoggerBase& logger);
    ~Backend();

    void Step();

    /// "http://localhost:5001"
    std::string Address() const;
    /// Tells one start of a backend from another one.
    const std::string& Instance() const;
    /// False when everything will be forgotten, since nothing can be written.
    bool IsKept() const;
    /// True when what was kept before could not be read any more. It was put aside.
    bool WasDamaged() const;

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}  // namespace zandrel
