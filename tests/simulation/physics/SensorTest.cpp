/*
 * Checks when sensors report visitors and with which count. The configuration offers two sensors
 * that differ in allowUntrigger, and the fixture subscribes to the events of the one under test
 * and turns them into a string. A test moves a visitor, which then informs the sensors around it,
 * and compares the string with the reports it expects. Further cases cover removal of a visitor or
 * of the sensor, players who are still choosing a start, and the distance at which sensors are
 * found.
 */
#include <gtest/gtest.h>
#include <string>

#include "ComponentData.pb.h"
#include "ObjectData.pb.h"

#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/SensorComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

// With allowUntrigger a sensor remembers its visitors, so it reports arrivals and departures but
// no moves in between.
constexpr ObjectType COUNTING = ObjectType::DOOR_SENSOR;
// Without the flag no visitor is remembered: a move that ends inside is reported with a count of
// 1, and leaving is silent.
constexpr ObjectType REPEATING = ObjectType::SLOW_TRAP;

::Configuration::Configuration WithPlainSensors() {
    ::Configuration::Configuration configuration = SmallConfiguration();
    // Apart from the type, the two entries differ in allowUntrigger alone, so different reports
    // come from that flag.
    AddObject(configuration, R"({"objectType": "DOOR_SENSOR", "isSensor": true, "components": [
        {"physicsComponent": {"dynamicSquareTrigger": {}}}, {"sensorComponent": {"allowUntrigger": true}},
        {"objectNetworkComponent": {}}]})");
    AddObject(configuration, R"({"objectType": "SLOW_TRAP", "isSensor": true, "components": [
        {"physicsComponent": {"dynamicSquareTrigger": {}}}, {"sensorComponent": {}},
        {"objectNetworkComponent": {}}]})");
    return configuration;
}

/// Writes down what a sensor reports: "+2" when the second visitor comes, "-1" when one is left.
struct SensorTest : testing::Test, Duel {
    using Duel::Run;

    SensorTest() : Duel(WithPlainSensors()) {}

    // Another call replaces both subscriptions, so the string follows the sensor made last.
    SensorComponent& Sensor(ObjectType type, KessVec2 position, float radius = 1) {
        SensorComponent& sensor = *Put(type, position).physics->sensorComponent;
        sensor.SetSensorParameters(true, radius);
        came = sensor.triggeredEvent.Subscribe(
            [this](PhysicsComponent&, int count) { heard += "+" + std::to_string(count); });
        went = sensor.untriggeredEvent.Subscribe(
            [this](PhysicsComponent&, int count) { heard += "-" + std::to_string(count); });
        return sensor;
    }
    // Clearing first leaves the reports of this one move. Two reports in a move would be joined,
    // such as "+1-0".
    std::string AfterMove(const ZandrelObject& object, KessVec2 position) {
        heard.clear();
        object.physics->SetTransform(position, 0);
        object.physics->InformSensorTriggersIfNecessary();
        return heard;
    }

    std::string heard;
    // Declared after the string their callbacks write to, so both subscriptions are destroyed
    // before it, and before the Duel base with its match.
    Subscription came;
    Subscription went;
};

TEST_F(SensorTest, CountsWhoComesAndGoes) {
    Sensor(COUNTING, {0, 0});
    const ZandrelObject& first = Fighter(1, {9, 9});
    const ZandrelObject& second = Fighter(2, {9, 9});
    // The distance equals the radius of 1, which does not count as inside; 0.9 does.
    EXPECT_EQ(AfterMove(first, {1, 0}), "") << "the edge is outside";
    EXPECT_EQ(AfterMove(first, {0.9F, 0}), "+1");
    EXPECT_EQ(AfterMove(first, {0, 0.5F}), "") << "still inside";
    EXPECT_EQ(AfterMove(second, {0, 0}), "+2");
    EXPECT_EQ(AfterMove(first, {0, 2}), "-1");
    EXPECT_EQ(AfterMove(first, {0, 3}), "");
    // The count is what remains after the departure, hence 0 for the last visitor.
    EXPECT_EQ(AfterMove(second, {9, 0}), "-0");
}

TEST_F(SensorTest, WithoutCountingReportsEveryMoveInside) {
    Sensor(REPEATING, {0, 0});
    const ZandrelObject& visitor = Fighter(1, {9, 9});
    for (const float x : {0.5F, 0.0F, -0.5F})
        EXPECT_EQ(AfterMove(visitor, {x, 0}), "+1");
    EXPECT_EQ(AfterMove(visitor, {-2, 0}), "");
}

TEST_F(SensorTest, WhoeverDiesInsideLeaves) {
    Sensor(COUNTING, {0, 0});
    ZandrelObject& mortal = Put(ObjectType::FIRE_ELEMENTAL, {9, 9}, 0);
    const ZandrelObject& survivor = Fighter(1, {9, 9});
    AfterMove(mortal, {0, 0});
    AfterMove(survivor, {0, 0});
    heard.clear();
    // The removal itself has to raise the report, since nobody moves here; the survivor is the one
    // left.
    Remove(mortal);
    EXPECT_EQ(heard, "-1");
    EXPECT_EQ(AfterMove(survivor, {5, 0}), "-0");
}

TEST_F(SensorTest, NothingIsTouchedWhileChoosingAStart) {
    Sensor(COUNTING, {0, 0});
    const ZandrelObject& player = Fighter(1, {9, 9});
    PlayerState& state = player.player->sharedPlayerComponent->playerState;
    // The state is a reference into the player's component, so the assignment takes effect for the
    // next move.
    state = PlayerState::CHOOSING_SPAWN;
    EXPECT_EQ(AfterMove(player, {0, 0}), "");
    state = PlayerState::SPAWNING;
    // The place is the same as before. Had the first move been recorded, the sensor would take the
    // player as still inside and stay silent.
    EXPECT_EQ(AfterMove(player, {0, 0}), "+1");
}

TEST_F(SensorTest, ADeadSensorIsForgottenInSilence) {
    const ZandrelObject& visitor = Fighter(1, {9, 9});
    SensorComponent& sensor = Sensor(COUNTING, {0, 0});
    AfterMove(visitor, {0, 0});
    heard.clear();
    // The visitor is still inside at this moment, yet the end of the sensor does not count as a
    // departure.
    Remove(*sensor.gameObject);
    EXPECT_EQ(heard, "");

    EXPECT_EQ(&Sensor(COUNTING, {0, 0}), &sensor) << "from the pool";
    // A visitor kept from the former life would be taken as still inside, and the result would be
    // empty.
    EXPECT_EQ(AfterMove(visitor, {0, 0}), "+1") << "the next life begins without visitors";
}

TEST_F(SensorTest, ReportsNothingOnceItIsUsedUp) {
    SensorComponent& sensor = Sensor(REPEATING, {0, 0});
    const ZandrelObject& first = Fighter(1, {9, 9});
    const ZandrelObject& second = Fighter(2, {9, 9});
    // The removal happens inside the sensor's own event, so the sensor must bear losing its object
    // while it reports.
    const Subscription pickup = sensor.triggeredEvent.Subscribe(
        [&](PhysicsComponent&, int) { match->objectManager->RemoveObjectFromScene(*sensor.gameObject); });
    EXPECT_EQ(AfterMove(first, {0, 0}), "+1");
    EXPECT_EQ(AfterMove(second, {0, 0}), "") << "in the same step";
}

TEST_F(SensorTest, MovesWithItsBody) {
    const SensorComponent& sensor = Sensor(COUNTING, {0, 0});
    const ZandrelObject& visitor = Fighter(1, {5, 0});
    EXPECT_EQ(AfterMove(visitor, {5, 0}), "");
    sensor.physicsComponent->SetTransform({5.5F, 0}, 0);
    // The visitor is set to where it already stands, because its call is what makes the sensor
    // notice the new distance of 0.5.
    EXPECT_EQ(AfterMove(visitor, {5, 0}), "+1");
    sensor.physicsComponent->SetTransform({-5, 0}, 0);
    EXPECT_EQ(AfterMove(visitor, {5, 0}), "-0");
}

// Visitors look for sensors in a box of two units to each side.
TEST_F(SensorTest, ReachesNoFartherThanVisitorsLook) {
    // The radius covers both places below, so the box decides. It is measured per axis: (2.4, 2.4)
    // is about 3.4 away and still found, while (2.6, 0) is nearer and missed.
    Sensor(REPEATING, {0, 0}, 10);
    const ZandrelObject& visitor = Fighter(1, {9, 9});
    EXPECT_EQ(AfterMove(visitor, {2.4F, 2.4F}), "+1");
    EXPECT_EQ(AfterMove(visitor, {2.6F, 0}), "");
}

}  // namespace
}  // namespace zandrel
