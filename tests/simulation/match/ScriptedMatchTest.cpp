#include <fmt/format.h>
#include <gtest/gtest.h>

#include "protocol/events/ChangePlayerStateEvent.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/InteractWithObjectEvent.h"
#include "protocol/events/InteractionCompleteEvent.h"
#include "protocol/events/PlayerKilledEvent.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/match/SharedGameManager.h"
#include "simulation/replication/NetworkedArena.h"
#include "simulation/runtime/MatchChecksum.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {
namespace {

// The course of the match below, a number for each second and ten to a line. It is the same in every build and on every
// machine. Whoever changes on purpose how the game plays puts in the lines that the failed test prints.
constexpr const char* COURSE =
    "634a 2847 8d04 501e 7c7d 17b3 1d80 73ec 1dc3 8a95 "
    "5cf7 6101 e209 fabd 42a5 529a 4277 0e33 e6c0 8c08 "
    "fd7c 7bb5 cb86 3f5d 6a82 0a5a cc1d f1c3 595a c685 "
    "5b39 9224 fb44 0a9d ba08 df10 6ced 7e20 bbba a39c "
    "8a16 a0a6 14f1 bc4e bfac 4285 a12c 56a9 1458 9386 "
    "9c48 686e 39b4 f16c ab1c bc02 e048 f0c5 f3ad 50d3 "
    "b67d e535 911d 8a04 dba3 336b dc5b 0d77 10aa 5c3a "
    "e2e1 aeba 0259 0ed3 44fd 4624 07e7 77d9 b7d0 b75f "
    "10a8 c654 6bbd 345e 2a0a 0432 7aca 88f2 368a 1eb2 "
    "134a 9572 7b0a d532 cbca 59f2 878a efb2 644a 6672 "
    "cc0a a632 1cca 2af2 d88a c0b2 b54a 3772 1d0a 7732 "
    "6dca fbf2 298a 91b2 064a 0872 22f4 ";
constexpr int CHARACTERS_PER_SECOND = 5;
constexpr int CHARACTERS_PER_LINE = 10 * CHARACTERS_PER_SECOND;

/// Four guardians who fight, build, gather and loot by a fixed plan, through their own programs and packets.
class ScriptedMatch : public NetworkedArena {
public:
    ScriptedMatch() {
        CastleTemplate field = Field(31, 31);
        for (int x = -9; x <= 9; x += 6) {
            for (int y = -9; y <= 9; y += 6) {
                const ObjectType type = x == y ? ObjectType::INGAME_CHEST_COMMON : ObjectType::ROCK;
                field.castleObjects.push_back(MapEntry(x, y, type));
            }
        }
        maps["Small"] = maps["Waiting"] = field;
        RoomProperties room = PrivateRoom();
        room.creatorName = "Player1";
        Start(room);
        log.Clear();
        Connect(1, ObjectType::WIZARD, AbilityType::TURRET);
        Connect(2, ObjectType::WARRIOR, AbilityType::WALL);
        Connect(3, ObjectType::ROGUE, AbilityType::SPIKE_TRAP);
        Connect(4, ObjectType::ARCHER, AbilityType::HEALTH_POTION);
        match->SetPrivateRoomCreator(1);
        act = [this](TestClient& client) { Act(client); };
    }

private:
    /// The nearest thing of a kind that the player sees.
    template <class IsWanted>
    static const std::pair<const std::uint16_t, TestClient::KnownObject>* Nearest(const TestClient& client,
                                                                                  const IsWanted& isWanted) {
        const std::pair<const std::uint16_t, TestClient::KnownObject>* nearest = nullptr;
        float distance = 100;
        for (const auto& object : client.objects) {
            const float away = KessVec2::Distance(object.second.place, client.Place());
            if (away >= distance || object.first == client.actorNumber || !isWanted(object)) continue;
            nearest = &object;
            distance = away;
        }
        return nearest;
    }

    void Act(TestClient& client) {
        constexpr int STEPS_OF_A_ROUND = 240;
        const int step = static_cast<int>(match->fixedTimeSteps) + 60 * client.actorNumber;
        const int phase = step % STEPS_OF_A_ROUND;
        const auto isEnemy = [](const auto& object) {
            return object.first < 10 && object.second.updatesWithoutState == 0;
        };
        const auto isOfType = [](std::initializer_list<ObjectType> types) {
            return [types](const auto& object) {
                return std::find(types.begin(), types.end(), object.second.type) != types.end();
            };
        };
        if (phase < 140) {
            Attack(client, Nearest(client, isEnemy), step);
        } else if (phase < 180) {
            Attack(client, Nearest(client, isOfType({ObjectType::INGAME_CHEST_COMMON})), step);
        } else if (phase < 210) {
            WalkTo(client, Nearest(client, isOfType({ObjectType::DROPPED_ITEM, ObjectType::LOOT})), 0);
        } else {
            const auto* tree = Nearest(client, isOfType({ObjectType::TREE, ObjectType::ROCK}));
            WalkTo(client, tree, 1.2F);
            if (phase % 10 == 0 && tree) client.Say(InteractWithObjectEvent{tree->first});
        }
        if (phase == 130 && client.abilities.size() > 2) {
            client.Build(client.abilities[2].abilityType, client.Place() + KessVec2{1, 0});
        }
    }

    template <class Object>
    static void WalkTo(TestClient& client, const Object* target, float distance) {
        constexpr float SPEED = 3.5F;
        const KessVec2 way = target ? target->second.place - client.Place() : KessVec2();
        client.Walk(way.magnitude() > distance ? way.normalized() * SPEED : KessVec2());
    }

    template <class Object>
    static void Attack(TestClient& client, const Object* target, int step) {
        WalkTo(client, target, 1.3F);
        if (!target || step % 14 != 0 || client.abilities.empty()) return;
        client.Use(client.abilities[0].abilityType, target->second.place);
    }
};

/// What everybody was told of during the match.
template <class Event, class IsCounted>
std::ptrdiff_t Count(const TestClient& client, const IsCounted& isCounted) {
    return std::count_if(client.history.begin(), client.history.end(), [&](const UpdateEvent& event) {
        const Event* content = event.As<Event>();
        return content && isCounted(*content);
    });
}

TEST(ScriptedMatchTest, TheSameCommandsAreTheSameMatchInEveryBuild) {
    constexpr int START = 40;  // seconds
    constexpr int LIMIT = 300;
    ScriptedMatch arena;
    const TestClient& witness = *arena.clients.at(1);
    MatchChecksum checksum;
    std::string course;
    for (int second = 0; arena.IsRunning() && second < LIMIT; ++second) {
        if (second == START) {
            arena.clients.at(1)->Say(SetGameModeAndGameStateEvent{.networkGameState = NetworkGameState::PLAYING});
        }
        arena.Play(1);
        checksum.Add(*arena.match);
        course += fmt::format("{:04x} ", checksum.Value() & 0xFFFFU);
    }
    EXPECT_FALSE(arena.IsRunning()) << "the match has an end";
    const auto isState = [](PlayerState state) {
        return [state](const ChangePlayerStateEvent& event) { return event.state == state; };
    };
    const auto any = [](const auto&) { return true; };
    EXPECT_GT(Count<PlayerKilledEvent>(witness, any), 3);
    EXPECT_GT(Count<ChangePlayerStateEvent>(witness, isState(PlayerState::RESPAWNING)), 0);
    EXPECT_GT(Count<InteractionCompleteEvent>(witness, any), 0);
    for (const ObjectType type : {ObjectType::BULLET_FIRE, ObjectType::WALL, ObjectType::TURRET}) {
        const auto isType = [type](const CreateObjectEvent& event) { return event.objectType == type; };
        EXPECT_GT(Count<CreateObjectEvent>(witness, isType), 0) << static_cast<int>(type);
    }

    const std::string expected = COURSE;
    if (course == expected) return;
    const auto [differs, unused] = std::mismatch(course.begin(), course.end(), expected.begin(), expected.end());
    std::string lines;
    for (std::size_t place = 0; place < course.size(); place += CHARACTERS_PER_LINE)
        lines += "    \"" + course.substr(place, CHARACTERS_PER_LINE) + "\"\n";
    ADD_FAILURE() << "The match differs in second " << (differs - course.begin()) / CHARACTERS_PER_SECOND
                  << ". If play was changed on purpose, its course is now\n"
                  << lines;
}

}  // namespace
}  // namespace zandrel
