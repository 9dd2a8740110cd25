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
    use.CompareWith(texts, problems);
    EXPECT_THAT(problems.Lines(), testing::UnorderedElementsAre("all.txt:2: nobody asks for the text Lobby/Old",
                                                                "all.txt:4: nobody asks for the text Errors/TooNear",
                                                                (folder.Path() / "client/Lobby.cpp").string() +
                                                                    ":2: English has no text Lobby/Quit"));
}

}  // namespace
}  // namespace zandrel
