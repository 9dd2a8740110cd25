/*
 * Checks small value helpers that share no state: rounding, random numbers, text, tables and names
 * of enums, and log thresholds. Most tests walk through a table of inputs and expected results,
 * chosen at the edges where a simpler way would go wrong.
 */
#include <gtest/gtest.h>
#include <limits>
#include <string>
#include <vector>

#include "RecordingLogger.h"
#include "core/KindTable.h"
#include "core/Names.h"
#include "core/Random.h"
#include "core/Rounding.h"
#include "core/Text.h"

namespace zandrel {
namespace {

TEST(RoundHalfToEvenTest, GivesTheNearestCellForEveryNumber) {
    const float notANumber = std::numeric_limits<float>::quiet_NaN();
    // Halves go to the even neighbour, so 1.5 and 2.5 both give 2. Numbers beyond int end at its
    // limits, and NaN gives the lowest int, where a plain cast would be undefined.
    const struct {
        double value;
        int cell;
    } cases[] = {{0.5, 0},
                 {1.5, 2},
                 {2.5, 2},
                 {-0.5, 0},
                 {-1.5, -2},
                 {2.4999, 2},
                 {2.5001, 3},
                 {1e30, std::numeric_limits<int>::max()},
                 {-1e30, std::numeric_limits<int>::min()},
                 {notANumber, std::numeric_limits<int>::min()}};
    for (const auto& [value, cell] : cases)
        EXPECT_EQ(RoundHalfToEven(value), cell) << value;
}

TEST(RandomTest, RepeatsWithItsSeedAndStaysInRange) {
    Random random(7);
    Random again(7);
    std::vector<int> counts(3);
    for (int i = 0; i < 3000; ++i) {
        const int drawn = random.Int(-1, 2);
        ASSERT_EQ(drawn, again.Int(-1, 2));
        ASSERT_TRUE(drawn >= -1 && drawn < 2);
        // Shifts the drawn -1, 0 or 1 to the index 0, 1 or 2.
        ++counts[static_cast<std::size_t>(drawn + 1)];
    }
    for (const int count : counts)
        EXPECT_NEAR(count, 1000, 120);
    // The upper bound is left out of the range, except when both bounds are equal: then that
    // number is the answer.
    EXPECT_EQ(random.Int(4, 4), 4);
    EXPECT_EQ(Random(1).Bits(), 0x910A2DEC89025CC1U);  // a seed must mean the same match on every machine
}

TEST(TextTest, IsCutAndRepairedAtCharacters) {
    // The cut counts bytes but never splits a whole character: "abc" and a two-byte letter make 5
    // bytes, and cutting to 4 leaves 3. Repairing puts one U+FFFD for each bad byte, so a
    // three-byte character that lacks its last byte becomes two of them.
    const struct {
        const char* name;
        std::string text;
        std::string cutTo4;
        std::string repaired;
    } cases[] = {
        {"plain", "guardian", "guar", "guardian"},
        {"two bytes across the cut", "abc\xC3\xA9", "abc", "abc\xC3\xA9"},
        {"four bytes", "\xF0\x9F\x90\x89!", "\xF0\x9F\x90\x89", "\xF0\x9F\x90\x89!"},
        {"stray continuation", "a\x80", "a\x80", "a\xEF\xBF\xBD"},
        {"ends too early", "a\xE2\x82", "a\xE2\x82", "a\xEF\xBF\xBD\xEF\xBF\xBD"},
        {"overlong", "\xC0\xAF", "\xC0\xAF", "\xEF\xBF\xBD\xEF\xBF\xBD"},
    };
    for (const auto& [name, text, cutTo4, repaired] : cases) {
        SCOPED_TRACE(name);
        EXPECT_EQ(CutText(text, 4), cutTo4);
        EXPECT_EQ(RepairText(text), repaired);
    }
}

TEST(TextTest, NamesAreTheSameInCapitals) {
    EXPECT_EQ(FoldCase("__TEAM__Owls 9"), "__team__owls 9");
    // The multiplication sign lies among the Latin capitals in Unicode but has no small form, so
    // it has to stay.
    EXPECT_EQ(FoldCase("ÖTZI × Łódź ΆΝΝΑ Ёлка ȘTEFAN"), "ötzi × łódź άννα ёлка ștefan");
    // Characters without case and a broken last byte pass through unchanged.
    EXPECT_EQ(FoldCase("梟 \xC3"), "梟 \xC3");
}

TEST(TextTest, FieldsBeginWithASmallLetter) {
    EXPECT_EQ(FirstCharacterToLower("GameMode"), "gameMode");
    EXPECT_EQ(FirstCharacterToLower("X"), "x");
}

TEST(KindTableTest, AnswersForEveryNumber) {
    enum class Kind { WOOD = 2, STONE = 5 };
    struct Row {
        int amount = 1;
    };
    // Static, because a template argument that refers to an object needs one with static storage.
    // The rows are out of order on purpose of the check: the table must not depend on it.
    static constexpr KindRow<Kind, Row> ROWS[] = {{Kind::STONE, {.amount = 5}}, {Kind::WOOD, {.amount = 10}}};
    constexpr KindTable<ROWS> table;
    EXPECT_EQ(table[Kind::WOOD].amount, 10);
    // Below, between and far above the listed numbers. Find tells that a row is missing, while the
    // index operator answers with a default Row, whose amount is 1.
    for (const int unlisted : {-1, 0, 3, 6, 70000}) {
        EXPECT_EQ(table.Find(static_cast<Kind>(unlisted)), nullptr);
        EXPECT_EQ(table[static_cast<Kind>(unlisted)].amount, 1);
    }
}

TEST(NamesTest, AreThoseOfTheCode) {
    enum class Kind { WOOD = 2, STONE = 5, GOLD = 64 };
    EXPECT_EQ(NameOf(Kind::STONE), "STONE");
    EXPECT_EQ(NameOf(Kind::GOLD), "GOLD");
    // An enum class rests on int unless told otherwise, so a number without an enumerator is still
    // a valid value; its name is empty.
    EXPECT_EQ(NameOf(static_cast<Kind>(3)), "");
    EXPECT_EQ(NameOf(static_cast<Kind>(-1)), "");
    EXPECT_EQ(FromName<Kind>("WOOD"), Kind::WOOD);
    EXPECT_EQ(FromName<Kind>("wood"), std::nullopt);
    EXPECT_EQ(FromName<Kind>(""), std::nullopt);
    EXPECT_EQ(CLASS_NAME<RecordingLogger>, "RecordingLogger");
}

TEST(LoggerTest, ThresholdsAreByFileAndHiddenMessagesAreNotBuilt) {
    RecordingLogger logger;
    logger.Info("gate {0} opens", 3);
    logger.Warn("Gate {0} is stuck", 3);
    EXPECT_EQ(logger.Text(), "INFO ValueTest gate 3 opens\nWARN Gate 3 is stuck\n");

    // The key is the name of the source file that logs, without folder or extension. From here on
    // the Warn from this file is dropped and the Error is kept.
    logger.classLogLevels["ValueTest"] = LogLevel::ERROR;
    logger.Clear();
    logger.Warn("hidden");
    logger.Error("shown");
    EXPECT_EQ(logger.Text(), "ERROR shown\n");

    // Both kinds of slash and a missing extension lead to the same key. The case of letters
    // counts, so "valuetest.cpp" keeps the default level.
    const struct {
        const char* path;
        LogLevel level;
    } paths[] = {{"Scripts/A/ValueTest.cs", LogLevel::ERROR},
                 {"Scripts\\A\\ValueTest", LogLevel::ERROR},
                 {"valuetest.cpp", LogLevel::DEBUG},
                 {"", LogLevel::DEBUG}};
    for (const auto& [path, level] : paths)
        EXPECT_EQ(logger.GetLogLevel(path), level) << path;
}

}  // namespace
}  // namespace zandrel
