/*
 * Fills a networked arena with clients that act at random, to exercise replication under a crowded
 * match. The constructor collects the playable guardians and listed abilities, opens the room,
 * lets the players enter and then installs Fight as what each client does. Everything random here
 * is drawn from one seeded generator, so the order of the draws is part of the outcome. Rest ends
 * the fighting and lets the match play on quietly.
 */
#include "simulation/replication/Brawl.h"

#include <algorithm>

#include "GameContent.h"
#include "protocol/ByteBuffer.h"
#include "protocol/events/InteractWithObjectEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

namespace {

::Configuration::Configuration OpenConfiguration() {
    ::Configuration::Configuration configuration = GameConfiguration();
    (*configuration.mutable_flagdatas())["ENABLE_GOLD_DROPIN"].set_mode(::EnableMode::EnableMode::ALWAYS);
    return configuration;
}

}  // namespace

Brawl::Brawl(int numPlayers, NetworkRoomMode mode, int seed)
    : NetworkedArena(OpenConfiguration()), random(static_cast<std::uint64_t>(seed)) {
    ::Configuration::Configuration configuration;
    configuration.ParseFromString(configurationBytes);
    // An entry without object or ability data yields the defaults of that message, so both
    // questions can be put to every entry. The lists must be filled before Enter draws from them.
    for (const auto& entry : configuration.configdatas()) {
        if (entry.objectdata().isplayer()) guardians.push_back(entry.objectdata().objecttype());
        if (entry.abilitydata().listed()) abilities.push_back(entry.abilitydata().abilitytype());
    }
    RoomProperties room;
    room.mode = mode;
    if (mode == NetworkRoomMode::DEFENSE) room.stageID = GameData::DEFENSE_FIRST_STAGE;
    Start(room);
    log.Clear();
    for (int id = 1; id <= numPlayers; ++id)
        Enter(id);
    // Set last, so that nobody acts before all have entered. It holds a pointer to this object,
    // which therefore must stay in its place.
    act = [this](TestClient& client) { Fight(client); };
}

TestClient& Brawl::Enter(int actorNumber, bool watchesOnly) {
    // Drawn in a statement of its own: as two arguments of one call, guardian and ability could be
    // drawn in either order.
    const ObjectType guardian = random.Pick(guardians);
    return Connect(actorNumber, guardian, random.Pick(abilities), watchesOnly);
}

// Clears the three hooks first, so that the time played afterwards is undisturbed.
void Brawl::Rest(double seconds) {
    act = {};
    arrives = {};
    delay = {};
    Play(seconds);
}

// One draw decides the turn: below 10 the client takes a new course, below 70 it does nothing but
// walk, and from 70 on it uses an ability if something is near. The course is kept per client
// between turns.
void Brawl::Fight(TestClient& client) {
    constexpr float SPEED = 3;
    constexpr float NEAR = 4;
    const int choice = random.Int(0, 100);
    KessVec2& velocity = velocities[client.actorNumber];
    if (choice < 10) {
        velocity.x = random.Float(-SPEED, SPEED);
        velocity.y = random.Float(-SPEED, SPEED);
    }
    client.Walk(velocity);
    if (choice < 70 || client.abilities.empty()) return;
    const AbilityType ability = random.Pick(client.abilities).abilityType;
    // Takes the first fitting object, not the nearest, and skips the client itself and objects
    // that have missed two or more updates.
    const auto target = std::find_if(client.objects.begin(), client.objects.end(), [&](const auto& object) {
        return object.first != client.actorNumber && object.second.updatesWithoutState < 2 &&
               KessVec2::Distance(object.second.place, client.Place()) < NEAR;
    });
    if (target == client.objects.end()) return;
    if (ability == AbilityType::INTERACT) return client.Say(InteractWithObjectEvent{target->first});
    // What is built stands where its use begins.
    if (random.Chance(0.5F)) return client.Build(ability, client.Place() + KessVec2{1, 1});
    client.Use(ability, target->second.place);
}

// Gives null if there is no such template. The buffer reads from bytes, which must live until the
// template has been built.
std::unique_ptr<CastleTemplate> Brawl::LoadCastleTemplate(const std::string& name) {
    const std::optional<std::string> bytes = ReadContent("CastleTemplates/" + name + ".bytes");
    if (!bytes) return nullptr;
    ByteBuffer buffer =
        ByteBuffer::Wrap(std::span(reinterpret_cast<const std::uint8_t*>(bytes->data()), bytes->size()));
    return std::make_unique<CastleTemplate>(CastleTemplate::ReadFrom(buffer, 0));
}

std::optional<std::string> Brawl::LoadResourceTextFile(const std::string& assetPath) {
    return ReadContent(assetPath);
}

}  // namespace zandrel
