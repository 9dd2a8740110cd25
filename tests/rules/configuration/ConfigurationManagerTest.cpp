/*
 * Checks how a ConfigurationManager is built from a serialized configuration and what its lookups
 * answer. The tests describe a configuration as JSON or start from SmallConfiguration, and Load
 * turns either into the bytes that the constructor expects. The lookups follow a pattern that
 * callers rely on: some answer an empty record for what is missing, others a null result, and
 * event data throws. The last test covers game mode states, which may change single fields of a
 * shared definition without touching it.
 */
#include <gtest/gtest.h>
#include <stdexcept>

#include "Configuration.pb.h"

#include "RecordingLogger.h"
#include "SmallConfiguration.h"
#include "rules/configuration/ConfigurationManager.h"
#include "schema/ProtobufJson.h"

namespace zandrel {
namespace {

class ConfigurationManagerTest : public testing::Test {
protected:
    ConfigurationManager Load(const std::string& json) {
        ::Configuration::Configuration configuration;
        // Unknown members are refused, so a misspelt field in a test's JSON fails at once instead
        // of being dropped silently.
        ParseJson(json, configuration, UnknownMembers::REFUSED);
        return Load(configuration);
    }
    ConfigurationManager Load(const ::Configuration::Configuration& configuration) {
        // Goes through the serialized form because the constructor takes bytes. Each test thereby
        // covers the parsing as well.
        return ConfigurationManager(configuration.SerializeAsString());
    }

    // Reduces the entries to their IDs in the given order, so that the tests compare the order
    // too.
    static std::vector<MetaID> Ids(const ConfigurationManager::Entries& entries) {
        std::vector<MetaID> ids;
        for (const auto* entry : entries)
            ids.push_back(entry->metaid());
        return ids;
    }

    RecordingLogger log;
};

TEST_F(ConfigurationManagerTest, RefusesWhatItCannotLookUp) {
    // Text that is no serialized configuration must throw, and not leave an empty manager behind.
    EXPECT_THROW(ConfigurationManager("no configuration"), std::invalid_argument);
    ::Configuration::Configuration configuration = SmallConfiguration();
    EXPECT_NO_THROW(Load(configuration));
    // The small configuration already defines the wall. A second definition would make the lookup
    // by type ambiguous, so the whole configuration is refused.
    configuration.add_objectdatas()->set_objecttype(ObjectType::WALL);
    EXPECT_THROW(Load(configuration), std::invalid_argument);
}

TEST_F(ConfigurationManagerTest, FindsEachThingByItemObjectAndAbility) {
    ::Configuration::Configuration configuration = SmallConfiguration();
    // Gets object data but no entry among the config data, for the case at the end of the test.
    configuration.add_objectdatas()->set_objecttype(ObjectType::PORTAL);
    const ConfigurationManager manager = Load(configuration);

    // WALL names both an object and an ability. The enum type of the argument picks the lookup,
    // and the two lead to different items.
    EXPECT_EQ(manager.GetMetaID(ObjectType::WALL), MetaID::OBJECT_WALL);
    EXPECT_EQ(manager.GetMetaID(AbilityType::WALL), MetaID::ABILITY_WALL);
    EXPECT_EQ(manager.GetObjectType(MetaID::OBJECT_WALL), ObjectType::WALL);
    EXPECT_EQ(manager.GetAbilityType(MetaID::ABILITY_WALL), AbilityType::WALL);
    EXPECT_EQ(manager.GetAbilityTypeForObjectType(ObjectType::BULLET_FIRE), AbilityType::BULLET_FIRE);
    EXPECT_TRUE(manager.IsCharacter(MetaID::OBJECT_WIZARD));
    EXPECT_FALSE(manager.IsCharacter(MetaID::OBJECT_WALL));

    // Defined, but no item of the catalogue.
    EXPECT_TRUE(manager.FindObjectData(ObjectType::PORTAL));
    EXPECT_EQ(manager.GetMetaID(ObjectType::PORTAL), MetaID::UNINITIALIZED);
}

TEST_F(ConfigurationManagerTest, AnswersEmptyRecordsForWhatIsMissing) {
    const ConfigurationManager manager = Load("{}");
    // The Get lookups hand out a reference even when nothing is found. Callers that must tell a
    // missing record from an empty one need the Find lookups below.
    EXPECT_EQ(manager.GetConfigData(MetaID::OBJECT_WALL).metaid(), MetaID::UNINITIALIZED);
    EXPECT_FALSE(manager.GetObjectData(ObjectType::WALL).isbuilt());
    EXPECT_FALSE(manager.FindConfigData(MetaID::OBJECT_WALL));
    EXPECT_FALSE(manager.FindObjectData(ObjectType::WALL));
    // A number outside the enum must be answered like a missing ability and not be used as an
    // index.
    EXPECT_EQ(manager.GetAbilityData(static_cast<AbilityType>(-7)).useeffects_size(), 0);
    EXPECT_EQ(manager.GetAbilityTypeForObjectType(ObjectType::WALL), AbilityType::UNINITIALIZED);
    EXPECT_FALSE(manager.IsFlagEnabled(ConfigurationManager::Flag::ENABLE_CHAT));
    EXPECT_FALSE(manager.IsRewardedAdsEnabled());
    EXPECT_FALSE(manager.IsSkinValid(ObjectType::WIZARD, 0));
    EXPECT_FALSE(manager.GetShopItemData("sword"));
    EXPECT_FALSE(manager.GetMapFilenameByID("easy"));
    EXPECT_FALSE(manager.TryGetPlayerMarks());
    // Event data is the exception: there is no empty record for it, so a caller has to expect the
    // throw.
    EXPECT_THROW(manager.GetEventData("medalRoad"), std::out_of_range);
}

TEST_F(ConfigurationManagerTest, GroupsFeelingsAndTombstonesByCharacter) {
    const ConfigurationManager manager = Load(R"({"configDatas": [
        {"metaID": 1001, "tombstoneData": {"isDefaultTombstone": true}},
        {"metaID": 1002, "tombstoneData": {}},
        {"metaID": 1003, "tombstoneData": {"characterMetaID": "OBJECT_WIZARD", "isDefaultTombstone": true}},
        {"metaID": 1004, "tombstoneData": {"characterMetaID": "OBJECT_WIZARD"}},
        {"metaID": 1005, "tombstoneData": {"characterMetaID": "OBJECT_ROGUE"}},
        {"metaID": 1006, "emoteData": {"characterMetaID": "OBJECT_WIZARD"}},
        {"metaID": 1007, "emoteData": {"isDefaultEmote": true}},
        {"metaID": 1008, "emoteData": {}}]})");
    const auto ids = [](std::initializer_list<int> numbers) {
        std::vector<MetaID> list;
        for (const int number : numbers)
            list.push_back(static_cast<MetaID>(number));
        return list;
    };
    // The wizard gets its own tombstones, 1004 and 1003, ahead of those that name no character,
    // 1002 and 1001. The rogue's 1005 stays out. A character without tombstones of its own gets
    // the last two only.
    EXPECT_EQ(Ids(manager.GetTombstones(MetaID::OBJECT_WIZARD)), ids({1004, 1003, 1002, 1001}));
    EXPECT_EQ(Ids(manager.GetTombstones(MetaID::OBJECT_WARRIOR)), ids({1002, 1001}));
    // The default emote 1007 comes first, then the character's own. 1008 names no character but is
    // no default either, so it is missing here and appears only among the player emotes.
    EXPECT_EQ(Ids(manager.GetGuardianAndDefaultEmotes(MetaID::OBJECT_WIZARD)), ids({1007, 1006}));
    EXPECT_EQ(Ids(manager.GetGuardianAndDefaultEmotes(MetaID::OBJECT_ROGUE)), ids({1007}));
    EXPECT_EQ(Ids(manager.GetPlayerEmotes()), ids({1007, 1008}));
}

TEST_F(ConfigurationManagerTest, ASkinIsValidWhileItIsOffered) {
    const ConfigurationManager manager = Load(R"({"requiredGameVersion": 130, "configDatas": [
        {"metaID": "OBJECT_WIZARD", "objectData": {"objectType": "WIZARD", "isPlayer": true}},
        {"metaID": "SKIN_WIZARD_1", "characterSkinData": {"characterMetaID": "OBJECT_WIZARD", "skinID": 1},
         "enableData": {"mode": "ALWAYS"}},
        {"metaID": 1002, "characterSkinData": {"characterMetaID": "OBJECT_WIZARD", "skinID": 2},
         "enableData": {"mode": "ALWAYS", "requiredVersion": 131}}]})");
    // The configuration asks for game version 130, so skin 1 is offered while skin 2, which
    // requires 131, is not. Skin 3 does not exist, and the rogue has no skins at all.
    EXPECT_TRUE(manager.IsSkinValid(ObjectType::WIZARD, 1));
    EXPECT_FALSE(manager.IsSkinValid(ObjectType::WIZARD, 2));
    EXPECT_FALSE(manager.IsSkinValid(ObjectType::WIZARD, 3));
    EXPECT_FALSE(manager.IsSkinValid(ObjectType::ROGUE, 1));
    // The plain lookup ignores whether a skin is offered. It finds skin 2 although that is not
    // valid yet.
    EXPECT_EQ(manager.GetMetaIDForSkin(MetaID::OBJECT_WIZARD, 2), static_cast<MetaID>(1002));
}

TEST_F(ConfigurationManagerTest, AStateChangesACopyOfItsDefinition) {
    const ConfigurationManager manager = Load(R"({"objectDatas": [
        {"objectType": "GAME_STATE_ROYALE_PLAYING", "isGameMode": true, "gameStateData": {"isWaitingGame": true}}]})");
    // The state ends with this function, so the definition that is returned must not depend on it.
    const auto definitionFor = [&](const char* json) {
        ::ComponentData::GameModeComponentData_GameModeState state;
        ParseJson(json, state, UnknownMembers::REFUSED);
        return manager.GetGameModeStateObjectData(state);
    };
    const auto& shared = manager.GetObjectData(ObjectType::GAME_STATE_ROYALE_PLAYING);
    // Without overrides no copy is made: the address is that of the shared definition.
    EXPECT_EQ(definitionFor(R"({"objectType": "GAME_STATE_ROYALE_PLAYING"})").get(), &shared);

    // The path picks one field, and the JSON describes the message around that field. An empty
    // object therefore resets isWaitingGame to false, while the second override sets its field to
    // true. What no path names, such as isGameMode, comes over from the original.
    const auto changed = definitionFor(R"({"objectType": "GAME_STATE_ROYALE_PLAYING", "objectDataOverrides": [
        {"path": "gameStateData/isWaitingGame", "json": "{}"},
        {"path": "gameStateData/shouldPlayersBeKilled", "json": "{\"shouldPlayersBeKilled\": true}"}]})");
    EXPECT_TRUE(changed->isgamemode());
    EXPECT_FALSE(changed->gamestatedata().iswaitinggame());
    EXPECT_TRUE(changed->gamestatedata().shouldplayersbekilled());
    // The shared definition serves other states as well, so both of its values must have survived
    // the overrides.
    EXPECT_TRUE(shared.gamestatedata().iswaitinggame());
    EXPECT_FALSE(shared.gamestatedata().shouldplayersbekilled());

    // Gives the text of the error, or an empty string if nothing was thrown, which then fails the
    // comparison.
    const auto errorOf = [&](const char* json) -> std::string {
        try {
            definitionFor(json);
        } catch (const std::exception& error) {
            return error.what();
        }
        return {};
    };
    EXPECT_EQ(errorOf(R"({"objectType": "WALL"})"), "ObjectType : Wall did not have an ObjectData");
    // The object type is known here, so the error concerns the path. It names the game state, the
    // field and the message that was searched, so that the faulty entry can be found.
    EXPECT_EQ(errorOf(R"({"gameState": "PLAYING", "objectType": "GAME_STATE_ROYALE_PLAYING",
                          "objectDataOverrides": [{"path": "nothing", "json": "{}"}]})"),
              "GameState: PLAYING Error: Invalid path. Could not find field: nothing on message: "
              "ObjectData.ObjectData");
}

}  // namespace
}  // namespace zandrel
