#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "client/arena/TerrainSkin.h"
#include "client/objects/ObjectPart.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

class SpriteRenderer;
enum class SoundType : int;

/// What stands in the world and does not walk. Kinds that do more derive from it; they live in `client/buildables`.
class BuildableBehavior : public ObjectPart {
public:
    /// Its statistics or effects have changed.
    virtual void StatisticsChanged();
    void PlayRepairedAnimation();
    /// Somebody has gathered from it, collected or repaired it.
    virtual void OnInteractionComplete(int byServerID, bool byLocalPlayer);
    /// Only for what shoots.
    virtual void PlayAttackAnimation(Vector2 /*direction*/) {}
    /// The server has taken it away. True when it shows its own end, and then leaves by itself.
    virtual bool EndByItself() { return false; }

    /// For the bar above it. What shows its damage by itself has none.
    bool ShowsHealthBar() const;
    float MaxHealth() const { return maxHealth; }

    /// The ground below it belongs to another land now.
    void AdoptLand();

    /// Only its own side sees it, half transparent.
    bool currentlyHidden = false;

    void OnCreated() override;

protected:
    virtual void OnSpawned();
    virtual void OnAddedToScene() {}
    virtual void OnDespawned();
    virtual void ResetState();

    // --- For those that derive from it ------------------------------------------------------------------------------

    /// Where it tells what somebody has gained.
    Vector2 PlaceOfWords() const { return Position() + Vector2{0, 0.6F}; }
    /// What hides is seen by everybody for so long after it was built.
    static constexpr float SECONDS_IN_THE_OPEN = 1;

    ObjectType Type() const;
    Vector2 Position() const;
    bool IsFriendly() const;
    float Statistic(StatisticType type) const;
    void PlaySound(SoundType sound) const;
    void FlashGrey() const;
    /// From now on its usual picture, in the colours of the land where there are any: that on which it stands, unless
    /// it comes from another one.
    void SetUsualLook(const std::string& picture, std::optional<TerrainSkin> land = {});
    /// Its usual picture with this ending, such as "open" for "wall-open". Where there is none, as with an empty
    /// ending, the usual one.
    void ShowLook(std::string_view ending);
    /// Stands in everybody's way, or lets feet and shots pass.
    void SetSolid(bool isSolid) const;

    SpriteRenderer* spriteRenderer = nullptr;
    float lastHealth = 1;
    float maxHealth = 1;

private:
    bool HasHealth() const;
    void ShowDamage(float health);
    Routine RaiseDust();
    Routine DespawnAfterDelay(float lifetime);

    std::string pictureOfKind;
    std::string usualPicture;  // in no land's colours
    std::optional<TerrainSkin> ownLand;
    std::string shownEnding;
    SpritePtr usualLook;
    SpritePtr hurtLook;  // none for most
};

}  // namespace zandrel
