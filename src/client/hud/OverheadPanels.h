#pragma once

#include <unordered_map>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

class BuildableBehavior;
class HealthBar;
class MovingObjectUI;
class SceneObject;
class Template;
class UpdateEvent;

/// Gives everybody who walks a panel over the head, and a bar to whatever stands and has been hit. They lie in the
/// world, but their letters are as large as those of the screen.
class OverheadPanels final : public ClientManagerBehaviour {
public:
    /// None for somebody who is not there.
    MovingObjectUI* FindPanel(int serverID) const;
    /// Makes one when there is none yet. None for what shows its damage by itself.
    HealthBar* GetBar(BuildableBehavior& building);
    /// Whatever offers there to be improved or repaired. None elsewhere.
    const SceneObject* FindOffering(Vector2 place) const;

    void OnCreated() override;
    void OnLateFrame() override;

private:
    void KeepNamesApart();
    void OnTrackingStarted(SceneObject& tracked);
    void OnTrackingStopped(SceneObject& tracked);
    void OnBuildingChanged(BuildableBehavior& building);
    void OnEventApplied(const UpdateEvent& event);
    SceneObject& Spawn(const Template& look);

    std::unordered_map<const SceneObject*, MovingObjectUI*> panels;  // by whom they belong to
    std::unordered_map<const SceneObject*, HealthBar*> bars;
};

}  // namespace zandrel
