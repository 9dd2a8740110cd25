/*
 * Runs one client's word filter over sample sentences in five languages, then over the game's own
 * texts and bot names. The language is switched in the localization system before each round, and
 * the same filter object is asked throughout. A second test compares the exact output of
 * FilterText for forbidden characters, replaced words and length limits.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/app/LumoLocalization.h"
#include "client/people/People.h"
#include "client/people/WordFilter.h"
#include "core/Text.h"

namespace zandrel {
namespace {

TEST(WordFilterTest, FindsRudeWordsAndNothingElseInFiveLanguages) {
    const struct {
        const char* language;
        const char* plain;
        const char* rude;
    } cases[] = {
        {"English", "Scunthorpe, Essex and Sussex pass the class assessment; assassins in the grass.",
         "you are a fuuuck|what an ASS|sh1t!|f.u.c.k|fu\u200B\u00ADck"},
        {"German", "Der Marsch über den Barsch: Ich aß Gewürz, mein Trumpf-Ass in der Hurrikanhalle!",
         "Du Arschloch|SCHEISSE|so eine Scheiße"},
        {"Spanish", "La computadora disputa la reputación del diputado.", "hijo de puta|¡Qué mierda!"},
        {"Russian", "Застрахуй корабль, употребляй хлеб и мебель для тебя.", "какая жопа|СУКА"},
        {"Japanese", "パチンコのファックス", "死ね|ファック"},
    };
    TestClient client;
    auto& texts = client.scene.System<LumoLocalization>();
    const WordFilter& filter = *client.hub->people->wordFilter;
    for (const auto& [language, plain, rude] : cases) {
        texts.SetCurrentLanguage(language);
        EXPECT_EQ(filter.FilterBadWords(plain, "***"), plain);
        // The samples are split and checked one by one, so that a word that is found cannot hide
        // one that is missed.
        for (const std::string_view text : Split(rude, '|'))
            EXPECT_TRUE(filter.ContainsSwears(text)) << text;
        // Whatever the game itself says must be allowed.
        for (const std::string& file :
             {"Texts/" + std::string(language) + ".txt", std::string("GameData/botnames.txt")}) {
            // The lines are views into this text, so it has to stay in a variable of its own while
            // they are read.
            const std::string said = client.resources.Read(file).value();
            for (const std::string_view line : Split(said, '\n'))
                EXPECT_FALSE(filter.ContainsSwears(line)) << line;
        }
    }
}

TEST(WordFilterTest, NamesLoseWhatTheyMayNotHold) {
    TestClient client;
    client.scene.System<LumoLocalization>().SetCurrentLanguage("English");
    const WordFilter& filter = *client.hub->people->wordFilter;
    // Spaces and angle brackets go, while the b between the brackets, the underscore and the
    // combining accent stay.
    EXPECT_EQ(filter.FilterText("Łu <b>c_ja\u0301 7.", true, true, 0, ""),
              "Łubc_ja\u0301"
              "7.");
    EXPECT_EQ(filter.FilterText("big ass hat", false, false, 0, "*"), "big * hat");
    // The dragon counts as two: with the a it just fits into 3, and at 2 it is left out whole
    // rather than cut in half. A limit of 0, as above, cuts nothing.
    EXPECT_EQ(filter.FilterText("a🐉b", false, false, 3, ""), "a🐉");
    EXPECT_EQ(filter.FilterText("a🐉b", false, false, 2, ""), "a");
}

}  // namespace
}  // namespace zandrel
