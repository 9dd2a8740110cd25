/*
 * Draws the arc of a melee attack from pictures of a right angle, turned in steps until they cover
 * its angle. Play turns the whole effect and starts Show of the subclass, which waits for the arm,
 * shows its pictures and hides them again. Angle and size come from the first blow among the
 * attacker's starting abilities, so there must be one.
 */
#include "client/effects/AttackEffect.h"

#include <algorithm>

#include "AbilityEffectData.pb.h"

#include "client/effects/Direction.h"
#include "core/Rounding.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/AbilityEffects.h"

namespace zandrel {

namespace {

constexpr float ANGLE_OF_PICTURE = 90;
constexpr float RADIUS_OF_PICTURE = 1.75F;
/// Until the arm swings forward.
constexpr float SECONDS_TO_STRIKE = 0.03F;

constexpr const char* BEGINNING = "effects/blow-begins";
constexpr const char* MIDDLE = "effects/blow";
constexpr const char* END = "effects/blow-ends";

}  // namespace

// An angle of 135 leaves 45 beyond the picture: two steps, with pictures at 22.5, 0 and -22.5.
// Each reaches 45 to both sides, so together they go from 67.5 to -67.5. Up to 90, a single
// picture stands in the middle.
AttackEffect::Spread::Spread(float angle) {
    constexpr float FULL_CIRCLE = 360;  // whatever the rules say
    const float beyondPicture = std::clamp(angle, ANGLE_OF_PICTURE, FULL_CIRCLE) - ANGLE_OF_PICTURE;
    numSteps = RoundHalfToEven(beyondPicture / STEP);
    initialAngle = beyondPicture / 2;
}

void AttackEffect::Play(Vector2 direction, const Color& color) {
    constexpr Vector2 CHEST{0, 0.35F};
    // The new routine shows nothing until the arm swings, so what is left of the last blow has to
    // go now.
    Hide();
    transform.SetLocalPosition(CHEST);
    transform.SetRotation(AngleOf(direction));
    Start(Show(color), playing);
}

void AttackEffect::OnDisabled() {
    Hide();
}

const ::AbilityEffectData::MeleeAttackData* AttackEffect::FindBlowOf(const SharedGameManager& rules,
                                                                     ObjectType attacker) {
    for (const AbilityType ability : rules.gameData->GetStartingAbilitiesPerObjectType(attacker)) {
        if (const auto* blow = FindBlow(rules.configurationManager->GetAbilityData(ability))) return blow;
    }
    return nullptr;
}

AttackEffect::Spread AttackEffect::FindSpread() const {
    // The rules hold the angle to one side: 60 there means 120 here.
    return Spread(2 * FindBlowOf(Shared(), attacker)->angle());
}

SpriteRenderer& AttackEffect::AddPicture() {
    auto& added = object.Child("Blow").Add<SpriteRenderer>(MIDDLE);
    added.SetLayer("Projectiles");
    added.SetEnabled(false);
    // A range of 3.5 gives 3.5 / 1.75 = 2, twice the size of the picture.
    added.transform.SetLocalScale(FindBlowOf(Shared(), attacker)->range() / RADIUS_OF_PICTURE);
    return added;
}

// --- One after the other ---------------------------------------------------------------------------------------------

Routine TileableSlashEffect::Show(Color color) {
    co_await Seconds(SECONDS_TO_STRIKE);
    if (!picture) picture = &AddPicture();
    const Spread spread = FindSpread();
    // There is one more middle picture than there are steps, and one each for beginning and end: 2
    // steps make 5 frames of 0.04 seconds.
    const int numFrames = spread.numSteps + 3;
    const auto show = [&](const char* sprite, int step) {
        picture->sprite = scene.sprites.Find(sprite);
        picture->transform.SetLocalRotation(spread.initialAngle - Spread::STEP * static_cast<float>(step));
    };
    picture->color = color;
    picture->SetEnabled(true);
    show(BEGINNING, 0);
    co_await Seconds(DURATION / static_cast<float>(numFrames));
    for (int step = 0; step <= spread.numSteps; ++step) {
        show(MIDDLE, step);
        co_await Seconds(DURATION / static_cast<float>(numFrames));
    }
    show(END, spread.numSteps);
    co_await Seconds(DURATION / static_cast<float>(numFrames));
    Hide();
}

void TileableSlashEffect::Hide() {
    if (picture) picture->SetEnabled(false);
}

// --- All at once -----------------------------------------------------------------------------------------------------

Routine TileableAttackConeEffect::Show(Color color) {
    co_await Seconds(SECONDS_TO_STRIKE);
    const Spread spread = FindSpread();
    // Tiles are kept for later blows. Two steps need three tiles, and the size before adding is
    // the number of the step.
    while (static_cast<int>(tiles.size()) <= spread.numSteps) {
        SpriteRenderer& tile = AddPicture();
        tile.transform.SetLocalRotation(spread.initialAngle - Spread::STEP * static_cast<float>(tiles.size()));
        tiles.push_back(&tile);
    }
    for (const char* sprite : {BEGINNING, MIDDLE, END}) {
        for (SpriteRenderer* tile : tiles) {
            tile->sprite = scene.sprites.Find(sprite);
            tile->color = color;
            tile->SetEnabled(true);
        }
        co_await Seconds(DURATION / 3);
    }
    Hide();
}

void TileableAttackConeEffect::Hide() {
    for (SpriteRenderer* tile : tiles)
        tile->SetEnabled(false);
}

}  // namespace zandrel
