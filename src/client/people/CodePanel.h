#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class Text;

/// The code that brings others to the player's team or private room, and the way out of it.
class CodePanel final : public ClientManagerBehaviour {
public:
    CodePanel();
    void OnCreated() override;

private:
    void Refresh();
    /// Whoever shows their screen to others may want to hide it.
    void ToggleTeamAndPrivateRoomCodeVisibility();
    void Leave();

    Text* code = nullptr;
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
