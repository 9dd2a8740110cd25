#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "rules/math/Vector2i.h"
#include "schema/Types.h"

namespace zandrel {

class Clock;
class IPlatformLightingManager;
class IPlatformObjectManager;
class LoggerBase;
struct CastleTemplate;
struct MeasureTimeEvent;

/// What the code shared by client and server asks of its side. Hooks that only draw do nothing by default.
class IGameManager {
public:
    virtual ~IGameManager() = default;

    virtual LoggerBase& Log() const = 0;
    virtual const char* GetName() const = 0;
    /// Seconds of the authoritative match clock; the client answers its prediction of it.
    virtual float GetServerTime() const = 0;
    /// Seconds of the clock by which delays are measured.
    virtual float GetLocalTime() const = 0;
    /// Where seeds come from; a test hands in a clock of its own.
    virtual const Clock& GetClock() const = 0;

    virtual IPlatformObjectManager& GetObjectManager() = 0;
    /// None where nothing is drawn.
    virtual IPlatformLightingManager* GetLightingManager() { return nullptr; }
    /// Whether the object blocks sight; false for an unknown id.
    virtual bool IsObjectOpaque(std::uint16_t serverObjectID) const = 0;
    virtual void SendMeasureTimeEvent(const MeasureTimeEvent& event, std::uint16_t actorNumber) = 0;

    virtual std::unique_ptr<CastleTemplate> LoadCastleTemplate(const std::string& name) = 0;
    virtual std::optional<std::string> LoadResourceTextFile(const std::string& assetPath) = 0;
    virtual std::optional<std::string> LoadResourceBytesFile(const std::string& assetPath) = 0;
    virtual std::optional<std::string> GetConfigurationBytes() = 0;
    /// True when a cached configuration was dropped and the bytes are worth asking for again.
    virtual bool ClearCachedConfigurationText() { return false; }

    virtual void SetTerrainTypeAtGridPosition(Vector2i /*cell*/, ObjectType, bool /*fromMapTemplate*/,
                                              std::uint16_t /*extraBits*/) {}
    virtual void SetTerrainTileMapToGrass(int /*width*/, int /*height*/) {}
    virtual void LoadingProgressUpdate(int /*tilesProcessed*/, int /*total*/) {}
};

}  // namespace zandrel
