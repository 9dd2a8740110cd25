#pragma once

namespace zandrel {

class GameData;
class LoggerBase;
class SharedGameManager;
class ZandrelManager;

/// Base of the managers that serve one match.
class ServerManager {
public:
    explicit ServerManager(ZandrelManager& manager) : zandrelManager(manager) {}
    ServerManager(const ServerManager&) = delete;
    ServerManager& operator=(const ServerManager&) = delete;

protected:
    SharedGameManager& Shared() const;
    GameData& Data() const;
    LoggerBase& Log() const;

    ZandrelManager& zandrelManager;
};

}  // namespace zandrel
