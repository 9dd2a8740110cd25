#pragma once

#include "engine/scene/Component.h"

namespace zandrel {

class GameManager;
class LoggerBase;
class SharedGameManager;

/// Base of the client's managers that are no components.
class ClientManager {
public:
    explicit ClientManager(GameManager& hub) : gameManager(hub) {}
    ClientManager(const ClientManager&) = delete;
    ClientManager& operator=(const ClientManager&) = delete;
    virtual ~ClientManager() = default;

protected:
    SharedGameManager& Shared() const;
    LoggerBase& Log() const;

    GameManager& gameManager;
};

/// The same for components: managers in the scene, and all that stands for an object of a match.
class ClientManagerBehaviour : public Component {
public:
    ClientManagerBehaviour();

protected:
    SharedGameManager& Shared() const;
    LoggerBase& Log() const;

    GameManager& gameManager;
};

}  // namespace zandrel
