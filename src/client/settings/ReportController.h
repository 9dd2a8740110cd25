#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// Whom the player has met in the last match, and whom they do not want to read any more.
class ReportController final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnDisabled() override;

private:
    void Build();
    void Refresh();
    void SetRecentPlayerNames();
    void RefreshMutedPlayerList();
    SceneObject& AddPlayer(SceneObject& list, const std::string& name, const std::string& id) const;

    SceneObject* reportPlayerList = nullptr;
    SceneObject* mutedPlayerList = nullptr;
    std::vector<Subscription> news;
};

}  // namespace zandrel
