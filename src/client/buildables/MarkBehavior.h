#pragma once

#include "client/app/ClientManager.h"

namespace zandrel {

class ClientObjectNetworkHandler;

/// A sign that a player has left on the ground for a while.
class MarkBehavior final : public ClientManagerBehaviour {
public:
    static constexpr float MARK_DURATION_SECONDS = 20;

    void OnCreated() override;

private:
    void InitializeMarkSprite();
    Routine DieAfterTime();

    ClientObjectNetworkHandler* clientObjectNetworkHandler = nullptr;
};

}  // namespace zandrel
