#pragma once

#include "client/app/ClientManager.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class SpriteRenderer;

/// The tree, or whatever else stands about here, as which somebody goes about. It stands in the middle of a cell, as
/// trees do, and slides to the next one.
class Disguise final : public ClientManagerBehaviour {
public:
    /// Of this object: made when it is needed first.
    static Disguise& Of(SceneObject& owner);
    static bool IsWorn(const SceneObject& owner);

    void Wear();
    void TakeOff();
    bool IsWorn() const;

private:
    SpriteRenderer* tree = nullptr;
    Vector2 place;
    Vector2 goal;  // the middle of a cell
    float secondsToGoal = 0;
};

}  // namespace zandrel
