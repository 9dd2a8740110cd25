/*
 * Pins down how messages become bytes and are read back: exact wire forms, sizes per protocol
 * version, refusal of cut packets, limits on texts and counters, and the text for logs. Several
 * tests fill messages through a MessageFiller, whose number source decides the values, and hand
 * them to Written, which compares the announced size with the bytes really written and returns
 * those bytes as hex. Comparing hex instead of fields lets one check serve all kinds of messages,
 * including old versions that leave fields out.
 */
#include <gtest/gtest.h>
#include <map>

#include "Hex.h"
#include "MessageFiller.h"
#include "core/Names.h"
#include "core/Random.h"
#include "protocol/ByteBuffer.h"
#include "protocol/CastleTemplate.h"
#include "protocol/ClientUpdate.h"
#include "protocol/PlayerProperties.h"
#include "protocol/ProtocolError.h"
#include "protocol/RoomProperties.h"
#include "protocol/ServerUpdate.h"

namespace zandrel {
namespace {

constexpr int VERSION = 130;

// A size that differs from the written length is reported here, so each test that calls this also
// checks CalculateSize. The 8192 bytes must hold the largest message that a test passes in.
std::string Written(const auto& message, int version = VERSION) {
    ByteBuffer buffer = ByteBuffer::Allocate(8192);
    EXPECT_EQ(message.WriteTo(buffer, version), message.CalculateSize(version));
    return Hex(buffer.Written());
}

// Whoever changes a line here breaks every client that is out there.
TEST(MessageTest, TheBytesOfEveryKindStayAsTheyAre) {
    const std::map<std::string_view, std::string_view> forms = {
#include "WireForms.inc"
    };
    std::uint32_t number = 0;
    // The values come from a counter, so neighbouring fields get different numbers and two fields
    // that change places show up in the bytes.
    MessageFiller filler([&] { return ++number; });
    std::string actual;
    const auto check = [&](std::string_view name, const auto& message) {
        const std::string bytes = Written(message);
        const auto form = forms.find(name);
        // A failure prints the entry as the list above needs it, ready for WireForms.inc when a
        // kind is added. A kind without an entry fails too.
        EXPECT_TRUE(form != forms.end() && form->second == bytes) << "{\"" << name << "\", \"" << bytes << "\"},";
        // The next message is filled after this line, so each one starts at 1 again and its bytes
        // do not depend on the kinds before it.
        number = 0;
    };
    for (const UpdateEventType type : MessageFiller::EventTypes())
        check(NameOf(type), filler.MakeEvent(type));
    check("ServerUpdate", filler.Make<ServerUpdate>());
    check("ClientUpdate", filler.Make<ClientUpdate>());
    check("CastleTemplate", filler.Make<CastleTemplate>());
    check("PlayerProperties", filler.Make<PlayerProperties>());
    check("RoomProperties", filler.Make<RoomProperties>());
}

TEST(MessageTest, EveryVersionReadsBackWhatItWrote) {
    Random random(5);
    // The random shift spreads the values over many magnitudes, so that short and long varints
    // both occur.
    MessageFiller filler([&] { return static_cast<std::uint32_t>(random.Bits() >> random.Int(32, 64)); });
    const auto check = [](const auto& message, int version) {
        const std::string bytes = Written(message, version);
        ByteBuffer buffer = ByteBuffer::Allocate(8192);
        message.WriteTo(buffer, version);
        // A message read back from an old version may lack newer fields and differ from the
        // original. Written again in that same version, it must still give the same bytes.
        EXPECT_EQ(Written(message.ReadFrom(buffer, version), version), bytes) << version << ": " << message.ToString();
    };
    for (int round = 0; round < 50; ++round) {
        // Both sides of 110, 120, 125 and 129, the versions at which the next test sees sizes
        // grow, between the extremes 0 and 130.
        for (const int version : {0, 109, 110, 119, 120, 124, 125, 128, 129, 130}) {
            for (const UpdateEventType type : MessageFiller::EventTypes())
                check(filler.MakeEvent(type), version);
            check(filler.Make<ServerUpdate>(), version);
            check(filler.Make<ClientUpdate>(), version);
            check(filler.Make<CastleTemplate>(), version);
            check(filler.Make<PlayerProperties>(), version);
            check(filler.Make<RoomProperties>(), version);
        }
    }
}

TEST(MessageTest, FieldsAreAddedFromTheirVersionOn) {
    const UpdateEvent ability = UseAbilityEvent{.variant = 7};
    const UpdateEvent probe = MeasureTimeEvent{.time = 1, .index = 2, .senderObjectID = 3};
    const UpdateEvent inventory = InventoryUpdateEvent{.inventoryAbilities = {{AbilityType::BASIC, 1, 2}, {}}};
    const UpdateEvent result = PlayerMatchResult{.isOffline = true};
    // Each row holds the size just below a version and the size at it. The probe takes 2 bytes at
    // 124, its kind and event number alone, and 12 bytes at 125. The rows refer to the events
    // above, which therefore have to be named variables.
    const struct {
        const UpdateEvent& event;
        int version;
        int before;
        int after;
    } cases[] = {{inventory, 110, 7, 9}, {ability, 120, 24, 26}, {probe, 125, 2, 12}, {result, 129, 98, 103}};
    for (const auto& [event, version, before, after] : cases) {
        EXPECT_EQ(event.CalculateSize(version - 1), before) << event.ToString();
        EXPECT_EQ(event.CalculateSize(version), after) << event.ToString();
        EXPECT_EQ(event.CalculateSize(version - 1), before) << "the size of another version was remembered";
    }
    EXPECT_EQ(ServerUpdate().CalculateSize(109), 28);
    EXPECT_EQ(ServerUpdate().CalculateSize(110), 29);
    ServerUpdate update;
    update.objectStates.resize(128);
    // The count of states is a varint: 0 fits one byte, 128 needs two. The 29 bytes of an empty
    // update thus become 30, plus the states themselves.
    EXPECT_EQ(update.CalculateSize(110), 30 + 128 * ObjectState::SIZE);
}

TEST(MessageTest, ACutPacketNamesWhatIsMissing) {
    ClientUpdate update;
    update.updateEvents = {{LeaveTeamEvent(), 1}, {StatisticsEvent{.statistics = {{StatisticType::HEALTH, 5}}}, 2}};
    ByteBuffer buffer = ByteBuffer::Allocate(64);
    const auto size = static_cast<std::size_t>(update.WriteTo(buffer, VERSION));
    // Runs from an empty packet to one that lacks only its last byte. The whole packet is left
    // out, since that one can be read.
    for (std::size_t cut = 0; cut < size; ++cut) {
        // An array of its own, so that a sanitizer sees a read beyond it.
        const std::vector<std::uint8_t> bytes(buffer.Written().begin(), buffer.Written().begin() + cut);
        ByteBuffer received = ByteBuffer::Wrap(bytes);
        EXPECT_THROW(ClientUpdate::ReadFrom(received, VERSION), ProtocolError) << cut;
    }

    const auto errorOf = [](std::vector<std::uint8_t> bytes) -> std::string {
        ByteBuffer received = ByteBuffer::Wrap(bytes);
        try {
            ClientUpdate::ReadFrom(received, VERSION);
        } catch (const ProtocolError& error) {
            return error.what();
        }
        return "none";
    };
    // The bytes are the acknowledged index 0, one event, kind 6, event number 1, and then a single
    // byte where the object ID needs two.
    EXPECT_EQ(errorOf({0, 1, 6, 1, 2}), "ClientUpdate: DeleteObjectEvent: serverObjectID needs 2 bytes, 1 are left");
    // After kind 3, event number 1 and object ID 2 come five varint bytes that claim 4294967295
    // elements. The claim has to be refused by comparing it with the bytes left, not by making
    // room for so many.
    EXPECT_EQ(errorOf({0, 1, 3, 1, 2, 0, 0xFF, 0xFF, 0xFF, 0xFF, 0x0F}),
              "ClientUpdate: StatisticsEvent: statistics has 4294967295 elements in 0 bytes");
}

TEST(UpdateEventTest, OneContentServesAllReceivers) {
    const UpdateEvent event = StatisticsEvent{.serverObjectID = 3, .statistics = {{StatisticType::HEALTH, 5}}};
    UpdateEvent first = event;
    UpdateEvent second = event;
    first.eventID = 1;
    second.eventID = 300;
    // These are pointers: both copies must share one content object, while the event number
    // belongs to each copy.
    EXPECT_EQ(first.As<StatisticsEvent>(), second.As<StatisticsEvent>());
    EXPECT_EQ(first.As<DeleteObjectEvent>(), nullptr);
    EXPECT_EQ(Written(first), "03 01 03 00 01 01 00 00 A0 40");
    // 300 does not fit into seven bits, so it travels as AC 02: 0x2C with the continuation bit,
    // then 2 times 128. All bytes behind it equal those of the first copy.
    EXPECT_EQ(Written(second), "03 AC 02 03 00 01 01 00 00 A0 40");
}

TEST(UpdateEventTest, NumbersWithoutContentStayAsTheyAre) {
    // Kinds without content consist of the kind and the event number. The last row shows that the
    // kind is a varint as well: FF 7F is 16383, and the 1 behind it is the event number.
    for (const std::vector<std::uint8_t>& bytes :
         {std::vector<std::uint8_t>{0, 3}, {14, 7}, {100, 9}, {0xFF, 0x7F, 1}}) {
        ByteBuffer buffer = ByteBuffer::Wrap(bytes);
        const UpdateEvent event = UpdateEvent::ReadFrom(buffer, VERSION);
        EXPECT_EQ(buffer.rpos.BytesLeft(), 0U);
        EXPECT_EQ(Written(event), Hex(bytes));
    }
}

TEST(MessageTest, TextsAndCountersStopAtWhatTravels) {
    // One byte longer than allowed, with a two-byte UTF-8 character at the end. A cut at exactly
    // MAX_CHAT_BYTES would split that character, so the text has to end one byte earlier.
    const std::string longText = std::string(MAX_CHAT_BYTES - 1, 'a') + "\xC3\xA9";
    const UpdateEvent chat = ChatEvent{.freeChatMessage = longText};
    const UpdateEvent result = PlayerMatchResult{.numKills = 70000, .numDeaths = -1, .numItemsBuilt = 300};
    const auto returned = [](const UpdateEvent& event) {
        ByteBuffer buffer = ByteBuffer::Allocate(4096);
        event.WriteTo(buffer, VERSION);
        return UpdateEvent::ReadFrom(buffer, VERSION);
    };
    EXPECT_EQ(returned(chat).As<ChatEvent>()->freeChatMessage, longText.substr(0, MAX_CHAT_BYTES - 1));
    // Counters are clamped to the range of their wire type instead of wrapping around: 70000
    // becomes 65535, -1 becomes 0 and 300 becomes 255.
    EXPECT_EQ(returned(result).As<PlayerMatchResult>()->numKills, 65535);
    EXPECT_EQ(returned(result).As<PlayerMatchResult>()->numDeaths, 0);
    EXPECT_EQ(returned(result).As<PlayerMatchResult>()->numItemsBuilt, 255);
}

TEST(MessageTest, NoTextIsTooLongForAPacketOfItsOwn) {
    MessageFiller filler([] { return ~0U; });  // the longest texts and varints
    for (const UpdateEventType type : MessageFiller::EventTypes()) {
        ServerUpdate update = filler.Make<ServerUpdate>();
        // Without states, the size comes from the fixed fields and the single event put in below.
        update.objectStates.clear();
        update.updateEvents = {filler.MakeEvent(type)};
        EXPECT_LT(update.CalculateSize(VERSION), ServerUpdate::SIZE_LIMIT) << NameOf(type);
    }
}

TEST(MessageTest, ResetEmptiesEveryField) {
    RoomProperties room;
    EXPECT_EQ(room.mode, NetworkRoomMode::ROYALE_MODE);
    room.Reset();
    // Reset goes to zero and not back to the defaults: the mode starts as ROYALE_MODE, yet all 27
    // bytes are zero afterwards.
    EXPECT_EQ(Written(room), Hex(std::vector<std::uint8_t>(27)));

    std::uint32_t number = 0;
    MessageFiller filler([&] { return ++number; });
    ServerUpdate update = filler.Make<ServerUpdate>();
    update.Reset();
    EXPECT_EQ(Written(update), Written(ServerUpdate()));
}

TEST(MessageTest, TextForLogsHidesPasswords) {
    ClientUpdate update;
    update.updateEvents = {{JoinCreateTeamEvent{.teamName = "Owls", .teamPassword = "secret"}, 4},
                           UseAbilityEvent{.abilityType = AbilityType::BASIC, .objectsAffected = {1, 2}}};
    // The three stars stand for a password of six letters, so not even its length shows.
    EXPECT_EQ(update.ToString(),
              "ClientUpdate ackServerToClientEventIndex: 0 updateEvents: [ "
              "JoinCreateTeamEvent eventID: 4 teamName: Owls teamPassword: ***, "
              "UseAbilityEvent eventID: 0 serverObjectID: 0 abilityType: Basic action: USE xStartPosition: 0 "
              "yStartPosition: 0 xDestination: 0 yDestination: 0 metaLevel: 0 objectsAffected: [ 1, 2 ] variant: 0 ]");
}

}  // namespace
}  // namespace zandrel
