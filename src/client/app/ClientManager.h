#pragma once

#include <utility>

#include "core/Ref.h"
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
    /// For an answer that the player may not wait for: it is dropped once this is gone.
    template <class Callback>
    auto WhileOpen(Callback answered) const {
        return [owner = Ref<const Component>(this), answered = std::move(answered)](auto&&... answer) {
            if (owner) answered(std::forward<decltype(answer)>(answer)...);
        };
    }

    SharedGameManager& Shared() const;
    LoggerBase& Log() const;

    GameManager& gameManager;
};

}  // namespace zandrel
