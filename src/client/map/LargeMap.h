#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class MapView;
class SceneObject;

/// The whole arena in the middle of the screen, until it is clicked away.
class LargeMap final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnLateFrame() override;

private:
    void Build();
    void Show();

    SceneObject* scrim = nullptr;
    SceneObject* frame = nullptr;
    MapView* view = nullptr;
    Subscription sizeChanges;
    Subscription stateChanges;
    Subscription visibilityChanges;
};

}  // namespace zandrel
