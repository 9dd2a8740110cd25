/*
 * Checks which bodies each collision and targeting filter lets through. The fixture fills one
 * world with a named body for each kind of thing, varying owner, team and life state, and
 * remembers the order of naming. A test runs a filter over all these bodies and joins the names of
 * those kept into one string, which is compared with a table. The first test covers filters that
 * look at one body, the second those that also depend on who is asking. Adding or reordering
 * bodies in the fixture therefore affects the expected strings.
 */
#include <gtest/gtest.h>
#include <map>
#include <string>

#include "ComponentData.pb.h"
#include "ObjectData.pb.h"

#include "Side.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {
namespace {

// Actor numbers of the players, with 0 for things that nobody owns. They also serve as owners of
// the placed objects.
constexpr std::uint16_t NOBODY = 0;
constexpr std::uint16_t ME = 1;
constexpr std::uint16_t FRIEND = 2;
constexpr std::uint16_t FOE = 3;
constexpr std::uint16_t CORPSE = 4;
constexpr std::uint16_t NO_TEAM = SharedGameManager::NO_TEAM_ID;
// Team ids are far from the actor numbers, so a filter that compares an owner with a team by
// mistake does not pass by chance.
constexpr std::uint16_t OURS = 300;
constexpr std::uint16_t THEIRS = 400;

::Configuration::Configuration EverythingWithABody() {
    ::Configuration::Configuration configuration = SmallConfiguration();
    // Adds definitions whose flags differ, so that filters reading different flags give different
    // lists. The loop body then gives each a square body and a network component.
    for (const char* object : {
             R"({"objectType": "EXPLODING_BARREL", "isBuilt": true, "isBulletObstacle": true, "isDamageable": true,
                 "isMeleeDamageable": true})",
             R"({"objectType": "DECORATION_BREAKABLE", "isBulletObstacle": true, "isDamageable": true,
                 "isMeleeDamageable": true})",
             R"({"objectType": "DOOR_BLOCKER", "isBulletObstacle": true})",
             R"({"objectType": "BARRACKS", "isBuilt": true, "isGenerator": true, "isRepairable": true,
                 "isBulletObstacle": true, "isAIOpponent": true, "isDamageable": true, "isMeleeDamageable": true})",
             R"({"objectType": "HIDDEN_MINE", "isBuilt": true, "isSensor": true, "isBulletPassThrough": true})",
             R"({"objectType": "POISON_CLOUD"})",
         }) {
        AddObject(configuration, object);
        ::ObjectData::ObjectData& added = *configuration.mutable_configdatas()->rbegin()->mutable_objectdata();
        added.add_components()->mutable_physicscomponent()->mutable_squarebody();
        added.add_components()->mutable_objectnetworkcomponent();
    }
    ::ObjectData::ObjectData& water = DefinitionOf(configuration, ObjectType::WATER);
    // Shots pass over water. The next statement copies water's components to the no-build zone,
    // but not this flag.
    water.set_isbulletpassthrough(true);
    *DefinitionOf(configuration, ObjectType::NO_BUILD_RED).mutable_components() = water.components();
    // The mark gets a body too, since Place dereferences the body of what it creates.
    DefinitionOf(configuration, ObjectType::MARK).add_components()->mutable_physicscomponent()->mutable_squarebody();
    return configuration;
}

/// One of each thing that the game tells apart, and a name for its body.
struct BodyFilterTest : testing::Test, Side {
    BodyFilterTest() : Side(EverythingWithABody()) {
        // The world has to be entered before anything is placed in it. The order of the lines
        // below is the order of names in every expected string.
        EnterField();
        const std::vector<KessVec2> corners{{0, 0}, {0, 1}, {1, 1}, {1, 0}};
        // The edge is added straight to the physics world, without a SideObject, so the filters
        // also meet a body of that kind.
        Name("edge", *Filters().AddStaticRectangleToWorld(corners, {}, 0, nullptr));
        Place("water", ObjectType::WATER);
        Place("noBuild", ObjectType::NO_BUILD_RED);
        Place("tree", ObjectType::TREE);
        Place("wall", ObjectType::WALL, ME, OURS);
        Place("barrel", ObjectType::EXPLODING_BARREL, ME, OURS);
        Place("vase", ObjectType::DECORATION_BREAKABLE);
        Place("door", ObjectType::DOOR_BLOCKER);
        Place("chest", ObjectType::INGAME_CHEST_COMMON);
        // Its reach covers the player "me" at (1, 0): the item stands at (-6, 5), about 8.6 away.
        // The loot on the next line is about 7.8 away with a reach of 0.1, so the sensor filter
        // must keep the item and drop the loot.
        Place("item", ObjectType::DROPPED_ITEM).sensorRadius = 100;
        Place("loot", ObjectType::LOOT).sensorRadius = 0.1F;
        Place("mine", ObjectType::HIDDEN_MINE, FOE, THEIRS);
        Place("cloud", ObjectType::POISON_CLOUD, FOE, THEIRS);
        Place("mark", ObjectType::MARK, FOE, THEIRS);
        Place("tower", ObjectType::MAIN_TOWER, FOE, THEIRS);
        Place("turret", ObjectType::TURRET, FOE, THEIRS);
        Place("barracks", ObjectType::BARRACKS, FOE, THEIRS);
        // Two shots of the same type, one from each side, show whether a filter looks at the
        // owner's side or just at the type.
        Place("shot", ObjectType::BULLET_FIRE, FOE, THEIRS);
        Place("ownShot", ObjectType::BULLET_FIRE, ME, OURS);
        Place("imp", ObjectType::FIRE_ELEMENTAL, FOE, THEIRS);
        Place("pet", ObjectType::FIRE_ELEMENTAL, ME, OURS);
        // The wolf has neither owner nor team, so it stands against both sides.
        Place("wolf", ObjectType::RAT, NOBODY, NO_TEAM);
        Enter("me", ME, OURS);
        Enter("friend", FRIEND, OURS);
        Enter("foe", FOE, THEIRS);
        // The corpse is on the enemy team, so where it is missing among opponents, its state is
        // the reason and not its team.
        Enter("corpse", CORPSE, THEIRS, PlayerState::DEAD);
    }

    // The const version is for running filters from const methods; the other is needed to add the
    // edge to the world.
    const KessamarManager& Filters() const { return *shared.kessamarManager; }
    KessamarManager& Filters() { return *shared.kessamarManager; }

    // Stores a plain pointer, so the body has to outlive its entry. The map finds a body by name,
    // while the list keeps the order that the map would lose.
    void Name(const std::string& name, KessBody& body) {
        bodies[name] = &body;
        names.push_back(name);
    }

    SideObject& Place(const std::string& name, ObjectType type, std::uint16_t owner = NOBODY,
                      std::uint16_t team = NO_TEAM) {
        // Things stand in a row at y = 5, one unit apart, with the count of names so far giving
        // the place: water comes second, so x = 1 - 15 = -14.
        SideObject& object = Put(type, {static_cast<float>(names.size()) - 15, 5}, owner);
        // Put takes an owner but no team, so the team is set afterwards.
        object.teamID = team;
        Name(name, *object.body);
        return object;
    }

    // This hides the Enter of Side inside the fixture; the field is entered through EnterField
    // instead. Players stand along y = 0, away from the row of things.
    void Enter(const std::string& name, std::uint16_t actor, std::uint16_t team,
               PlayerState state = PlayerState::ALIVE) {
        SideObject& player = Fighter(actor, {static_cast<float>(actor), 0});
        player.sharedPlayer->playerState = state;
        player.teamID = team;
        Name(name, *player.body);
    }

    template <class Keeps>
    std::string Kept(const Keeps& keeps) const {
        // Names are joined in the order of naming with single spaces, so a mismatch shows at once
        // which body was wrongly kept or dropped.
        std::string kept;
        for (const std::string& name : names) {
            if (keeps(*bodies.at(name))) kept += (kept.empty() ? "" : " ") + name;
        }
        return kept;
    }

    // The asker is among the bodies tested as well, so a filter also has to decide about the asker
    // itself.
    std::string KeptFor(const KessBody& asking, SharedGameManager::DualBodyFilter filter) const {
        return Kept([&](const KessBody& body) { return (Filters().*filter)(&asking, body); });
    }

    std::map<std::string, KessBody*> bodies;
    std::vector<std::string> names;
};

TEST_F(BodyFilterTest, ChoosesByWhatAThingIs) {
    using Filter = bool (KessamarManager::*)(const KessBody&) const;
    using M = KessamarManager;
    // Rows differ in telling ways. The corpse stops walkers but not shots, and is no longer
    // damaged. The no-build zone stops diggers yet lets walkers through. Water and the mine, both
    // marked as letting bullets pass, are missing from what stops shots.
    const struct {
        const char* name;
        // A pointer to a const member function, which lets one table hold filters of the same
        // signature and call them on the manager.
        Filter filter;
        const char* kept;
    } cases[] = {
        {"collectible for bots", &M::ResourceChestAndDroppedItemFilter, "tree chest item loot"},
        {"picked up on the client", &M::ClientDroppedItemFilter, "item"},
        {"stops walkers", &M::DefaultObjectMoveFilter,
         "edge water tree wall barrel vase door chest item loot mine cloud mark tower turret barracks shot ownShot imp "
         "pet wolf me friend foe corpse"},
        {"stops diggers", &M::DiggingMoveFilter, "edge water noBuild"},
        {"chests", &M::ChestOnlyFilter, "chest"},
        {"main towers", &M::MainTowerBodyFilter, "tower"},
        {"resources and what can be repaired", &M::ResourceAndRepairableOnlyFilter, "wall turret barracks"},
        {"stops shots without a shooter", &M::BulletOnlyFilter,
         "edge tree wall barrel vase door chest item loot cloud mark tower turret barracks imp pet wolf me friend "
         "foe"},
        {"stops a long dash", &M::DashCollisionFilter, "edge water tree wall vase"},
        {"damaged by what hurts everybody", &M::DamageableBodyFilter,
         "wall barrel vase chest tower turret barracks imp pet wolf me friend foe"},
    };
    for (const auto& [name, filter, kept] : cases)
        EXPECT_EQ(Kept([&](const KessBody& body) { return (Filters().*filter)(body); }), kept) << name;
}

TEST_F(BodyFilterTest, ChoosesByWhoIsAsking) {
    using M = KessamarManager;
    // The pet shares the owner and team of "me" and so has the same opponents, while the wolf also
    // opposes "me", the friend and the pet. The corpse is kept in just two rows, the one that
    // accepts the dead and the local player's aim. One's own wall and barrel can still be struck
    // by hand. No list contains the asker.
    const struct {
        const char* name;
        SharedGameManager::DualBodyFilter filter;
        // The name of the body that asks, which has to be one given in the fixture.
        const char* asking;
        const char* kept;
    } cases[] = {
        {"sensors in reach", &M::SensorBodyFilterDual, "me", "item"},
        {"enemy shots", &M::ProjectilesFilterDual, "me", "shot"},
        {"struck by hand", &M::PlayerMeleeAttackFilterDual, "me",
         "wall barrel vase chest tower turret barracks imp wolf foe"},
        {"above a digger", &M::DiggerObstacleFilterDual, "me", "edge water tree wall vase door"},
        {"opponents", &M::OpponentBodyFilterDual, "me", "tower turret barracks imp wolf foe"},
        {"opponents of a pet", &M::OpponentBodyFilterDual, "pet", "tower turret barracks imp wolf foe"},
        {"opponents of a wild creature", &M::OpponentBodyFilterDual, "wolf",
         "tower turret barracks imp pet me friend foe"},
        {"touched by orbs", &M::OpponentBodyOrChestFilterDual, "me", "chest tower turret barracks imp wolf foe"},
        {"prey", &M::OpponentSquishyBodyNonChasedFilterDual, "wolf", "tower imp pet me friend foe"},
        {"helped by a totem", &M::FriendlySquishiesFilterDual, "pet", "wall barrel me friend"},
        {"hurt by what spares friends", &M::NonFriendlyFilterDual, "me",
         "wall barrel vase chest tower turret barracks imp wolf foe"},
        {"targets of clever bots", &M::AITargetFilterDual, "me", "mine cloud tower turret barracks imp wolf foe"},
        {"aimed at by turrets on the client", &M::ClientOpponentBodyFilterDual, "me",
         "tower turret barracks imp wolf foe"},
        {"the same, dead or alive", &M::ClientAliveOrRespawningOpponentBodyFilterDual, "me",
         "tower turret barracks imp wolf foe corpse"},
        {"chosen by creatures", &M::OwnerAndTeamTargetSelectionFilterDual, "pet",
         "wall barrel vase chest tower turret barracks imp wolf foe"},
        {"aimed at by the local player", &M::ClientOwnerAndTeamTargetSelectionFilterDual, "me",
         "wall barrel chest tower turret barracks imp wolf foe corpse"},
        {"stops my shots", &M::OwnerAndTeamBodyFilterDual, "me",
         "edge noBuild tree wall barrel vase door chest item loot cloud tower turret barracks imp wolf foe"},
    };
    // The asker is looked up with at, so a misspelt name throws instead of passing a null body to
    // the filter.
    for (const auto& [name, filter, asking, kept] : cases)
        EXPECT_EQ(KeptFor(*bodies.at(asking), filter), kept) << name;
}

}  // namespace
}  // namespace zandrel
