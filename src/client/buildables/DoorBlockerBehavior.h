#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

/// A door, which opens for whoever comes near.
class DoorBlockerBehavior final : public BuildableBehavior {
public:
    void StatisticsChanged() override;
    bool GetDoorIsOpen() const { return isOpen; }

protected:
    void ResetState() override;
    void OnSpawned() override;

private:
    void SetDoorIsOpen(bool open);

    bool isOpen = false;
};

}  // namespace zandrel
