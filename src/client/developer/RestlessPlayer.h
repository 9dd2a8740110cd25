#pragma once

#include <vector>

#include "core/Random.h"
#include "core/Routine.h"
#include "engine/input/Key.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class Button;
class GameManager;
class Scene;

/// Hands that never rest. In a match they walk, shoot, build and dash without much sense; elsewhere they touch whatever
/// there is to touch. All they have is the mouse and the keys.
class RestlessPlayer {
public:
    RestlessPlayer(Scene& shown, Random& chanceToUse);

    /// Until it is stopped, whatever the client does meanwhile.
    Routine Fight();
    Routine Wander(double seconds);
    /// Lets go of everything. Called when one of the above was stopped.
    void Rest();

private:
    void Walk(const GameManager& hub);
    void Aim(const GameManager& hub);
    void Act(const GameManager& hub);
    void Hold(Key key, bool isHeld);
    void Tap(Key key);
    void Click(Vector2 place);
    /// What can be touched now, without what lies below something else.
    std::vector<Button*> ReachableButtons() const;

    Scene& scene;
    Random& chance;
    Vector2 aim;  // on the screen
    Vector2 goal;
    double goalUntil = 0;
    bool isShooting = false;
    std::vector<Key> held;
};

}  // namespace zandrel
