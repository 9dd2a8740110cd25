#pragma once

#include <string>
#include <vector>

#include "client/objects/ObjectPart.h"
#include "client/objects/ParentTransformType.h"
#include "engine/draw/Color.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class AnimationHandler;
class Figure;
class Particles;
class SpriteRenderer;

/// The look of one object: its colour, how far the player sees it, its flashes, and the marks that it bears.
class GraphicsHandler final : public ObjectPart {
public:
    static constexpr float DEFAULT_ALPHA_FADE_STEP = 0.2F;
    static constexpr float GRASS_ALPHA_PLAYER = 0.5F;
    static constexpr float GRASS_ALPHA_OBJECT = 0.8F;

    // --- What the template gives the object; any of it may be missing -----------------------------------------------

    ParentTransformType parentTransformType = ParentTransformType::NONE;
    Figure* figure = nullptr;
    std::string drawing;  // of the figure, in no skin
    SpriteRenderer* teamIndicatorSpriteRenderer = nullptr;
    SpriteRenderer* auraSpriteRenderer = nullptr;
    SpriteRenderer* bubbleSpriteRenderer = nullptr;

    // --- Colour -----------------------------------------------------------------------------------------------------

    /// Its alpha does not count: that follows what the player sees.
    void SetBaseColor(const Color& color);
    void SetFogColorMultiplier(float multiplier);
    /// For each flash the colour is shown for so many seconds, and the object's own one in between.
    void FlashColor(const Color& color, int numberOfFlashes, float flashSpeed);
    /// Once, so lightly that one still knows the face; with a white edge at first when it was struck.
    void Tint(const Color& color, float seconds, bool isStruck);
    void StopFlashing();

    // --- Sight ------------------------------------------------------------------------------------------------------

    void SetBaseAlpha(float alpha);
    /// Nothing when the object is on its way there already. The rate is a change for each twentieth of a second. What
    /// is less than fully seen from the start is so at once, or what hides would be seen to fade.
    void SetBaseAlphaSmooth(float alpha, float fadeRate);
    void HideObjectAtStart();
    /// Of an enemy in disguise, only the disguise is seen.
    bool IsCurrentlyVisibleForLocalPlayer() const;
    void EnableGraphics();
    void DisableGraphics();
    bool GetGraphicsEnabled() const { return graphicsEnabled; }
    /// An attack betrays whoever hides, for a second.
    void NotifyOfVisibilityCausingEvent();
    bool CausedVisibilityEventRecently() const;
    void BringAboveFog(bool seenThruFog, bool showInSight);
    /// What the light has decided last, and all else that decides whether the object is seen, for the log.
    void SetLastLightingUpdate(bool visible, bool causedVisibilityEventRecently, bool hiddenByGrassOrAbility);
    std::string GetVisibilityDebugString() const;
    void SetDisguised(bool disguised);

    // --- Shape ------------------------------------------------------------------------------------------------------

    void SetSkin(int skinID);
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
    void EnableLevelUpEffectIfDesired();
    void DisableLevelUpEffect();
    void EnablePoisonEffect(float secondsLeft);
    void EnableBerserkEffect(float secondsLeft);
    void DisableBerserkEffect();

    void ResetState();

    /// For pictures that an object gets later; they take its colour and show as far as it does.
    void AddSpriteRenderer(SpriteRenderer& sprite);

    /// None for an object that never moves by itself.
    AnimationHandler* GetAnimationHandler() const;

    float grassAlpha = GRASS_ALPHA_PLAYER;
    bool isLocalPlayer = false;
    bool isFriendly = false;
    bool footPuffsEnabled = false;

    void OnCreated() override;

private:
    /// An effect that goes by itself: made when it is first needed, kept for the next use.
    struct TimedEffect {
        Particles* particles = nullptr;
        float endTime = 0;  // scene time
        RoutineHandle ending;
    };

    struct LightingUpdate {
        bool isVisible = false;
        bool causedEventRecently = false;
        float secondsSinceEvent = 0;
        bool isHidden = false;
    };

    void OnSpawned();
    void OnAddedToScene();
    void OnDespawned();

    bool TakesColor(const SpriteRenderer& sprite) const;
    /// Each part that shows the object's own colour.
    template <class Change>
    void ForEachPicture(Change change);
    void Paint(const Color& color, float share);
    void ShowEdge(float width);
    void EndFlash();
    void ApplyAlpha(float alpha);
    Routine Flash(Color color, int numberOfFlashes, float seconds);
    Routine ShowTint(Color color, float seconds, bool isStruck);
    Routine Fade(float fadeRate);

    void ShowFor(TimedEffect& effect, const char* sprite, const Color& color, float seconds);
    void Hide(TimedEffect& effect);
    Routine EndLater(TimedEffect* effect);
    void RefreshMarks();

    SpriteRenderer* spriteRenderer = nullptr;
    std::vector<SpriteRenderer*> spriteRenderers;
    std::string originalLayerName;

    Color baseColor = WHITE;
    float fogColorMultiplier = 1;
    bool flashing = false;
    float currentAlpha = 1;
    float currentTargetAlpha = 1;
    bool wasJudged = false;  // since it came: how far the player sees it
    bool graphicsEnabled = true;
    float timeOfLastVisibilityCausingEvent = -10;
    LightingUpdate lastLightingUpdate;
    bool bubbleVisible = false;
    bool auraVisible = false;

    SpriteRenderer* chargingIndicator = nullptr;  // from the first charge on
    double nextFootPuffTime = 0;                  // scene time
    float footPuffOffsetX = 0;
    TimedEffect healing;
    TimedEffect levelUp;
    TimedEffect poison;
    TimedEffect berserk;
    RoutineHandle flash;
    RoutineHandle fade;
};

}  // namespace zandrel
