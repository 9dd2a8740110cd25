/*
 * Describes one imaginary painting command and feeds it words. Complaint calls Read directly and
 * turns a Misuse into its text, while Run goes through the entry for a real program and yields its
 * exit code. Read values land in the variables that were registered, so the tests look at those
 * afterwards.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/CommandLine.h"

namespace zandrel {
namespace {

using testing::HasSubstr;

class CommandLineTest : public testing::Test {
protected:
    // The body runs after all members have their first values, so the variables bound here already
    // hold the defaults, such as 3 pages and red.
    CommandLineTest() {
        line.Argument("FOLDER", folder, "where the pictures lie");
        line.Flag("--fast", isFast, "hurries");
        line.Number("--pages", pages, 1, 8, "how many are drawn");
        // The 2 is what a bare --copies means, and 9 is the upper limit. The lower limit is 1, and
        // without the option the variable keeps its own 1.
        line.OptionalNumber("--copies", copies, 2, 9, "makes several");
        line.Text("--title", "TEXT", title, "stands above");
        line.Choice("--colour", "COLOUR", colour, {"red", "blue"}, "of the frame");
    }

    /// Why the words make no sense; empty when they do.
    std::string Complaint(const std::vector<std::string>& words) {
        try {
            line.Read(words);
            return {};
        } catch (const Misuse& misuse) {
            return misuse.what();
        }
    }

    // Puts the program's name in front, as the system does for main. Complaint leaves it out,
    // because Read expects only the words after it.
    int Run(
        std::vector<const char*> words, const std::function<void()>& job = [] {}) {
        words.insert(words.begin(), "painter");
        return line.Run(static_cast<int>(words.size()), words.data(), job);
    }

    CommandLine line{"painter draw", "Draws pictures."};
    std::string folder;
    bool isFast = false;
    int pages = 3;
    int copies = 1;
    std::string title;
    std::string colour = "red";
};

TEST_F(CommandLineTest, ReadsWordsInAnyOrder) {
    // The title is split at its first equals sign only, so the second one stays part of the value.
    EXPECT_EQ(Complaint({"draw", "--pages", "8", "--title=a = b", "here", "--fast", "--colour", "blue"}), "");
    EXPECT_EQ(folder, "here");
    EXPECT_TRUE(isFast);
    EXPECT_EQ(pages, 8);
    EXPECT_EQ(title, "a = b");
    EXPECT_EQ(colour, "blue");
}

TEST_F(CommandLineTest, SomeNumbersMayBeLeftOut) {
    // The next word is another option and not a number, so --copies takes its 2 and --fast is
    // still read as a flag.
    EXPECT_EQ(Complaint({"draw", "here", "--copies", "--fast"}), "");
    EXPECT_EQ(copies, 2);
    // The same line is read a second time. The folder counts afresh, so "here" is not taken for a
    // word too many.
    EXPECT_EQ(Complaint({"draw", "here", "--copies", "7"}), "");
    EXPECT_EQ(copies, 7);
    EXPECT_EQ(Complaint({"draw", "here", "--copies=0"}), "--copies takes a whole number from 1 to 9, not \"0\"");
}

TEST_F(CommandLineTest, WordsInBracketsMayBeLeftOut) {
    std::string link;
    // The brackets in the name are what makes the argument optional. It is registered after
    // FOLDER, so a single word always goes to the folder.
    line.Argument("[LINK]", link, "is opened");
    EXPECT_EQ(Complaint({"draw", "here"}), "");
    EXPECT_EQ(link, "");
    EXPECT_EQ(Complaint({"draw", "here", "there"}), "");
    EXPECT_EQ(link, "there");
    EXPECT_EQ(Complaint({"draw"}), "FOLDER is missing");
}

TEST_F(CommandLineTest, SaysWhatIsWrongWithAWord) {
    // Near misses matter most here: an empty value counts as none, a following option is not
    // swallowed as a title, "2x" is not read as 2, and a number too large for an int is refused
    // like one that is merely out of range.
    const struct {
        std::vector<std::string> words;
        const char* complaint;
    } cases[] = {
        {{}, "The call begins with \"painter draw\""},
        {{"here"}, "The call begins with \"painter draw\""},
        {{"draw"}, "FOLDER is missing"},
        {{"draw", "here", "there"}, "There is no use for \"there\""},
        {{"draw", "here", "--slow"}, "There is no option --slow"},
        {{"draw", "here", "--fast=yes"}, "--fast takes no value"},
        {{"draw", "here", "--title"}, "--title needs a value"},
        {{"draw", "here", "--title", ""}, "--title needs a value"},
        {{"draw", "here", "--title", "--fast"}, "--title needs a value"},
        {{"draw", "here", "--pages", "9"}, "--pages takes a whole number from 1 to 8, not \"9\""},
        {{"draw", "here", "--pages", "2x"}, "--pages takes a whole number from 1 to 8, not \"2x\""},
        {{"draw", "here", "--pages", "99999999999"}, "--pages takes a whole number from 1 to 8, not \"99999999999\""},
        {{"draw", "here", "--colour", "green"}, "--colour takes one of red, blue, not \"green\""},
    };
    for (const auto& [words, complaint] : cases)
        EXPECT_EQ(Complaint(words), complaint);
}

TEST_F(CommandLineTest, HelpNamesEverythingThatCanBeSaid) {
    // The explanations line up behind the longest option, --colour COLOUR. Its 15 characters and
    // two spaces make 17, so --pages N with 9 is followed by eight spaces. A default is printed
    // for pages and colour but not for the title, whose default is empty.
    const std::string help = line.Help();
    EXPECT_THAT(help, HasSubstr("Usage: painter draw [OPTION…] FOLDER\n\nDraws pictures.\n"));
    EXPECT_THAT(help, HasSubstr("  --pages N        how many are drawn, from 1 to 8 (default 3)\n"));
    EXPECT_THAT(help, HasSubstr("  --title TEXT     stands above\n"));
    EXPECT_THAT(help, HasSubstr("  --colour COLOUR  of the frame: red, blue (default red)\n"));
}

TEST_F(CommandLineTest, TellsSuccessFailureAndMisuseApart) {
    EXPECT_EQ(Run({"draw", "here"}), CommandLine::SUCCESS);
    EXPECT_EQ(Run({"draw", "here"}, [] { throw std::runtime_error("There is no paint"); }), CommandLine::FAILURE);
    // A job may find out for itself that the words do not fit together, and its Misuse must give
    // the same code as one from reading.
    EXPECT_EQ(Run({"draw", "here"}, [] { throw Misuse("Red and blue do not go together"); }), CommandLine::MISUSE);
    EXPECT_EQ(Run({"draw"}), CommandLine::MISUSE);
    // Help wins over the missing command word and folder, and the job must not start.
    EXPECT_EQ(Run({"--help"}, [] { FAIL() << "help was asked for"; }), CommandLine::SUCCESS);
}

}  // namespace
}  // namespace zandrel
