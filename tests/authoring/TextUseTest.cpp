/*
 * Checks how texts are compared with those who use them and with other languages. Code is searched
 * for keys and set against a table, which yields texts that are missing and texts that nobody
 * uses. Two tables are set against each other for their placeholders. Reading and comparing add to
 * the same Problems, so a test looks at the list once at the end.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "authoring/TextTable.h"
#include "authoring/TextUse.h"
#include "core/Files.h"

namespace zandrel {
namespace {

TEST(TextUseTest, FindsWhatIsMissingAndWhatNobodyAsksFor) {
    const TemporaryFolder folder;
    // Keys in comments or within quoted words are not asked for, and a loaded sound is no missing
    // text. A key that is put together counts by its known beginning: Errors/TooFar covers
    // Errors/TooFarAway but not Errors/TooNear, and News/ covers News/3/Title.
    WriteFile(folder.Path() / "client/Lobby.cpp",
              "Show(\"Lobby/Play\"); // like \"Lobby/Comment\"\n"
              "Show(\"Lobby/Quit\");\n"
              "Show(\"Errors/\" + std::string(\"TooFar\"));\n"
              "Show(\"Stage/\" + Capitalised(\"easy\"));\n"
              "Load(\"Sounds/click\"); Say(\"a \\\"Lobby/Quoted\\\" word\");\n"
              "Show(\"Entity/\" + NameOf(BIRD_FALCON)); Show(\"News/\" + number);\n"
              "Show(\"Errors/Lost\"); Show(title + \"Message\");\n");
    TextUse use;
    use.ReadCode(folder.Path());
    // Stands for a user outside the code. Without this, Item/Name would be listed as unused.
    use.Add("Item/Name");

    Problems problems;
    TextTable texts("English");
    texts.Read("all.txt",
               "Lobby/Play = Play\n"
               "Lobby/Old = Old\n"
               "Errors/TooFarAway = Too far\n"
               "Errors/TooNear = Too near\n"
               "Stage/Easy = Easy\n"
               "Item/Name = Sword\n"
               "Entity/BirdFalcon = Falcon\n"
               "News/3/Title = News\n"
               "Errors/Lost = Lost\n"
               "Errors/LostMessage = It is lost\n",
               problems);
    // A list of its own, so that missing texts, named by their place in the code, do not mix with
    // unused ones, named by their line in the table.
    Problems unused;
    use.CompareWith(texts, problems, unused);
    const std::string lobby = (folder.Path() / "client/Lobby.cpp").string();
    EXPECT_THAT(problems.Lines(), testing::ElementsAre(lobby + ":2: English has no text Lobby/Quit"));
    EXPECT_THAT(unused.Lines(), testing::ElementsAre("all.txt:2: nobody asks for the text Lobby/Old",
                                                     "all.txt:4: nobody asks for the text Errors/TooNear"));
}

TEST(TextTableTest, ACountedWordHasAFormForEachWayToCount) {
    Problems problems;
    TextTable english("English");
    english.Read("en.txt", "Keys = {count} {count:key|keys}\nPlayers = {count} {count:player}\n", problems);
    TextTable russian("Russian");
    // Russian counts 1 ключ, 2 ключа, 5 ключей, so the two forms of Keys are one too few, while
    // Players has its three.
    russian.Read("ru.txt", "Keys = {count} {count:ключ|ключа}\nPlayers = {count} {count:игрок|игрока|игроков}\n",
                 problems);
    TextTable japanese("Japanese");
    japanese.Read("ja.txt", "Keys = カギ{count}本\nPlayers = {number}人\n", problems);
    // English is the measure for both. The complaint about the English forms needs no comparison
    // with another language.
    russian.CompareWith(english, problems);
    japanese.CompareWith(english, problems);
    EXPECT_THAT(problems.Lines(),
                testing::UnorderedElementsAre("en.txt:2: {count} of Players needs 2 forms in English, not 1",
                                              "ru.txt:1: {count} of Keys needs 3 forms in Russian, not 2",
                                              "ja.txt:2: Players has {number}, but English has {count}"));
}

}  // namespace
}  // namespace zandrel
