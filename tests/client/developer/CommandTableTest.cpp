/*
 * Fills a command table with small commands whose handlers only write down what they received,
 * then feeds it typed lines. Run turns either the result or the reason for a refusal into one
 * string, so good and bad lines can be compared in the same table of cases. Offered does the same
 * for the suggestions, joined with a bar after each so that trailing spaces are visible.
 */
#include <gtest/gtest.h>

#include "client/arena/TerrainSkin.h"
#include "client/developer/CommandTable.h"
#include "core/Format.h"
#include "schema/Types.h"

namespace zandrel {
namespace {

struct CommandTableTest : testing::Test {
    CommandTableTest() {
        // Only the names of the arguments are given here. Their types come from the parameters of
        // the handler, as the refusals show with "numBots: int".
        commands.Add("SetAttackDelay", {"delay"}, "How long.", [this](float delay) { done = Format("{0}", delay); });
        commands.Add("SetBots", {"numBots"}, "How many.", [this](int bots) { done = Format("{0}", bots); });
        commands.Add("SetTerrainSkin", {"newTerrainSkin"}, "Colours.",
                     [this](TerrainSkin skin) { done = NameOf(skin); });
        commands.Add(
            "ChangeGameState", {"state", "isSudden"}, "Onwards.",
            [this](NetworkGameState state, bool isSudden) { done = Format("{0} {1}", NameOf(state), isSudden); });
        commands.Add("SetUserChatBan", {"userName", "reason"}, "Silence.",
                     [this](const std::string& name, const std::string& reason) { done = name + "/" + reason; });
        commands.Add("KillSelf", {}, "You are out.", [this] { done = "killed"; });
    }

    /// What the command did, or why it did nothing.
    std::string Run(std::string_view line) {
        // Without this, a blank line, which runs nothing and throws nothing, would return the
        // outcome of the line before it.
        done.clear();
        try {
            commands.Run(line);
        } catch (const Misuse& misuse) {
            // Only a Misuse becomes text. Any other exception leaves Run and fails the test.
            return misuse.what();
        }
        return done;
    }
    /// The whole lines that are offered, one after the other.
    std::string Offered(std::string_view line) const {
        std::string all;
        for (const CommandTable::Suggestion& each : commands.Suggest(line))
            all += each.line + "|";
        return all;
    }

    CommandTable commands;
    std::string done;
};

TEST_F(CommandTableTest, WhatIsTypedReachesTheCommandOrIsRefusedWithAReason) {
    // Names and enum values match in any case, and spaces around arguments are skipped. A last
    // text argument takes the rest of the line with its inner spaces. 99999999999 is refused
    // because it does not fit an int.
    const std::pair<const char*, const char*> cases[] = {
        {"SetAttackDelay 0.25", "0.25"},
        {"  setattackdelay   3 ", "3"},
        {"SetBots -8", "-8"},
        {"SetTerrainSkin snow", "SNOW"},
        {"ChangeGameState PLAYING true", "PLAYING true"},
        {"SetUserChatBan Mira wrote  in /capitals", "Mira/wrote  in /capitals"},
        {"KillSelf", "killed"},
        {"", ""},
        {"SetAttackDelay fast", "SetAttackDelay: delay must be a number, not \"fast\""},
        {"SetBots 1.5", "SetBots: numBots must be a whole number, not \"1.5\""},
        {"SetBots 99999999999", "SetBots: numBots must be a whole number, not \"99999999999\""},
        {"SetTerrainSkin PINK",
         "SetTerrainSkin: newTerrainSkin must be one of DEFAULT LAVA SNOW DESERT WAITING_AREA, not \"PINK\""},
        {"SetBots", "SetBots: it takes numBots: int"},
        {"SetBots 1 2", "SetBots: it takes numBots: int"},
        {"KillSelf now", "KillSelf: it takes no arguments"},
        {"SetUserChatBan Mira", "SetUserChatBan: it takes userName: string, reason: string"},
        {"Bots", "There is no command \"Bots\". Did you mean SetBots?"},
        {"Fly", "There is no command \"Fly\"."},
    };
    for (const auto& [line, outcome] : cases)
        EXPECT_EQ(Run(line), outcome) << line;
}

TEST_F(CommandTableTest, OffersWhatALineCanBecome) {
    // The space at the end is offered because an argument has to follow; KillSelf below takes none
    // and gets none.
    EXPECT_EQ(Offered("setb"), "SetBots |");
    // A match inside the name is enough: KillSelf is offered for its "Se", as DESERT is for "s" in
    // the next line.
    EXPECT_EQ(Offered("se"), "SetAttackDelay |SetBots |SetTerrainSkin |SetUserChatBan |KillSelf|");
    EXPECT_EQ(Offered("SetTerrainSkin s"), "SetTerrainSkin SNOW|SetTerrainSkin DESERT|");
    EXPECT_EQ(Offered("ChangeGameState ending"), "ChangeGameState ENDING_SCREEN |");
    EXPECT_EQ(Offered("Fly h"), "");
    // A number has no choices to offer, so the suggestion shows the name and type of the argument
    // instead.
    EXPECT_EQ(commands.Suggest("SetBots ").front().word, "numBots: int");
}

}  // namespace
}  // namespace zandrel
