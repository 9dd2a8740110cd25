#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "engine/draw/Color.h"
#include "engine/scene/Vector2.h"
#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

class SharedGameManager;
class SpriteRenderer;

/// What a blow leaves in the air: as wide and as far as it strikes, in the colour of a side.
class AttackEffect : public ClientManagerBehaviour {
public:
    /// Where one picture of a right angle has to stand to fill the angle of an attack, beside others or after them.
    struct Spread {
        static constexpr float STEP = 22.5F;  // degrees

        /// Of the whole angle, in degrees.
        explicit Spread(float angle);

        int numSteps;
        float initialAngle;  // of the first one, from the middle; the others follow clockwise
    };

    /// What somebody strikes with, be it only when a charge was too short. None for who does not.
    static const ::AbilityEffectData::MeleeAttackData* FindBlowOf(const SharedGameManager& rules, ObjectType attacker);

    explicit AttackEffect(ObjectType attackerType) : attacker(attackerType) {}

    /// Begins anew when it is still seen.
    void Play(Vector2 direction, const Color& color);

    void OnDisabled() override;

protected:
    static constexpr float DURATION = 0.2F;

    virtual Routine Show(Color color) = 0;
    virtual void Hide() = 0;
    /// Not shown yet, and of the size that the attack has.
    SpriteRenderer& AddPicture();
    Spread FindSpread() const;

private:
    const ObjectType attacker;
    RoutineHandle playing;
};

/// One picture that sweeps through the angle.
class TileableSlashEffect final : public AttackEffect {
public:
    using AttackEffect::AttackEffect;

private:
    Routine Show(Color color) override;
    void Hide() override;

    SpriteRenderer* picture = nullptr;  // from the first attack on
};

/// Many of them, which fill the angle at once.
class TileableAttackConeEffect final : public AttackEffect {
public:
    using AttackEffect::AttackEffect;

private:
    Routine Show(Color color) override;
    void Hide() override;

    std::vector<SpriteRenderer*> tiles;  // from the first attack on
};

}  // namespace zandrel
