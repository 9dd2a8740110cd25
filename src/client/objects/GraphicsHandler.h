#pragma once

#include "client/app/ClientManager.h"
#include "client/objects/ParentTransformType.h"
#include "engine/draw/Color.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class AnimationHandler;

/// The look of one object: its colour, how far the player sees it, its flashes, and the marks that it bears.
class GraphicsHandler final : public ClientManagerBehaviour {
public:
    static constexpr float DEFAULT_ALPHA_FADE_STEP = 0.2F;
    static constexpr float GRASS_ALPHA_PLAYER = 0.5F;
    static constexpr float GRASS_ALPHA_OBJECT = 0.8F;

    // --- Colour -----------------------------------------------------------------------------------------------------

    /// Its alpha does not count: that follows what the player sees.
    void SetBaseColor(const Color& color);
    const Color& GetBaseColor() const { return baseColor; }
    void SetFogColorMultiplier(float multiplier);
    void FlashColor(const Color& color, int numberOfFlashes, float flashSpeed, bool setAdditive);
    void StopFlashing();

    // --- Sight ------------------------------------------------------------------------------------------------------

    void SetBaseAlpha(float alpha);
    /// Nothing when the object is on its way there already.
    void SetBaseAlphaSmooth(float alpha, float fadeRate);
    void HideObjectAtStart();
    bool IsCurrentlyVisibleForLocalPlayer() const { return currentTargetAlpha > 0; }
    void EnableGraphics();
    void DisableGraphics();
    bool GetGraphicsEnabled() const;
    /// An attack betrays whoever hides, for a second.
    void NotifyOfVisibilityCausingEvent();
    bool CausedVisibilityEventRecently() const;
    void BringAboveFog(bool seenThruFog, bool showInSight);
    void SetDisguised(bool disguised);

    // --- Shape ------------------------------------------------------------------------------------------------------

    void SetSkin(int skinID);
    void SetScale(float scale);
    void SetFlipX(bool flip);
    void SetHeight(float newHeight);

    // --- Marks and effects ------------------------------------------------------------------------------------------

    void SetTeamIndicatorColor(bool friendly);
    void SetBubbleVisibility(bool visible, bool isBuilding);
    void SetAuraVisibility(bool visible);
    void SetTargeted(bool targeted);
    void SetCharging(float charging);
    void SetSpecialAttackVisible(bool visible);
    void SetFootPuffsDirection(Vector2 velocity);
    void EmitFootpuff();
    void EnableHealingEffectIfDesired();
    void DisableHealingEffect();
    void EnableLevelUpEffectIfDesired();
    void DisableLevelUpEffect();
    void EnablePoisonEffect(float secondsLeft);
    void EnableBerserkEffect(float secondsLeft);
    void DisableBerserkEffect();

    void ResetState();

    /// None for an object that never moves by itself.
    AnimationHandler* GetAnimationHandler() const;

    ParentTransformType parentTransformType = ParentTransformType::NONE;
    float grassAlpha = GRASS_ALPHA_PLAYER;
    bool isLocalPlayer = false;
    bool isFriendly = false;
    bool footPuffsEnabled = false;

private:
    Color baseColor = WHITE;
    float currentTargetAlpha = 1;
};

}  // namespace zandrel
