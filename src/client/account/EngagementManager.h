#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// Tells the backend how long newcomers really play: every half minute in which they have done something.
class EngagementManager final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnFrame() override;

private:
    bool IsNewcomer() const;
    Routine ReportActivity();
    void LogActiveEngagement() const;
    void MarkEngaged();

    bool hasFirstEngagement = false;
    bool isEngaged = false;  // since the last report
    int currentActiveSeconds = 0;
    Subscription sessions;
};

}  // namespace zandrel
