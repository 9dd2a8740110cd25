#pragma once

#include <string_view>

#include "client/app/ClientManager.h"
#include "client/ui/Fading.h"
#include "core/Ref.h"
#include "engine/scene/Template.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

class Bar;
class BuildableBehavior;
class ClientObjectNetworkHandler;
class ElementGroup;
class GraphicsHandler;
class ResourceUI;
class Text;

/// Over what stands and has been hit: how much of it is left, its level, and what the player can do about it.
class HealthBar final : public ClientManagerBehaviour {
public:
    static const Template LOOK;

    void SetTarget(BuildableBehavior& newTarget);
    /// Its numbers have changed.
    void UpdateVisuals();

    /// For a few seconds. An amount of 0 is not shown.
    void ShowAction(std::string_view text, int amount, StatisticType resource);
    void HideAction();
    bool IsActionVisible() const;
    /// Whether it is shown at this place of the world.
    bool IsActionAt(Vector2 place) const;

    // --- What it consists of ----------------------------------------------------------------------------------------

    ElementGroup* group = nullptr;
    Bar* health = nullptr;
    Text* levelText = nullptr;
    SceneObject* action = nullptr;
    Text* actionText = nullptr;
    ResourceUI* actionCost = nullptr;

    void OnCreated() override;
    void OnLateFrame() override;

private:
    void OnDespawned();
    void SetLevelInfo(int level);

    Ref<BuildableBehavior> target;
    ClientObjectNetworkHandler* network = nullptr;
    GraphicsHandler* graphics = nullptr;
    Fading fading;
    double actionEnd = 0;  // scene time
};

}  // namespace zandrel
