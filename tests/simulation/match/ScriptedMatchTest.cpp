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
    "8ad9 7453 4463 5517 a690 c1c6 a78d 4b6c 8da3 e654 "
    "7631 383b 9d5a e234 92be 8144 d49f 4ed2 98fe 616f "
    "840c b6fc 4511 af3f 26e9 a43b b06e 8475 3cb9 8c38 "
    "d2cf 578d 085e 3163 a164 8f6d c127 be81 d93c d398 "
    "bc34 bdbd 26fe d228 32bd d4ae 1b4f 649a 60aa 299e "
    "3a33 6b80 e6e4 9dae 344a 2cb5 9162 ace7 bdbf 1e67 "
    "15da bed3 3fce 9750 1358 7de0 cf25 4b6d 94f3 30fa "
    "a8d8 7e4c 4915 00f2 dee0 4c18 15a0 f5d8 8b60 7a98 "
    "ec20 5a58 59e0 4718 90a0 f0d8 0660 7598 6720 5558 "
    "d4e0 4218 0ba0 ebd8 8160 7098 e220 5058 4fe0 3d18 "
    "86a0 e6d8 fc60 6b98 5d20 4b58 991e ";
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
