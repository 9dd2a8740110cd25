/*
 * Checks replacing one part of a protobuf message, named by a path of fields, list positions and
 * map keys, with a value given as JSON. Successful cases parse the expected result from JSON too
 * and compare whole messages, so a stray change elsewhere in the message fails as well. Failing
 * cases differ in how they show: most throw and leave the message untouched, an unknown first
 * field goes to a callback, and an unknown deeper field is passed over.
 */
#include <gtest/gtest.h>
#include <stdexcept>

#include "TestMessage.pb.h"

#include "schema/ProtobufJson.h"
#include "schema/ProtobufReplace.h"

namespace zandrel {
namespace {

using TestMessage = ::TestMessage::TestMessage;

// Refuses unknown members, so a typing error in a case cannot make two messages equal by dropping
// the same member from both.
template <class Record>
Record Read(const char* json) {
    Record record;
    ParseJson(json, record, UnknownMembers::REFUSED);
    return record;
}

TEST(ProtobufReplace, ChangesWhatThePathNames) {
    // `json` is applied to `before` at `path`, and `after` is the expected whole. For a plain
    // field `json` is an object that contains the field by name; for a message it is the content
    // of that message itself.
    struct Case {
        const char* before;
        const char* path;
        const char* json;
        const char* after;
    };
    // A plain field that is absent from the JSON is reset, as the second row shows. Messages
    // missing along a path are created. For `stringMessages/2` on a list of one, an empty element
    // fills position 1 and the new one lands at 2.
    const Case cases[] = {
        // A plain field is read from the message around it; the rest of that message stays.
        {R"({"singleInteger": 1, "secondInteger": 2})", "singleInteger", R"({"singleInteger": 5, "secondInteger": 9})",
         R"({"singleInteger": 5, "secondInteger": 2})"},
        {R"({"singleInteger": 1})", "singleInteger", "{}", "{}"},
        // A message is replaced, not merged.
        {R"({"stringMessageMessage": {"stringMessage": {"stringValue": "old"}}})", "stringMessageMessage", "{}",
         R"({"stringMessageMessage": {}})"},
        {"{}", "stringMessageMessage/stringMessage/stringValue", R"({"stringValue": "new"})",
         R"({"stringMessageMessage": {"stringMessage": {"stringValue": "new"}}})"},
        // Naming a member of a oneof drops the other one.
        {R"({"oneofInteger": 3})", "oneofStringMessage/stringValue", R"({"stringValue": "x"})",
         R"({"oneofStringMessage": {"stringValue": "x"}})"},
        {R"({"oneofIntegerMessage": {"integerValue": 3}})", "oneofName", R"({"oneofName": "x"})",
         R"({"oneofName": "x"})"},
        // Lists grow up to the position.
        {R"({"stringMessages": [{"stringValue": "a"}]})", "stringMessages/2", R"({"stringValue": "c"})",
         R"({"stringMessages": [{"stringValue": "a"}, {}, {"stringValue": "c"}]})"},
        {R"({"stringMessages": [{"stringValue": "a"}, {"stringValue": "b"}]})", "stringMessages/0/stringValue",
         R"({"stringValue": "x"})", R"({"stringMessages": [{"stringValue": "x"}, {"stringValue": "b"}]})"},
        // Maps by any kind of key.
        {R"({"integerToIntegerMessage": {"7": {"integerValue": 1}}})", "integerToIntegerMessage/7/integerValue",
         R"({"integerValue": 2})", R"({"integerToIntegerMessage": {"7": {"integerValue": 2}}})"},
        {R"({"stringToStringMessageMessage": {"a": {}}})", "stringToStringMessageMessage/b/stringMessage",
         R"({"stringValue": "x"})",
         R"({"stringToStringMessageMessage": {"a": {}, "b": {"stringMessage": {"stringValue": "x"}}}})"},
        // Members that the type lacks are ignored, and so is a field that only a deeper message lacks.
        {"{}", "singleInteger", R"({"singleInteger": 5, "news": [1, {}]})", R"({"singleInteger": 5})"},
        {"{}", "integerMessage/nothing", "{}", R"({"integerMessage": {}})"},
    };
    for (const Case& c : cases) {
        auto message = Read<TestMessage>(c.before);
        ProtobufReplace::Replace(message, c.path, c.json);
        // Prints the path and the actual message on failure, since the comparison itself yields
        // just true or false.
        EXPECT_TRUE(AreEqual(message, Read<TestMessage>(c.after))) << c.path << "\n" << message.DebugString();
    }
}

TEST(ProtobufReplace, RefusesWhatCannotBe) {
    // Lists and maps cannot be replaced as a whole, nor can plain values inside them. Positions
    // must be numbers, not negative and not so large that filling up to them would be absurd, and
    // a key must suit the key type of its map.
    for (const auto& [path, json] : std::initializer_list<std::pair<const char*, const char*>>{
             {"integers", R"({"integers": [1]})"},
             {"mapper", R"({"mapper": {"a": 1}})"},
             {"mapper/a", "1"},
             {"integers/0", "1"},
             {"stringMessages/-1", "{}"},
             {"stringMessages/2000000000", "{}"},
             {"stringMessages/x", "{}"},
             {"stringMessages/3", "no json"},
             {"stringMessages/3/stringValue", R"({"stringValue": 7})"},
             {"stringMessageMessage/stringMessage/stringValue/deeper", "{}"},
             {"stringToStringMessageMessage/a", R"({"stringMessage": 7})"},
             {"singleInteger/deeper", "{}"},
             {"integerToIntegerMessage/x", "{}"},
             {"singleInteger", "no json"},
             {"enumValue", R"({"enumValue": "NOBODY"})"},
             {"singleInteger", R"({"singleInteger": "text"})"},
         }) {
        // The starting message is not empty, so a replacement that clears it before failing would
        // be noticed.
        const auto before = Read<TestMessage>(R"({"singleInteger": 4, "integers": [2]})");
        TestMessage message = before;
        EXPECT_THROW(ProtobufReplace::Replace(message, path, json), std::invalid_argument) << path;
        // Matters most for paths such as `stringMessages/3`: elements added on the way must not
        // remain when the JSON then turns out to be bad.
        EXPECT_TRUE(AreEqual(message, before)) << path << "\n" << message.DebugString();
    }
}

TEST(ProtobufReplace, ReportsAnUnknownFirstField) {
    TestMessage message;
    std::string reason;
    // An unknown first field does not throw: the reason goes to the callback, and the call returns
    // normally.
    ProtobufReplace::Replace(message, "nothing/here", "{}", [&](const std::string& text) { reason = text; });
    EXPECT_EQ(reason, "Invalid path. Could not find field: nothing on message: TestMessage.TestMessage");
}

TEST(ProtobufReplace, SaysWhatStopsAPath) {
    TestMessage message;
    // Caught by hand because the text of the exception is checked, which `EXPECT_THROW` does not
    // do.
    try {
        ProtobufReplace::Replace(message, "singleInteger/deeper", "{}");
        // Reached when nothing was thrown; without it the test would pass in silence.
        ADD_FAILURE() << "went on";
    } catch (const std::invalid_argument& error) {
        EXPECT_STREQ(error.what(),
                     "Field: TestMessage.TestMessage.singleInteger was not of type FieldType.Message. It was: Int32");
    }
}

TEST(ProtobufReplace, GivesANewMessageForAnEmptyPath) {
    auto message = Read<TestMessage>(R"({"singleInteger": 1})");
    // An empty path names no part of the message, so the replacement comes back as a new message
    // and the one passed in keeps its 1.
    const auto fresh = ProtobufReplace::Replace(message, "", R"({"singleInteger": 2})");
    // Must hold before the pointer is followed in the next line.
    ASSERT_TRUE(fresh);
    // The cast is unchecked and relies on the new message having the type of the one passed in.
    EXPECT_EQ(static_cast<const TestMessage&>(*fresh).singleinteger(), 2);
    EXPECT_EQ(message.singleinteger(), 1);
}

}  // namespace
}  // namespace zandrel
