#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

class ClientPhysicsComponent;
class HitAreaImage;
class Line;
class PlayerHandler;
class SpriteRenderer;

/// Shows what a shot or a blow will hit while the player aims. All distances come from the shared rules.
class AbilityPreviewManager final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::SCREENS;

    enum class PreviewType {
        LINE_AIM_LIMITED,    // thrown: lands where the player aims
        LINE_RANGE_LIMITED,  // flies until it hits something
        LINE_RANGE_FIXED,    // the same, and the line ends at what it hits
        CONE,
        CIRCLE,  // at the place where the player aims
    };
    struct PreviewParameters {
        PreviewType previewType;
        float range = 0;
        float coneAngle = 0;  // in radians, to each side
        float radius = 0;     // of what flies
        float aoeRadius = 0;  // of what happens where it ends; 0 for nothing
    };
    PreviewParameters ParametersOf(const PlayerHandler& player, AbilityType ability) const;

    /// An own building to repair or something to gather, which the aim touches from close by; none when the player
    /// would shoot.
    ClientPhysicsComponent* UsefulThing() const { return usefulThing; }

    void OnCreated() override;
    void OnFrame() override;

private:
    struct Aim;

    void Hide();
    bool IsShown() const;
    Vector2 FindAim(PlayerHandler& player) const;
    AbilityType GetAbilityBeingUsed(const PlayerHandler& player) const;
    float CalcDashDistanceForDashAttack(const PlayerHandler& player, AbilityType ability) const;
    void Sweep(Aim& aim) const;
    void FindUsefulThing(const Aim& aim);
    void Show(const Aim& aim);
    void ShowArc(const Aim& aim);
    void ShowChainTargets(const Aim& aim);
    void Mark(Vector2 place, const SpritePtr& picture);

    HitAreaImage* area = nullptr;
    HitAreaImage* circle = nullptr;
    Line* arc = nullptr;
    SpritePtr reticleSprite;
    SpritePtr repairSprite;
    std::vector<SpriteRenderer*> marks;
    std::size_t numMarks = 0;  // that are shown
    ClientPhysicsComponent* usefulThing = nullptr;
};

}  // namespace zandrel
