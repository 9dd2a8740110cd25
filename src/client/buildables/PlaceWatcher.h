#pragma once

#include "client/app/ClientManager.h"

namespace zandrel {

/// Tells news from history: the server says only what is near, so what it tells of a place that has just come onto the
/// screen happened before.
class PlaceWatcher final : public ClientManagerBehaviour {
public:
    bool HappensNow() const;

    void OnLateFrame() override;
    void OnDisabled() override { isOnScreen = false; }

private:
    bool isOnScreen = false;
    double arrival = 0;  // scene time
};

}  // namespace zandrel
