/*
 * Checks how JSON values are read leniently as numbers or text, and that a part taken out of a
 * document stays usable while the document changes.
 */
#include <gtest/gtest.h>

#include "RecordingLogger.h"
#include "accounts/DataWrapper.h"

namespace zandrel {
namespace {

TEST(DataWrapperTest, NumbersAreReadFromWhateverLooksLikeOne) {
    const DataWrapper data(DataWrapper::Json::parse(
        R"({"whole":5,"half":2.5,"less":-2.5,"text":" +7 ","broken":"12.5","huge":1e30,"flag":true,"none":null,"list":[1]})"));
    // Fractions are cut towards zero, so -2.5 gives -2. Null counts as 0, but "12.5" as text, a
    // list and 1e30, which no 64-bit integer can hold, give the default.
    const std::pair<const char*, std::int64_t> cases[] = {
        {"whole", 5}, {"half", 2},   {"less", -2}, {"text", 7}, {"flag", 1},
        {"none", 0},  {"broken", 9}, {"huge", 9},  {"list", 9}, {"missing", 9},
    };
    for (const auto& [name, number] : cases)
        EXPECT_EQ(data.GetNumberOrDefault(name, 9), number) << name;
}

TEST(DataWrapperTest, PartsStayTrueWhenTheWholeChanges) {
    RecordingLogger logger;
    DataWrapper whole(DataWrapper::Json::parse(R"({"z":{"a":1},"b":[{"c":2},3],"text":5})"), &logger);
    DataWrapper part = *whole.GetChildData("z");
    // Growing may move the members in memory, so a part must not depend on where they were.
    for (int i = 0; i < 100; ++i)
        whole.Set("new" + std::to_string(i), i);
    part.Set("a", 7);
    EXPECT_EQ(whole.GetChildData("z")->GetNumber("a"), 7);
    whole.RemoveKey("z");
    EXPECT_EQ(part.GetNumber("a"), 7);
    EXPECT_EQ(whole.GetKeys().front(), "b") << "in the order of the text";
    EXPECT_EQ(whole.GetChildDataList("b")[0].GetNumber("c"), 2);
    EXPECT_TRUE(whole.GetChildDataList("b")[1].GetKeys().empty());
    // A wrong type is silent; a missing field is logged.
    EXPECT_EQ(whole.GetString("text"), std::nullopt);
    EXPECT_EQ(logger.Text(), "");
    EXPECT_EQ(whole.GetString("z"), "");
    EXPECT_TRUE(logger.Contains("missing field named: z"));
}

}  // namespace
}  // namespace zandrel
