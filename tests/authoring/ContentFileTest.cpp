/*
 * Compiles a small example of the game's content and reads the result back as the game would.
 * SetUp does the whole run, from the sources to the parsed configuration, and tests call it again
 * after they have changed a source. The output lies in a folder inside the sources, and later runs
 * write over it. The last test starts the compiler as a program of its own and looks at its exit
 * codes.
 */
#include <cstdlib>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/wait.h>

#include "Configuration.pb.h"

#include "ExampleContent.h"
#include "protocol/ByteBuffer.h"
#include "protocol/CastleTemplate.h"

namespace zandrel {
namespace {

/// The files that the game would read.
class ContentFileTest : public testing::Test {
protected:
    // Parsing replaces the former configuration, so references into it must be fetched again after
    // a second call. The ASSERT leaves only this function, not a test that has called it.
    void SetUp() override {
        Problems problems;
        ContentSources::Read(content.folder, ExampleContent::GAME_VERSION, problems).Write(content.folder / "out");
        ASSERT_TRUE(configuration.ParseFromString(content.Text("out/GameData/Configuration.bytes")));
    }

    const ::ObjectData::ObjectData& Rogue() const { return configuration.configdatas(0).objectdata(); }

    const ExampleContent content;
    ::Configuration::Configuration configuration;
};

TEST_F(ContentFileTest, AnEntryStartsFromItsTemplateAndWinsOverIt) {
    const auto& item = configuration.configdatas(0);
    EXPECT_EQ(item.metaid(), ::MetaID::OBJECT_ROGUE);
    EXPECT_EQ(item.enabledata().mode(), ::EnableMode::ALWAYS);
    EXPECT_TRUE(Rogue().isplayer());
    EXPECT_TRUE(Rogue().shouldupdatestatistics());  // from the template of the template
    EXPECT_FALSE(Rogue().isdamageable()) << "a written false wins too";
}

TEST_F(ContentFileTest, StatisticsAndComponentsAreChangedInTheirPlaces) {
    // Merging messages the usual way appends to repeated fields. The counts show that components
    // and statistics from the template are changed where they stand and do not appear twice.
    ASSERT_EQ(Rogue().components_size(), 2);
    const auto& body = Rogue().components(0).physicscomponent().roundbody();
    EXPECT_FLOAT_EQ(body.radius(), 0.3F);
    EXPECT_FLOAT_EQ(body.maxspeed(), -1);
    EXPECT_TRUE(Rogue().components(1).has_playercomponent());
    EXPECT_EQ(Rogue().stats_size(), 16);
    EXPECT_EQ(Rogue().stats(0).type(), ::Statistics::HEALTH);
    EXPECT_FLOAT_EQ(Rogue().stats(0).value(), 80);
}

TEST_F(ContentFileTest, TheItemsNameIsFilledIn) {
    EXPECT_EQ(configuration.configdatas(2).metadata().largeiconaddress(), "SkinRogue1/Icon");
    // Every {item} in the text is filled in, not just the first, so the name appears twice in the
    // result.
    content.Replace("configuration/2-rogue.textproto", "{item}/Icon", "{item}/{item}Icon");
    SetUp();
    EXPECT_EQ(configuration.configdatas(2).metadata().largeiconaddress(), "SkinRogue1/SkinRogue1Icon");
}

TEST_F(ContentFileTest, SeasonsComeAgainLater) {
    const std::string seasons = "configuration/6-seasons.textproto";
    // Three rounds, 30 days apart, with {n} counting from 1. The third begins 60 days after the
    // first: from 2026-03-01 that is 2026-04-30.
    content.Replace(seasons, "eventDatas {", "repeat { days: 30 times: 3 }\neventDatas {");
    content.Replace(seasons, "id: \"spring\"", "id: \"spring{n}\"");
    // The quest group refers to its event by id, so the reference must count along, or it would
    // lead to no event.
    content.Replace(seasons, "eventID: \"spring\"", "eventID: \"spring{n}\"");
    content.Replace(seasons, "id: \"season\"", "id: \"season{n}\"");
    content.Replace(seasons, "id: \"strike\"", "id: \"strike{n}\"");
    SetUp();
    ASSERT_EQ(configuration.eventdatas_size(), 3);
    EXPECT_EQ(configuration.eventdatas(0).id(), "spring1");
    EXPECT_EQ(configuration.eventdatas(2).startdate(), "2026-04-30 00:00:00");
    EXPECT_EQ(configuration.questgroups(2).timeframe().questtimeframeseason().eventid(), "spring3");
    EXPECT_EQ(configuration.questgroups(2).quests(0).id(), "strike3");
}

TEST_F(ContentFileTest, TheHashFollowsTheContent) {
    const auto first = configuration.hash32();
    EXPECT_NE(first, 0U);
    content.Replace("configuration/2-rogue.textproto", "value: 80", "value: 81");
    SetUp();
    EXPECT_NE(configuration.hash32(), first);
    // Back to the first value, so the hash must be the first one again: it may depend neither on
    // the time nor on the number of runs.
    content.Replace("configuration/2-rogue.textproto", "value: 81", "value: 80");
    SetUp();
    EXPECT_EQ(configuration.hash32(), first);
}

TEST_F(ContentFileTest, AMapIsATemplateOfTheGame) {
    const std::string bytes = content.Text("out/CastleTemplates/Yard.bytes");
    ByteBuffer buffer = ByteBuffer::Wrap(std::span(reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()));
    const auto map = CastleTemplate::ReadFrom(buffer, 0);
    EXPECT_EQ(map.width, 5);
    EXPECT_EQ(map.height, 7);
    ASSERT_EQ(map.castleObjects.size(), 10U);
    // In a map of 5 by 7, with coordinates counted from the middle, x goes from -2 to 2 and y from
    // -3 to 3, so the first object stands in a corner.
    EXPECT_EQ(map.castleObjects[0].x, -2);
    EXPECT_EQ(map.castleObjects[0].y, 3);
    EXPECT_EQ(map.castleObjects[0].objectType, ObjectType::TREE);
}

TEST_F(ContentFileTest, TextsAndNamesHaveTheFormThatTheGameReads) {
    EXPECT_THAT(content.Text("out/Texts/English.txt"), testing::HasSubstr("Skin/Rogue1 = The other rogue\n"));
    // Unlike {item}, {count} stays as it is, for the game to fill in.
    EXPECT_THAT(content.Text("out/Texts/German.txt"), testing::HasSubstr("Lobby/Keys = Du hast {count} Schlüssel\n"));
    EXPECT_EQ(content.Text("out/GameData/botnames.txt"), "Ada\nBo");  // a line break at the end would be one more name
    EXPECT_EQ(content.Text("out/GameData/royale_training.txt"), content.Text("modes/royale_training.txt"));
}

TEST_F(ContentFileTest, WhatTheContentLacksNowIsNotFoundAnyMore) {
    // The first run has already written royale_training.txt. The second removes it, since its
    // source is gone, but leaves a file that did not come from the content.
    WriteFile(content.folder / "out/GameData/BuildVersion.txt", "of somebody else");
    std::filesystem::remove(content.folder / "modes/royale_training.txt");
    SetUp();
    EXPECT_FALSE(std::filesystem::exists(content.folder / "out/GameData/royale_training.txt"));
    EXPECT_EQ(content.Text("out/GameData/BuildVersion.txt"), "of somebody else");
}

TEST(ContentCompilerTest, TellsSuccessBrokenRulesAndMisuseApart) {
    const ExampleContent content;
    // std::system gives a wait status, from which WEXITSTATUS takes the exit code. The command
    // goes through a shell without quotes, so the folder's path must not contain blanks.
    const auto run = [&](const std::string& arguments) {
        const std::string command = BUILD_FOLDER "/bin/content-compiler " + arguments + " >/dev/null 2>&1";
        return WEXITSTATUS(std::system(command.c_str()));
    };
    const std::string folder = content.folder.string();
    EXPECT_EQ(run("--check " + folder), 0);
    EXPECT_EQ(run("--png " + folder + "/yard.png --map Yard " + folder), 0);
    // There is no map of this name. That counts like broken content and gives 1, while 2 is for a
    // command line that makes no sense, such as a check without a folder or with an output.
    EXPECT_EQ(run("--png " + folder + "/yard.png --map Field " + folder), 1);
    EXPECT_EQ(run("--check " + folder + "/nowhere"), 1);
    EXPECT_EQ(run("--check"), 2);
    EXPECT_EQ(run("--check --output " + folder + " " + folder), 2);
    // One changed character in the map turns the same command from 0 to 1.
    content.Replace("maps/Yard.map", "T.r.d", "T.x.d");
    EXPECT_EQ(run("--check " + folder), 1);
}

}  // namespace
}  // namespace zandrel
