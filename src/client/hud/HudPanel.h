#pragma once

#include "client/app/ClientManager.h"
#include "client/ui/UIState.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

/// One part of what lies over a match: the small map, the list of kills, the abilities. Made by `ComposeHud`, it lives
/// as long as the client; while it is not shown its object is inactive, so it has no frames, but hears of events.
class HudPanel : public ClientManagerBehaviour {
public:
    virtual bool IsShownIn(UIState state) const = 0;
    /// A film of a match shows the fight and the player's controls, not their surroundings.
    virtual bool IsShownInFilms() const { return true; }

    /// To be called when something else than the state of the interface has changed the answer.
    void Refresh();

protected:
    /// Who only watches has neither abilities nor resources.
    bool IsSpectator() const;
};

}  // namespace zandrel
