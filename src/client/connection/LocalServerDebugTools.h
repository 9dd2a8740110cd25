#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "rules/match/ZandrelServerHostInterface.h"

namespace zandrel {

class AIDebugDestination;
class Text;

/// Shows developers what goes on inside a match on this machine: `hub.object.Add<LocalServerDebugTools>()`.
class LocalServerDebugTools final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnDestroyed() override;

    /// Each bot carries its state over its head, and a mark stands where it wants to go.
    void ShowBots(bool shown);
    /// Until the bots report again.
    void ClearAIDebugInformation();
    /// Writes on each cell how dangerous it was when a place to start was last looked for.
    void ShowLastPlayerSpawnValues();

private:
    void SetAIDebugInformation(const ZandrelServerHostInterface::AIDebugInformation& information);
    void ClearSpawnValues();
    Text& Write(const std::string& words, KessVec2 position);

    struct Destination {
        Text* name = nullptr;
        AIDebugDestination* mark = nullptr;
    };
    std::unordered_map<int, Destination> destinations;  // by the ids of their bots
    std::vector<Text*> spawnValues;
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
