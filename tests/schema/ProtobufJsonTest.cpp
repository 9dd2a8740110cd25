/*
 * Pins how JSON from outside is read into protobuf messages and how two messages are compared.
 * Reading can refuse or ignore unknown members, but values of a wrong kind are refused even when
 * unknown members are ignored. A refused text must leave the target as it was, so callers can keep
 * using the message after catching the exception.
 */
#include <gtest/gtest.h>
#include <limits>
#include <stdexcept>

#include "ObjectData.pb.h"
#include "ServerResponses.pb.h"
#include "TestMessage.pb.h"

#include "schema/ProtobufJson.h"

namespace zandrel {
namespace {

using Replies = ::ServerResponses::ServerResponses;

TEST(ProtobufJson, IgnoresUnknownMembersWhereAsked) {
    // Holds two unknown members: `updateWeather`, which is a whole reply, and `x` inside a known
    // one.
    const char* json = R"({"responses": [{"updateWeather": {"rain": [1]}}, {"updateSession": {"count": 3, "x": 1}}]})";
    Replies replies;
    EXPECT_THROW(ParseJson(json, replies, UnknownMembers::REFUSED), std::invalid_argument);
    ParseJson(json, replies, UnknownMembers::IGNORED);
    ASSERT_EQ(replies.responses_size(), 2);
    // The unknown reply stays in the list as an empty element with no case set, so the replies
    // after it keep their positions.
    EXPECT_EQ(replies.responses(0).response_case(), 0);
    EXPECT_EQ(replies.responses(1).updatesession().count(), 3);
}

// Whoever can send a text could else keep a program busy for minutes.
TEST(ProtobufJson, SkipsWhatItDoesNotKnowHoweverDeepItIs) {
    // Each level opens an object and a list, so the text nests 200,000 deep, far beyond what a
    // reader that calls itself per level could count on.
    constexpr int DEPTH = 100'000;
    std::string nested;
    for (int depth = 0; depth < DEPTH; ++depth)
        nested += R"({"a":[)";
    for (int depth = 0; depth < DEPTH; ++depth)
        nested += "]}";
    Replies replies;
    ParseJson(R"({"weather": )" + nested + R"(, "responses": [{"updateSession": {"count": 3}}]})", replies,
              UnknownMembers::IGNORED);
    // The member after the skipped value must still be read, which proves that skipping ended at
    // the right bracket.
    ASSERT_EQ(replies.responses_size(), 1);
    EXPECT_EQ(replies.responses(0).updatesession().count(), 3);
    const std::string lists = std::string(DEPTH, '[') + std::string(DEPTH, ']');
    // Under a known name the same depth cannot be skipped. `nested` starts with an object where a
    // list belongs, and `lists` has a list where a reply belongs, so both are refused.
    for (const std::string& wrong : {nested, lists}) {
        EXPECT_THROW(ParseJson(R"({"responses": )" + wrong + "}", replies, UnknownMembers::IGNORED),
                     std::invalid_argument);
    }
}

TEST(ProtobufJson, ReadsNumbersAndNamesInAllTheirForms) {
    const char* json = R"({"responses": [
        {"updateCurrency": {"metaID": "REGULAR_KEYS", "value": "7", "source": null}},
        {"updateCurrency": {"metaID": 268, "value": 7}},
        {"updateCurrency": {"metaID": 9999}},
        {"updateMetaLevelTimestamp": {"timestamp": "1700000000123"}},
        {"updateMetaLevelTimestamp": {"timestamp": 1700000000123}}]})";
    Replies replies;
    ParseJson(json, replies, UnknownMembers::IGNORED);
    // The two replies match because 268 is the number of REGULAR_KEYS, a quoted "7" equals 7, and
    // a null member counts as absent.
    EXPECT_TRUE(AreEqual(replies.responses(0), replies.responses(1)));
    // An enum number without a name is kept, whereas an unknown name is refused in the next test.
    EXPECT_EQ(replies.responses(2).updatecurrency().metaid(), 9999);
    // The timestamp exceeds 32 bits and must arrive exactly, quoted or not.
    EXPECT_EQ(replies.responses(3).updatemetaleveltimestamp().timestamp(), 1'700'000'000'123);
    EXPECT_TRUE(AreEqual(replies.responses(3), replies.responses(4)));
}

// Otherwise half of a reply would be applied, or a value that the backend never meant.
TEST(ProtobufJson, RefusesAReplyAsAWhole) {
    // The cases cover texts that are not an object, wrong shapes, two members of one oneof, an
    // unknown enum name, a fraction for an integer, 3000000000, which is above the signed 32-bit
    // limit of 2147483647, and values of another type.
    for (const char* json : {
             "",
             "[]",
             R"({"responses": {"updateSession": {"count": 3}}})",
             R"({"responses": [{"updateSession": {"count": 3}}, {"updateSession": 3}]})",
             R"({"responses": [{"updateCurrency": {}, "updateSession": {}}]})",
             R"({"responses": [{"updateCurrency": {"metaID": "NOTHING"}}]})",
             R"({"responses": [{"updateCurrency": {"value": 7.5}}]})",
             R"({"responses": [{"updateCurrency": {"value": 3000000000}}]})",
             R"({"responses": [{"updateCurrency": {"name": 5}}]})",
             R"({"responses": [{"updateNewTag": {"isNew": "true"}}]})",
             R"({"responses": [{"updateQuests": {"quests": {"a": 5}}}]})",
         }) {
        Replies replies;
        // Gives the message something to lose: afterwards a size of 0 would mean it was cleared,
        // and 2 or more that part of the text was applied.
        replies.add_responses();
        EXPECT_THROW(ParseJson(json, replies, UnknownMembers::IGNORED), std::invalid_argument) << json;
        EXPECT_EQ(replies.responses_size(), 1) << json;
    }
}

TEST(ProtobufJson, LooksForUnknownNamesInListsAndMaps) {
    ::ObjectData::ObjectData object;
    // Ignoring unknown members does not extend to enum values: a name that the enum lacks is
    // refused, both directly in a list and inside a message in a list.
    EXPECT_THROW(ParseJson(R"({"abilities": ["WALL", "NOBODY"]})", object, UnknownMembers::IGNORED),
                 std::invalid_argument);
    EXPECT_THROW(ParseJson(R"({"components": [{"totemComponent": {"statusEffectType": "NOBODY"}}]})", object,
                           UnknownMembers::IGNORED),
                 std::invalid_argument);
    // Names and numbers may be mixed in one list; 4 is the number of WALL.
    ParseJson(R"({"abilities": ["WALL", 4]})", object, UnknownMembers::IGNORED);
    EXPECT_EQ(object.abilities(0), object.abilities(1));
}

TEST(ProtobufJson, ComparesFloatsByTheirBitsAndWhatItDoesNotKnow) {
    // NaN differs from itself under `==`, so comparing by value would call a message unequal to
    // its own copy.
    const float notANumber = std::numeric_limits<float>::quiet_NaN();
    ::Statistics::StatisticValueData a;
    ::Statistics::StatisticValueData b;
    a.set_value(notANumber);
    EXPECT_FALSE(AreEqual(a, b));
    b.set_value(notANumber);
    EXPECT_TRUE(AreEqual(a, b));
    // Adds a field with number 99 that the type does not define. A comparison of the known fields
    // alone would miss it.
    b.GetReflection()->MutableUnknownFields(&b)->AddVarint(99, 1);
    EXPECT_FALSE(AreEqual(a, b));
}

}  // namespace
}  // namespace zandrel
