#pragma once

#include "client/app/ClientManager.h"

namespace zandrel {

/// Signs the player in as soon as there is a backend to be asked.
class AccountOpener final : public ClientManagerBehaviour {
public:
    void OnFrame() override;
};

}  // namespace zandrel
