#pragma once

#include "client/TestClient.h"
#include "client/developer/DeveloperMode.h"

namespace zandrel {

/// Starts the client again, as `zandrel --developer` does.
inline DeveloperMode& BecomeDeveloper(TestClient& client) {
    auto& mode = client.scene.System<DeveloperMode>();
    mode.isOn = true;
    client.hub->object.DestroyNow();
    client.hub = &StartClient(client.scene, client.services);
    return mode;
}

}  // namespace zandrel
