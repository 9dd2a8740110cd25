#include <google/protobuf/util/json_util.h>
#include <gtest/gtest.h>

#include "AbilityEffectData.pb.h"
#include "ObjectData.pb.h"
#include "QuestData.pb.h"
#include "Shop.pb.h"

#include "schema/ProtobufJson.h"

namespace zandrel {
namespace {

std::string Hex(const std::string& bytes) {
    std::string text;
    for (const char byte : bytes) {
        char digits[3];
        std::snprintf(digits, sizeof digits, "%02X", static_cast<unsigned char>(byte));
        text += digits;
    }
    return text;
}

// Configurations, accounts and maps of earlier versions hold these numbers.
TEST(StoredForm, NeverChanges) {
    const ::ComponentData::ComponentData component;
    const ::ObjectData::ObjectData object;
    const ::AbilityEffectData::AbilityEffectData effect;
    const ::QuestData::QuestRequirement requirement;
    const ::QuestData::QuestGroup group;
    const ::Shop::ShopCategoryData_DailyDealShopItemPicker_DailyDealData deal;
    const struct {
        const google::protobuf::Message& type;
        const char* json;
        const char* bytes;
    } cases[] = {
        {component, R"({"wallComponent": {}})", "C20100"},
        {component, R"({"aiComponent": {}})", "EA0100"},
        {component, R"({"aiGeneratorComponent": {}})", "0A00"},
        {component, R"({"playerSetEndConditionComponent": {}})", "820300"},
        {component, R"({"abilityOverTimeComponent": {"abilityType": "HEALING_TOTEM"}})", "C20202103A"},
        {component, R"({"totemComponent": {"aoeRadius": 2.5, "damage": 10, "statusEffectType": "HEALING"}})",
         "B2010C0D0000204015000020411801"},
        {component, R"({"inGameChestComponent": {"protectionTime": 3, "hasFourLoot": true}})", "52070D000040401001"},
        {object, R"({"isInGameChest": true, "isGameMode": true, "prefab": {}})", "AA0200B00201D80401"},
        {effect, R"({"phase": {}})", "5200"},
        {requirement, R"({"questRequirementOnTeam": {}})", "5200"},
        {group, R"({"requiresPaidTrack": true, "timeFrame": {"questTimeFrameDaily": {}}})", "12020A002001"},
        {deal, R"({"weight": 0.5, "mustPay": true})", "09000000000000E03F4001"},
    };
    for (const auto& [type, json, bytes] : cases) {
        const std::unique_ptr<google::protobuf::Message> message(type.New());
        ParseJson(json, *message, UnknownMembers::REFUSED);
        EXPECT_EQ(Hex(message->SerializeAsString()), bytes) << json;
    }
}

TEST(StoredForm, KeepsWhatItDoesNotKnow) {
    const std::string bytes("\x08\xA0\x8D\x06\x82\x02\x02\x08\x01", 9);  // object type 100000, and a field 32
    ::ObjectData::ObjectData object;
    ASSERT_TRUE(object.ParseFromString(bytes));
    EXPECT_EQ(object.objecttype(), 100000);
    EXPECT_EQ(object.SerializeAsString(), bytes);
}

}  // namespace
}  // namespace zandrel
