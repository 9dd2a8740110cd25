/*
 * Checks the helpers that interpret configuration records: feature flags, news versions, date
 * texts and the search for entries defined twice. Most inputs are JSON snippets parsed into
 * protobuf messages, so a test shows the record as a configuration would hold it. Unknown members
 * are refused while parsing, which makes a misspelt member in a snippet fail loudly instead of
 * quietly testing a default.
 */
#include <gtest/gtest.h>

#include "Configuration.pb.h"

#include "schema/DateText.h"
#include "schema/Flags.h"
#include "schema/NewsVersions.h"
#include "schema/ProtobufJson.h"
#include "schema/Repetitions.h"

namespace zandrel {
namespace {

::Configuration::Configuration Read(const std::string& json) {
    ::Configuration::Configuration configuration;
    ParseJson(json, configuration, UnknownMembers::REFUSED);
    return configuration;
}

TEST(Flags, AFeatureAndAnItemReadTheSameRecordDifferently) {
    // `IsOn` turns its answer round for `inverted` and pays no heed to `requiredVersion`.
    // `IsOffered` does the reverse: it ignores `inverted` but compares versions, so for version
    // 130 a record that requires 130 is offered and one that requires 131 is not.
    const struct {
        const char* record;
        bool isOn;
        bool isOffered;
    } cases[] = {
        {"{}", false, false},
        {R"({"inverted": true})", true, false},
        {R"({"mode": "DEBUG"})", false, false},
        {R"({"mode": "DEBUG", "inverted": true})", true, false},
        {R"({"mode": "ALWAYS"})", true, true},
        {R"({"mode": "ALWAYS", "inverted": true})", false, true},
        {R"({"mode": "ALWAYS", "requiredVersion": 130})", true, true},
        {R"({"mode": "ALWAYS", "requiredVersion": 131})", true, false},
    };
    for (const auto& [json, isOn, isOffered] : cases) {
        ::FlagData::FlagData record;
        ParseJson(json, record, UnknownMembers::REFUSED);
        EXPECT_EQ(IsOn(record), isOn) << json;
        EXPECT_EQ(IsOffered(&record, 130), isOffered) << json;
    }
    // An item without any record counts as not offered, so callers may pass the result of a failed
    // lookup.
    EXPECT_FALSE(IsOffered(nullptr, 130));
}

TEST(NewsVersions, NewerClientsMayShowMore) {
    const auto latest = [](const char* news, int gameVersion) {
        return NewsVersions::For(gameVersion, Read(std::string(R"({"newsData": )") + news + "}")).latest;
    };
    // The conditional version counts from its game version on, inclusive: 149 still gets 40, while
    // 150 gets 41.
    const char* newer = R"({"latestNewsVersion": 40, "conditional": {"newsVersion": 41, "gameVersion": 150}})";
    EXPECT_EQ(latest(newer, 149), 40);
    EXPECT_EQ(latest(newer, 150), 41);
    // A conditional version may raise the latest one but not lower it: 39 loses to 40.
    EXPECT_EQ(latest(R"({"latestNewsVersion": 40, "conditional": {"newsVersion": 39}})", 150), 40);
    EXPECT_EQ(latest("{}", 150), 0);
    // Without `newsData` the built-in versions 32 and 21 apply, whereas the empty `newsData` above
    // yields 0. Presence of the record decides, not its contents.
    EXPECT_EQ(NewsVersions::For(150, {}).latest, 32);
    EXPECT_EQ(NewsVersions::For(150, {}).oldest, 21);
}

TEST(DateText, ReadsDatesAndTimes) {
    // Midnight UTC at the start of 2024-02-29, in milliseconds since 1970. The offsets below are
    // times of day: 07:05 is 25,500 seconds, hence 25,500,000.
    constexpr std::int64_t LEAP_DAY = 1'709'164'800'000;
    EXPECT_EQ(FromDateText("2024-02-29"), LEAP_DAY);
    EXPECT_EQ(FromDateText("2024-02-29 23:59:58"), LEAP_DAY + 86'398'000);
    EXPECT_EQ(FromDateText("2024-02-29T07:05"), LEAP_DAY + 25'500'000);
    // Times before 1970 are negative: one second before the epoch is -1000.
    EXPECT_EQ(FromDateText("1969-12-31 23:59:59"), -1000);
    // The form is strict: days must exist in the calendar, months and days need two digits, an
    // hour needs its minutes, and neither signs nor trailing characters are let through.
    for (const char* text : {"", "soon", "2023-02-29", "2024-13-01", "2024-2-29", "2024-02-29 24:00:00", "2024-02-29 ",
                             "2024-02-29 10", "2024-02-29 10:00:00 x", "-024-02-29", "2024-02-29 10:+1"}) {
        EXPECT_EQ(FromDateText(text), std::nullopt) << text;
    }
    // Milliseconds are cut off, so the 999 vanish.
    EXPECT_EQ(ToDateText(LEAP_DAY + 25'500'999), "2024-02-29 07:05:00");
    // Rounding goes down, not towards zero; otherwise -1 would become the first second of 1970.
    EXPECT_EQ(ToDateText(-1), "1969-12-31 23:59:59");
}

TEST(Repetitions, AreFoundInEveryTable) {
    // Defines two things at once, the id OBJECT_WALL and the object WALL, and either can be
    // repeated on its own.
    const std::string item = R"({"metaID": "OBJECT_WALL", "objectData": {"objectType": "WALL"}})";
    // The ability shares the name WALL with the object without clashing, since the two kinds are
    // told apart. The leading `phase` effect puts the creating effect at index 1, which proves
    // that reported paths carry the true position.
    const std::string ability = R"({"metaID": "ABILITY_WALL", "abilityData": {"abilityType": "WALL",
        "useEffects": [{"phase": {}}, {"createObject": {"objectType": "WALL"}}]}})";
    const std::string event = R"({"id": "medalRoad"})";
    // Free of repetitions by itself, as the last check of this test confirms, so what a case
    // reports comes from the entry it adds.
    const std::string sound = item + "," + ability;
    const struct {
        std::string configuration;
        std::string path;
        std::string firstPath;
        std::string rule;
    } cases[] = {
        {R"("configDatas": [)" + sound + R"(, {"metaID": "OBJECT_WALL"}])", "configDatas[2]", "configDatas[0]",
         "OBJECT_WALL is defined once only"},
        {R"("configDatas": [)" + sound + R"(], "objectDatas": [{"objectType": "WALL"}])", "objectDatas[0]",
         "configDatas[0]/objectData", "the object WALL is defined once only"},
        {R"("configDatas": [)" + sound + R"(, {"abilityData": {"abilityType": "WALL"}}])", "configDatas[2]/abilityData",
         "configDatas[1]/abilityData", "the ability WALL is defined once only"},
        {R"("configDatas": [)" + sound + R"(, {"abilityData": {"useEffects": [{"companionAttack": {"companionType":
         "WALL"}}]}}])",
         "configDatas[2]/abilityData/useEffects[0]", "configDatas[1]/abilityData/useEffects[1]",
         "only one ability creates WALL"},
        {R"("eventDatas": [)" + event + "," + event + "]", "eventDatas[1]", "eventDatas[0]",
         "the event medalRoad is defined once only"},
    };
    for (const auto& c : cases) {
        const std::vector<Repetition> found = FindRepetitions(Read("{" + c.configuration + "}"));
        // Stops the test before `found[0]` is read from an empty list, and shows that one
        // repetition is not reported twice.
        ASSERT_EQ(found.size(), 1U) << c.rule;
        // `path` is the later entry and `firstPath` the one it repeats, even when they lie in
        // different tables.
        EXPECT_EQ(found[0].path, c.path);
        EXPECT_EQ(found[0].firstPath, c.firstPath);
        EXPECT_EQ(found[0].rule, c.rule);
    }
    EXPECT_TRUE(FindRepetitions(Read(R"({"configDatas": [)" + sound + R"(], "eventDatas": [)" + event + "]}")).empty());
}

}  // namespace
}  // namespace zandrel
