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
    "634a 2847 8d04 3565 2220 ead7 0425 0084 dcec 8e29 "
    "8ad9 7453 83c4 631f e2c3 7176 77cb a03f ada0 01b6 "
    "e418 aab0 6a1c 4f0b 529e 9080 8fbf 82ba fd3f 4d24 "
    "de07 b95b b231 05c9 ac01 49f0 c5ac f94d 80e6 1a46 "
    "4cef 46ac 1b91 2993 b5ee 61b7 2075 161f 937e ce56 "
    "6c3e 73c4 fd20 2d71 09b7 9263 a7b1 f036 5e10 efba "
    "07aa f88b ad1e f887 8eef c571 61e0 1c65 3561 f464 "
    "ae62 10de 4bcd b8e7 10ff 677b fd80 da21 4505 8caf "
    "9f56 772d ab63 4872 9dfc 7a18 a13c 0b58 1f7c 0e98 "
    "7abc 4bd8 40fc 9d18 443c 2e58 c27c 3198 1dbc 6ed8 "
    "e3fc c018 e73c 5158 657c 5498 c0bc 91d8 86fc e318 "
    "8a3c 7458 087c 7798 63bc b4d8 b29e ";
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
