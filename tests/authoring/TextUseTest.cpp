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
    WriteFile(folder.Path() / "client/Lobby.cpp",
              "Show(\"Lobby/Play\"); // like \"Lobby/Comment\"\n"
              "Show(\"Lobby/Quit\");\n"
              "Show(\"Errors/\" + std::string(\"TooFar\"));\n"
              "Show(\"Stage/\" + Capitalised(\"easy\"));\n"
              "Load(\"Sounds/click\"); Say(\"a \\\"Lobby/Quoted\\\" word\");\n");
    TextUse use;
    use.ReadCode(folder.Path());
    use.Add("Item/Name");

    Problems problems;
    TextTable texts("English");
    texts.Read("all.txt",
               "Lobby/Play = Play\n"
               "Lobby/Old = Old\n"
               "Errors/TooFarAway = Too far\n"
               "Errors/TooNear = Too near\n"
               "Stage/Easy = Easy\n"
               "Item/Name = Sword\n",
               problems);
    Problems unused;
    use.CompareWith(texts, problems, unused);
    const std::string lobby = (folder.Path() / "client/Lobby.cpp").string();
    EXPECT_THAT(problems.Lines(), testing::ElementsAre(lobby + ":2: English has no text Lobby/Quit"));
    EXPECT_THAT(unused.Lines(), testing::ElementsAre("all.txt:2: nobody asks for the text Lobby/Old",
                                                     "all.txt:4: nobody asks for the text Errors/TooNear"));
}

}  // namespace
}  // namespace zandrel
