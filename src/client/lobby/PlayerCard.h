#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class ProgressBar;
class Text;

/// Who plays here: name, level, and how far it is to the next one. Leads to the account.
class PlayerCard final : public ClientManagerBehaviour {
public:
    PlayerCard();

    void OnCreated() override;
    void OnEnabled() override { Refresh(); }

private:
    void Refresh();

    Text* playerName = nullptr;
    Text* levelText = nullptr;
    ProgressBar* metaXPBar = nullptr;
    std::vector<Subscription> changes;
};

}  // namespace zandrel
