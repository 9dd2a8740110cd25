#pragma once

#include <functional>

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// Opens its door while anybody stands before it.
class ServerDoorSensorBuildableComponent : public ServerBuildableComponent {
public:
    void OnSpawnOld() override;

    /// Called with true to open and false to close.
    void SetTriggerCallback(std::function<void(bool)> action) { triggerAction = std::move(action); }

private:
    void SetOpen(bool open);

    bool isOpen = false;
    std::function<void(bool)> triggerAction;
};

}  // namespace zandrel
