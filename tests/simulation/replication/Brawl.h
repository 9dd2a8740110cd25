#pragma once

#include <algorithm>
#include <map>

#include "core/Random.h"
#include "protocol/events/InteractWithObjectEvent.h"
#include "simulation/replication/NetworkedArena.h"

namespace zandrel {

/// Guardians who run about, fight, build, gather, and die often.
class Brawl : public NetworkedArena {
public:
    explicit Brawl(int numPlayers, NetworkRoomMode mode = NetworkRoomMode::ROYALE_MODE)
        : NetworkedArena(FragileGuardians()) {
        CastleTemplate field = Field();
        for (int x = -16; x <= 16; x += 4) {
            for (int y = -16; y <= 16; y += 4) {
                const bool isChest = (x + y) % 8 == 0;
                field.castleObjects.push_back(
                    {.x = static_cast<std::int16_t>(x),
                     .y = static_cast<std::int16_t>(y),
                     .objectType = isChest ? ObjectType::INGAME_CHEST_COMMON : ObjectType::TREE});
            }
        }
        maps["Small"] = maps["Waiting"] = field;
        RoomProperties room = TrainingRoom();
        room.mode = mode;
        Start(room);
        log.Clear();
        for (int id = 1; id <= numPlayers; ++id)
            Enter(id);
        act = [this](TestClient& client) { Fight(client); };
    }

    TestClient& Enter(int id) {
        constexpr ObjectType GUARDIANS[] = {ObjectType::WIZARD, ObjectType::WARRIOR, ObjectType::ARCHER};
        constexpr AbilityType CHOICES[] = {AbilityType::WALL, AbilityType::TURRET};
        return Connect(id, GUARDIANS[id % 3], CHOICES[id % 2]);
    }

    /// Nobody moves any more, and the lines are good.
    void Rest(double seconds = 5) {
        act = {};
        arrives = {};
        Play(seconds);
    }

private:
    static ::Configuration::Configuration FragileGuardians() {
        ::Configuration::Configuration configuration = SmallConfiguration();
        for (const ObjectType guardian : {ObjectType::WIZARD, ObjectType::WARRIOR, ObjectType::ARCHER})
            SetStartStatistic(DefinitionOf(configuration, guardian), StatisticType::HEALTH, 300);
        (*configuration.mutable_flagdatas())["ENABLE_GOLD_DROPIN"].set_mode(::EnableMode::EnableMode::ALWAYS);
        return configuration;
    }

    void Fight(TestClient& client) {
        constexpr float SPEED = 3;
        const int choice = random.Int(0, 100);
        KessVec2& velocity = velocities[client.actorNumber];
        if (choice < 10) {
            velocity.x = random.Float(-SPEED, SPEED);
            velocity.y = random.Float(-SPEED, SPEED);
        }
        client.Walk(velocity);
        if (choice < 70 || client.abilities.empty()) return;
        const AbilityType ability = random.Pick(client.abilities).abilityType;
        const auto target = std::find_if(client.objects.begin(), client.objects.end(), [&](const auto& object) {
            return object.first != client.actorNumber && object.second.updatesWithoutState < 2 &&
                   KessVec2::Distance(object.second.place, client.Place()) < 4;
        });
        if (target == client.objects.end()) return;
        if (ability == AbilityType::INTERACT) {
            client.Say(InteractWithObjectEvent{target->first});
        } else if (ability == AbilityType::WALL || ability == AbilityType::TURRET) {
            client.Build(ability, client.Place() + KessVec2{1, 1});
        } else {
            client.Use(ability, target->second.place);
        }
    }

    Random random{5};
    std::map<int, KessVec2> velocities;
};

}  // namespace zandrel
