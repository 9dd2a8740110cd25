/*
 * Plays a full match in which four clients follow a fixed plan, and compares a running checksum of
 * the server's state with a recorded course. ScriptedMatch builds a small map and connects the
 * clients; its Act decides from the step number and from what a client sees whether it fights,
 * loots or gathers. The test adds the state to the checksum after each second and writes down four
 * digits of it. Any change in the plan, the map, the joining order or the rules of play can
 * therefore change the course.
 */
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
    "d872 c3d6 daab 4cf4 be09 a290 53d6 751a 9ab8 ddbb "
    "238a 4f24 c117 a5ad 3d32 46b2 b6e3 f3d3 cb35 a7ce "
    "a08d b6ac b4aa 2dc9 9405 5a6f 1d9f c6da b75d 1204 "
    "a3ad 789d e4e4 7941 8c95 40ae a962 ecff 9d87 fe3a "
    "3ef7 6a43 28a0 27e0 b29f 25b7 63cb 5e9a cadf a3de "
    "95d4 fe71 296b 2185 365a 9ef0 cbd2 e149 dc21 65f7 "
    "a176 9dcc 64c2 dd6c 6467 a22e f038 92a0 204a b653 "
    "3e1e 97eb fb19 1d51 27f7 3fa2 3656 4308 0c0e e620 "
    "2fe6 8198 5b1e 70b0 4576 a2a8 34ae 1bc0 7306 0e38 "
    "753e 7ed0 c096 f5c8 7e4e 09e0 0b26 3c58 585e 7e70 "
    "6fb6 9668 57ee 3d80 d146 07f8 2d7e a490 e156 ";
// Four hexadecimal digits and a space. The test divides by this to turn a position in the text
// into a second.
constexpr int CHARACTERS_PER_SECOND = 5;
constexpr int CHARACTERS_PER_LINE = 10 * CHARACTERS_PER_SECOND;

/// Four guardians who fight, build, gather and loot by a fixed plan, through their own programs and packets.
class ScriptedMatch : public NetworkedArena {
public:
    ScriptedMatch() {
        CastleTemplate field = Field(31, 31);
        // Both coordinates take the values -9, -3, 3 and 9, which gives 16 places: chests on the
        // four where x equals y, rocks on the other twelve.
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
        // Player 1 is the one who later asks for play to begin, so it has to be the creator of the
        // room.
        match->SetPrivateRoomCreator(1);
        // The function keeps a pointer to this object, which must therefore stay where it is while
        // the arena plays.
        act = [this](TestClient& client) { Act(client); };
    }

private:
    /// The nearest thing of a kind that the player sees.
    template <class IsWanted>
    static const std::pair<const std::uint16_t, TestClient::KnownObject>* Nearest(const TestClient& client,
                                                                                  const IsWanted& isWanted) {
        const std::pair<const std::uint16_t, TestClient::KnownObject>* nearest = nullptr;
        // Also the limit of the search: things 100 or more away are ignored, and the result is
        // null if nothing fits. Of two that are equally near, the first in the map is kept.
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
        // The offset puts the four a quarter of a round apart. At time step 0 players 1 to 4 are
        // in phases 60, 120, 180 and 0, so player 3 goes for loot while the others fight.
        const int step = static_cast<int>(match->fixedTimeSteps) + 60 * client.actorNumber;
        const int phase = step % STEPS_OF_A_ROUND;
        const auto isEnemy = [](const auto& object) {
            // Ids below 10 are taken to be players. The counter has to be 0, so players whose
            // state was missing from recent updates are not chased.
            return object.first < 10 && object.second.updatesWithoutState == 0;
        };
        const auto isOfType = [](std::initializer_list<ObjectType> types) {
            // Copying an initializer_list does not copy its elements. The returned test must be
            // used in the same full expression as the braces, as is done below; kept in a
            // variable, it would refer to elements that are gone.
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
            // Asks in phases 210, 220 and 230 of a round, whether or not the target has been
            // reached.
            if (phase % 10 == 0 && tree) client.Say(InteractWithObjectEvent{tree->first});
        }
        // A single phase, so that a round brings one building. The third ability exists when there
        // are more than two.
        if (phase == 130 && client.abilities.size() > 2) {
            client.Build(client.abilities[2].abilityType, client.Place() + KessVec2{1, 0});
        }
    }

    template <class Object>
    static void WalkTo(TestClient& client, const Object* target, float distance) {
        constexpr float SPEED = 3.5F;
        const KessVec2 way = target ? target->second.place - client.Place() : KessVec2();
        // Without a target the way is zero and the client stands still. As the comparison is
        // strict, a distance of 0 also never normalizes a zero vector.
        client.Walk(way.magnitude() > distance ? way.normalized() * SPEED : KessVec2());
    }

    template <class Object>
    static void Attack(TestClient& client, const Object* target, int step) {
        WalkTo(client, target, 1.3F);
        // Walking goes on in each step, but the ability is used in one of 14. Since 240 is not a
        // multiple of 14, the moments shift from round to round: first at phase 12 in the round
        // from step 240, then at phase 10 in the one from 480.
        if (!target || step % 14 != 0 || client.abilities.empty()) return;
        client.Use(client.abilities[0].abilityType, target->second.place);
    }
};

/// What everybody was told of during the match.
template <class Event, class IsCounted>
std::ptrdiff_t Count(const TestClient& client, const IsCounted& isCounted) {
    return std::count_if(client.history.begin(), client.history.end(), [&](const UpdateEvent& event) {
        const Event* content = event.As<Event>();
        // Events of other types give a null content and are not counted.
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
            // Sent before the second is played, so the request takes effect within it.
            arena.clients.at(1)->Say(SetGameModeAndGameStateEvent{.networkGameState = NetworkGameState::PLAYING});
        }
        arena.Play(1);
        // The checksum is carried on from second to second, so a difference usually spreads to the
        // later entries and the first one is the place to look.
        checksum.Add(*arena.match);
        // Keeps the lower 16 bits, padded with zeros: 0x1002a becomes 002a. The space follows the
        // last entry too, as it does in the recorded text.
        course += fmt::format("{:04x} ", checksum.Value() & 0xFFFFU);
    }
    EXPECT_FALSE(arena.IsRunning()) << "the match has an end";
    const auto isState = [](PlayerState state) {
        return [state](const ChangePlayerStateEvent& event) { return event.state == state; };
    };
    const auto any = [](const auto&) { return true; };
    // These counts make sure that the plan really led to fights, respawns, gathering and building.
    // A match in which nothing happened could be repeated exactly as well and would prove little.
    EXPECT_GT(Count<PlayerKilledEvent>(witness, any), 3);
    EXPECT_GT(Count<ChangePlayerStateEvent>(witness, isState(PlayerState::RESPAWNING)), 0);
    EXPECT_GT(Count<InteractionCompleteEvent>(witness, any), 0);
    for (const ObjectType type : {ObjectType::BULLET_FIRE, ObjectType::WALL, ObjectType::TURRET}) {
        const auto isType = [type](const CreateObjectEvent& event) { return event.objectType == type; };
        EXPECT_GT(Count<CreateObjectEvent>(witness, isType), 0) << static_cast<int>(type);
    }

    const std::string expected = COURSE;
    if (course == expected) return;
    // With both ends given, the comparison stops at the shorter text, so a match that merely ends
    // sooner differs at its own end. Position 203 stands for second 40.
    const auto [differs, unused] = std::mismatch(course.begin(), course.end(), expected.begin(), expected.end());
    std::string lines;
    // Cuts the course into quoted lines of ten seconds, ready to be pasted; substr shortens the
    // last one by itself.
    for (std::size_t place = 0; place < course.size(); place += CHARACTERS_PER_LINE)
        lines += "    \"" + course.substr(place, CHARACTERS_PER_LINE) + "\"\n";
    ADD_FAILURE() << "The match differs in second " << (differs - course.begin()) / CHARACTERS_PER_SECOND
                  << ". If play was changed on purpose, its course is now\n"
                  << lines;
}

}  // namespace
}  // namespace zandrel
