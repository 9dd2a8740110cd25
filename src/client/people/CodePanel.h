#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class Text;

/// The code that brings others to where the player is, and the way out of there. A team can have a private room.
class CodePanel final : public ClientManagerBehaviour {
public:
    enum class Place { TEAM, PRIVATE_ROOM };

    explicit CodePanel(Place shownPlace);
    void OnCreated() override;

private:
    void Refresh();
    /// Whoever shows their screen to others may want to hide it.
    void ToggleTeamAndPrivateRoomCodeVisibility();
    void Leave();

    Place place;
    Text* code = nullptr;
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
