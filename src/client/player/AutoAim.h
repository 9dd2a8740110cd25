#pragma once

#include <limits>
#include <optional>

#include "core/Ref.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class ClientPhysicsComponent;
class GameManager;
class GraphicsHandler;
class PlayerHandler;

/// Finds whom a player means who does not aim: opponents first, then chests, and what can be repaired or gathered.
class AutoAim {
public:
    struct Choice {
        ClientPhysicsComponent* used = nullptr;  // comes first
        ClientPhysicsComponent* attacked = nullptr;
    };

    AutoAim(GameManager& hub, PlayerHandler& aiming) : gameManager(hub), player(aiming) {}

    Choice Find() const;

    /// Puts the reticle on it, in modes where all shots aim by themselves; none takes it away.
    void SetAutoAimTarget(ClientPhysicsComponent* target);
    /// None while nobody wears the reticle.
    std::optional<Vector2> GetTargetPosition() const;
    /// For a shot without a target.
    Vector2 PlaceAhead() const;

private:
    struct Nearest {
        ClientPhysicsComponent* target = nullptr;
        float distance = std::numeric_limits<float>::max();
    };
    /// The best of one kind: with a free way to it, and behind a wall that a shot breaks.
    struct Candidates {
        Nearest clear;
        Nearest covered;
    };
    enum class Cover { NONE, WALL, STRONG_WALL };

    void Consider(ClientPhysicsComponent& candidate, bool ignoresWalls, Candidates& candidates) const;
    Cover CheckForWallsOnTheWay(const ClientPhysicsComponent& target) const;
    bool IsOnScreen(Vector2 position) const;
    Candidates FindOpponents(bool ignoresWalls) const;
    Candidates FindChests(bool ignoresWalls) const;

    GameManager& gameManager;
    PlayerHandler& player;
    Ref<GraphicsHandler> marked;
};

}  // namespace zandrel
