#include "client/tutorial/Tutorial.h"
#include "client/tutorial/TutorialActions.h"

namespace zandrel {

namespace {

using LoadMap = TutorialActionLoadMap;
using SelectCharacter = TutorialActionSelectCharacter;
using SetText = TutorialActionSetText;
using SetUIVisibility = TutorialActionSetUIVisibility;
using SpawnDroppedItem = TutorialActionSpawnDroppedItem;
using SpawnEnemy = TutorialActionSpawnEnemy;
using Target = TutorialActionSetTargetPosition;
using TargetArea = TutorialActionSetTargetArea;
using Wait = TutorialActionWaitForSeconds;

using enum TutorialAnimation;
using enum TutorialStepTriggerCondition;

// Each lesson adds something to what lies over the match.
constexpr auto FALLING = TutorialUIVisibility::Settings;
constexpr auto WALKING = FALLING | TutorialUIVisibility::LeftStick;
constexpr auto DASHING = WALKING | TutorialUIVisibility::DashAbility;
constexpr auto SHOOTING = DASHING | TutorialUIVisibility::RightStick;
constexpr auto BUILDING = SHOOTING | TutorialUIVisibility::Abilities;
constexpr auto FIGHTING = BUILDING | TutorialUIVisibility::Map;

/// An enemy is known a moment after it was made. Only then can it be told whether one is left.
constexpr Wait UNTIL_SEEN{1};

constexpr TutorialHint WALK{DragLeft, TutorialAnimTarget::LeftStick};
constexpr TutorialHint DASH{QuickTap, TutorialAnimTarget::DashButton};
constexpr TutorialHint SHOOT{DragRight, TutorialAnimTarget::RightStick};
constexpr TutorialHint USE_ABILITY{DragRight, TutorialAnimTarget::AbilityButton};

/// Whoever walks along the way comes into the light, however far from its middle.
TargetArea LightAcrossWay(Vector2 place) {
    constexpr Vector2 SIZE{2.4F, 5};
    return {Rectangle::Around(place, SIZE)};
}

/// Who stands there to be shot at.
SpawnEnemy Dummy(Vector2 place) {
    return {.enemyType = ObjectType::PIKEMAN, .gridPosition = place, .canAttack = false, .canChase = false};
}

TutorialStep Load() {
    return {.metricsName = "load",
            .actions = {SelectCharacter{}, LoadMap{"tutorial"}, SetUIVisibility{FALLING}},
            .skippable = false};
}

constexpr float LANDING_SECONDS = 5;

/// A picture, of which nothing else may take the eye. Whoever has keys reads what comes next already.
TutorialStep HoldDevice() {
    return {.metricsName = "hold",
            .actions = {SetUIVisibility{FALLING}, SetText{"Tutorial/Land", true}, Wait{LANDING_SECONDS / 2}}};
}

TutorialStep Land(float seconds) {
    return {.metricsName = "land", .actions = {SetUIVisibility{FALLING}, SetText{"Tutorial/Land"}, Wait{seconds}}};
}

TutorialStep Walk() {
    return {.metricsName = "walk",
            .actions = {SetUIVisibility{WALKING}, SetText{"Tutorial/Walk", false, WALK}, LightAcrossWay({-15, 0})}};
}

TutorialStep Dash() {
    return {.metricsName = "dash",
            .actions = {SetUIVisibility{DASHING}, SetText{"Tutorial/Dash", false, DASH}, LightAcrossWay({-9, 0})}};
}

TutorialStep Shoot() {
    return {
        .metricsName = "shoot",
        .actions = {SetUIVisibility{SHOOTING}, SetText{"Tutorial/Shoot", false, SHOOT}, Dummy({-6, 1}), UNTIL_SEEN}};
}

/// With simpler controls, players aim and shoot by themselves whenever they stand still.
TutorialStep StandStill() {
    return {.metricsName = "shoot",
            .actions = {SetUIVisibility{SHOOTING}, SetText{"Tutorial/StandStill"}, Dummy({-6, 1}), UNTIL_SEEN}};
}

constexpr Vector2 CHEST{0, 0};

/// A closed chest keeps everybody at a distance: who stands on its place has opened it.
TutorialStep OpenChest() {
    return {.metricsName = "chest",
            .triggerConditions = {AllEnemiesDead},
            .actions = {
                SetUIVisibility{SHOOTING}, SetText{"Tutorial/Chest"},
                SpawnEnemy{
                    .enemyType = ObjectType::INGAME_CHEST_COMMON, .gridPosition = CHEST, .showArrowOffscreen = false},
                Target{CHEST, 0.8F}}};
}

/// Whoever was quick has run past it.
TutorialStep FindAbility() {
    return {.metricsName = "find",
            .actions = {SetUIVisibility{SHOOTING}, SetText{"Tutorial/Chest"},
                        SpawnDroppedItem{AbilityType::CATAPULT, CHEST}, Target{CHEST, 0.8F}, UNTIL_SEEN}};
}

/// No shot reaches the guard behind his fence.
TutorialStep Build() {
    return {.metricsName = "build",
            .triggerConditions = {AbilityPickedUp},
            .actions = {SetUIVisibility{BUILDING}, SetText{"Tutorial/Build", false, USE_ABILITY}, Dummy({4.5F, 3}),
                        UNTIL_SEEN}};
}

TutorialStep Fight() {
    return {.metricsName = "fight",
            .triggerConditions = {AllEnemiesDead},
            .actions = {SetUIVisibility{FIGHTING}, SetText{"Tutorial/Fight"},
                        SpawnEnemy{.enemyType = ObjectType::RAT, .gridPosition = {17, 3}},
                        SpawnEnemy{.enemyType = ObjectType::RAT, .gridPosition = {17, -3}},
                        SpawnEnemy{.enemyType = ObjectType::PIKEMAN, .gridPosition = {18, 0}}, UNTIL_SEEN}};
}

TutorialStep Won() {
    return {.metricsName = "won",
            .triggerConditions = {AllEnemiesDead},
            .actions = {SetUIVisibility{FIGHTING}, SetText{"Tutorial/Won"}, Wait{4}}};
}

}  // namespace

const std::vector<Tutorial>& AllTutorials() {
    using enum TutorialTriggerCondition;
    static const std::vector<Tutorial> TUTORIALS{
        {.tutorialID = TutorialID::mobile_gameplay_basics,
         .triggerConditions = {FirstTimeLoading},
         .tutorialSteps = {Load(), HoldDevice(), Land(LANDING_SECONDS / 2), Walk(), Dash(), Shoot(), OpenChest(),
                           FindAbility(), Build(), Fight(), Won()}},
        // No abilities lie around there.
        {.tutorialID = TutorialID::mobile_gameplay_basics_simplified_controls,
         .triggerConditions = {FirstTimeLoading, SimplifiedControlsGroup},
         .tutorialSteps = {Load(), Land(LANDING_SECONDS), Walk(), Dash(), StandStill(), Fight(), Won()}},
    };
    return TUTORIALS;
}

}  // namespace zandrel
