/*
 * Checks how texts, numbers and dates are found and shown for a device's language. A fixture
 * writes three small language files into a temporary folder and opens the localization on them
 * through a device that reports a chosen culture; a test may open it again as another device.
 * Labels in the scene and the number formats work from that same localization, so a new language
 * or culture reaches them without their being set up anew. The plural test reads the built
 * resources instead, and the last two tests look up no texts.
 */
#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "client/app/DateLocalizer.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/StaticString.h"
#include "client/app/StringFormatManager.h"
#include "engine/platform/Device.h"
#include "engine/text/MarkedText.h"
#include "engine/ui/InterfaceTest.h"
#include "engine/ui/Text.h"
#include "hosting/ResourceFolder.h"

namespace zandrel {

namespace {

struct DeviceOf : Device {
    explicit DeviceOf(std::string culture) : name(std::move(culture)) {}
    std::string CultureName() const override { return name; }
    std::string name;
};

// Members are built in the order in which they stand: the folder has to exist before the resources
// take its path, and the files are written before Start opens them.
struct LocalizationTest : InterfaceTest {
    LocalizationTest() {
        // The line without a separator must not keep those below it from being read, as Odd and
        // Nested are looked up later.
        folder.Write("Texts/English.txt",
                     "Title = Welcome // header\n"
                     "Keys = You have {count} keys\n"
                     "Two = one\\ntwo\n"
                     "no separator\n"
                     "Odd = a}b{}x{y\n"
                     "Nested = a{b{c}d\n"
                     "Only = English\n");
        folder.Write("Texts/German.txt", "Title = Willkommen\nKeys = Du hast {count} Schlüssel\n");
        folder.Write("Texts/Japanese.txt", "Title = ようこそ\n");
        Start("en-US");
    }
    // The device is a temporary that ends with this statement. Calling this again in the middle of
    // a test turns the client into another device.
    void Start(const std::string& culture) { texts.Open(resources, DeviceOf(culture)); }

    TemporaryFolder folder;
    ResourceFolder resources{folder.Path()};
    LumoLocalization& texts = scene.System<LumoLocalization>();
};

TEST_F(LocalizationTest, TheDeviceDecidesWhichLanguageComesFirstAndHowNumbersLook) {
    // Language and culture are settled separately: de-AT takes the German texts but keeps its own
    // formats. There are no French texts, so fr-FR falls back in both, and English words never
    // stand beside French numbers.
    const struct {
        const char* device;
        const char* language;
        const char* culture;
    } cases[] = {{"de-AT", "German", "de-AT"},
                 {"ja-JP", "Japanese", "ja-JP"},
                 {"en-GB", "English", "en-GB"},
                 {"fr-FR", "English", "en-US"}};
    for (const auto& [device, language, culture] : cases) {
        Start(device);
        EXPECT_EQ(texts.CurrentLanguage(), language);
        EXPECT_EQ(texts.CurrentCulture().Name(), culture);
    }
    EXPECT_EQ(texts.Languages().size(), 3U) << "only languages that have texts";
}

TEST_F(LocalizationTest, EverythingShownChangesItsLanguageAtOnce) {
    SceneObject& label = root.Child("label");
    auto& text = label.Add<Text>();
    auto& keys = label.Add<LumoLocalizedText>("Keys", TokenParameters{{"count", "<b>3"}});
    auto& date = root.Child("date").Add<Text>();
    date.object.Add<DateLocalizer>("03/15/2024");
    EXPECT_EQ(date.GetText(), "<color=yellow>Friday, March 15, 2024</color>");

    std::string told;
    texts.LanguageSent.Add([&](const std::string& language) { told = language; });
    // No frame runs between this call and the checks, so labels, dates and listeners must be up to
    // date when it returns.
    texts.SetCurrentLanguage("German");
    EXPECT_EQ(text.GetText(), "Du hast " + MarkedText::Quote("<b>3") + " Schlüssel")
        << "a value is never read as marks";
    EXPECT_EQ(date.GetText(), "<color=yellow>Freitag, 15. März 2024</color>");
    EXPECT_EQ(told, "German");
    // German lacks this text, so the English one is taken.
    EXPECT_EQ(texts.GetTranslationText("Only"), "English");

    keys.SetTranslation("Title");
    EXPECT_EQ(text.GetText(), "Willkommen");
    // A language without texts is ignored and the current one stays.
    texts.SetCurrentLanguage("Klingon");
    EXPECT_EQ(texts.CurrentLanguage(), "German");
}

TEST_F(LocalizationTest, TokensAreFilledIn) {
    // Stray braces vanish. In a}b{}x{y the lone closing brace and the empty token go, and so does
    // the unclosed end with its y, which leaves abx. In a{b{c}d the second opening brace ends the
    // first token, so b is lost while c stays as plain text.
    const struct {
        const char* name;
        const char* text;
    } cases[] = {{"Keys", "You have 3 keys"}, {"Two", "one\ntwo"}, {"Odd", "abx"}, {"Nested", "acd"}};
    for (const auto& [name, text] : cases) {
        // Set anew in each round because the next look-up uses it up; the one after that brings
        // its own tokens.
        texts.SetToken("count", "3");
        EXPECT_EQ(texts.GetTranslationText(name), text);
        EXPECT_EQ(texts.GetTranslationText(name, {{"count", "3"}}), text);
    }
    EXPECT_EQ(texts.GetTranslationText("Keys"), "You have {count} keys") << "tokens hold for one look-up";
    // Tokens were given, but none is named count: the place stays as written and an error is
    // logged.
    EXPECT_EQ(texts.GetTranslationText("Keys", {{"number", "3"}}), "You have {count} keys");
    EXPECT_TRUE(logger.Contains("ERROR Localization name: Keys missing token: count"));
}

TEST_F(LocalizationTest, WordsFollowTheirNumbersInEveryLanguage) {
    const ResourceFolder content{BUILD_FOLDER "/data/Resources"};
    // Counts arrive as formatted text, so the plural form must be found despite the separators:
    // 1.000.000 is not a 1. In Russian the last digits decide: 21 goes like 1 and 1 442 like 2,
    // but 11 takes the form of 5.
    const struct {
        const char* device;
        std::vector<std::pair<const char*, const char*>> quests;
    } cases[] = {
        {"en-US", {{"1", "Win 1 match"}, {"2", "Win 2 matches"}, {"21", "Win 21 matches"}}},
        {"de-DE", {{"1", "Gewinne 1 Match"}, {"2", "Gewinne 2 Matches"}, {"21", "Gewinne 21 Matches"}}},
        {"es-ES", {{"1", "Gana 1 partida"}, {"5", "Gana 5 partidas"}, {"1.000.000", "Gana 1.000.000 partidas"}}},
        {"ru-RU",
         {{"1", "Выиграть 1 матч"},
          {"2", "Выиграть 2 матча"},
          {"5", "Выиграть 5 матчей"},
          {"11", "Выиграть 11 матчей"},
          {"21", "Выиграть 21 матч"},
          {"1\u00A0442", "Выиграть 1\u00A0442 матча"}}},
        {"ja-JP", {{"1", "1回勝つ"}, {"5", "5回勝つ"}}},
    };
    for (const auto& [device, quests] : cases) {
        texts.Open(content, DeviceOf(device));
        for (const auto& [count, quest] : quests)
            EXPECT_EQ(texts.GetTranslationText("Quests/Goal/WinCount", {{"count", count}}), quest);
    }
}

TEST_F(LocalizationTest, AMissingTextShowsItsIdAndIsLogged) {
    EXPECT_EQ(texts.GetTranslationText("Lobby/None"), "#Lobby/None#");
    EXPECT_TRUE(logger.Contains("WARN Missing locID: Lobby/None"));
    EXPECT_EQ(texts.GetTranslationText("Lobby/None", "Play"), "Play");
    // Given alone, an empty default counts as an answer; given after tokens, as in the next check,
    // it counts as none and the id is shown.
    EXPECT_EQ(texts.GetTranslationText("Lobby/None", ""), "");
    EXPECT_EQ(texts.GetTranslationText("Lobby/None", TokenParameters(), ""), "#Lobby/None#");

    auto& label = root.Child("label").Add<Text>();
    label.object.Add<LumoLocalizedText>("Lobby/None");
    EXPECT_EQ(label.GetText(), "") << "players read nothing rather than an id";
    texts.SetShowMissingLocIDs(true);
    // With the switch on, even a text that exists shows its id, and the label above has changed
    // without being touched.
    EXPECT_EQ(texts.GetTranslationText("Title"), "#Title#");
    EXPECT_EQ(label.GetText(), "#Lobby/None#");
}

TEST_F(LocalizationTest, EscapesBecomeSignsAndBrokenOnesStayText) {
    // The doubled backslashes leave the escapes to the function under test. D83D and DE00 are two
    // halves of one sign: 0x10000 + 0x3D * 0x400 + 0x200 = 0x1F600. A broken escape does not stop
    // the next one from being read. Where a zero-width space occurs, the pieces between are kept
    // whole, so that lines break only there.
    const struct {
        const char* text;
        const char* shown;
    } cases[] = {{"Hi\\u0021", "Hi!"},
                 {"\\uD83D\\uDE00", "😀"},
                 {"\\u12", "\\u12"},
                 {"\\uXYZ1 \\u0041", "\\uXYZ1 A"},
                 {"a\\u200Bb\\u200Bc", "<nobr>a</nobr>\u200B<nobr>b</nobr>\u200B<nobr>c</nobr>"}};
    for (const auto& [text, shown] : cases)
        EXPECT_EQ(LumoLocalization::ReplaceUnicodeCharacters(text), shown);
    // Escapes within a token's value stay as they are.
    EXPECT_EQ(texts.GetTranslationText("Keys", {{"count", "\\u0041\\u"}}), "You have \\u0041\\u keys");
}

TEST_F(LocalizationTest, NumbersAndDatesFollowTheCountry) {
    const StringFormatManager formats(texts);
    // In milliseconds. The time of day is 32703 s past midnight in UTC, that is 9 h, 5 min and 3
    // s.
    constexpr std::int64_t DATE = 1'710'493'503'000;  // 2024-03-15 09:05:03
    EXPECT_EQ(formats.FormatInt(1234567), "1,234,567");
    EXPECT_EQ(formats.FormatFloat(2.26F), "2.3");
    EXPECT_EQ(formats.FormatCurrency(4.99F), "$4.99");
    // The formats were built before this, so they have to ask for the culture at each call.
    Start("de-DE");
    EXPECT_EQ(formats.FormatUInt(1234567), "1.234.567");
    EXPECT_EQ(formats.FormatFloat(2.26F), "2,3");
    EXPECT_EQ(formats.FormatCurrency(4.99F), "4,99\u00A0€");
    EXPECT_EQ(StringFormatManager::FormatTimer(DATE), "09:05:03");
    EXPECT_EQ(formats.FormatDateTime(DATE), "15.3.2024, 09:05");
}

TEST_F(LocalizationTest, ModesAndStagesHaveTheirIds) {
    const LocalizationManager ids(logger);
    EXPECT_EQ(ids.MakeModeNameLocId(NetworkRoomMode::ROYALE_MODE, 3), "Generic/Mode/ZuzovedEraridTrio");
    EXPECT_EQ(ids.MakeModeNameLocId(NetworkRoomMode::ROYALE_MODE, 40), "Generic/Mode/ZuzovedErarid");
    // Must stand before the next call, which does log: 3 and 40 are known team sizes, 4 is not,
    // though it gets the same id as 40.
    EXPECT_EQ(logger.Text(), "");
    EXPECT_EQ(ids.MakeModeNameLocId(NetworkRoomMode::ROYALE_MODE, 4), "Generic/Mode/ZuzovedErarid");
    EXPECT_TRUE(logger.Contains("Unknown team size"));
    EXPECT_EQ(ids.MakeStageNameLocId("forest"), "StageName/Forest");
    // A single letter is too short for a stage name and gives an empty id.
    EXPECT_EQ(ids.MakeStageNameLocId("f"), "");
}

TEST(StaticStringTest, ANumberFillsItsPlace) {
    constexpr auto LOWEST = std::numeric_limits<std::int32_t>::min();
    // Short numbers are filled up with spaces, long ones keep their first characters. The lowest
    // value has 11 characters including its sign and no positive counterpart in 32 bits.
    const struct {
        int size;
        CharAlignment alignment;
        std::int32_t value;
        const char* text;
    } cases[] = {{10, CharAlignment::LEFT, 42, "42        "}, {10, CharAlignment::RIGHT, 42, "        42"},
                 {10, CharAlignment::LEFT, -7, "-7        "}, {3, CharAlignment::LEFT, 12345, "123"},
                 {3, CharAlignment::LEFT, 0, "0  "},          {12, CharAlignment::RIGHT, LOWEST, " -2147483648"}};
    for (const auto& [size, alignment, value, text] : cases) {
        StaticString string(size);
        string.alignment = alignment;
        // Leaves seven digits behind, which the shorter number must overwrite completely.
        string.Set(9999999);
        string.Set(value);
        EXPECT_EQ(string.Value(), text);
    }
}

}  // namespace

}  // namespace zandrel
