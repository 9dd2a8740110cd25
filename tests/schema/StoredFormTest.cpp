/*
 * Guards the binary form of messages that have already been stored. JSON is parsed into a message,
 * serialized, and compared with fixed bytes, so a changed field number or type shows up at once. A
 * second test makes sure that content from a newer definition survives being read and written
 * again.
 */
#include <google/protobuf/util/json_util.h>
#include <gtest/gtest.h>

#include "AbilityEffectData.pb.h"
#include "ObjectData.pb.h"
#include "QuestData.pb.h"
#include "Shop.pb.h"

#include "Hex.h"
#include "schema/ProtobufJson.h"

namespace zandrel {
namespace {

// Configurations, accounts and maps of earlier versions hold these numbers.
TEST(StoredForm, NeverChanges) {
    // These empty messages stand for their types; the loop makes new ones from them and does not
    // fill them.
    const ::ComponentData::ComponentData component;
    const ::ObjectData::ObjectData object;
    const ::AbilityEffectData::AbilityEffectData effect;
    const ::QuestData::QuestRequirement requirement;
    const ::QuestData::QuestGroup group;
    const ::Shop::ShopCategoryData_DailyDealShopItemPicker_DailyDealData deal;
    // Protobuf stores field numbers, not names. Renaming a member therefore calls for a new JSON
    // text here, while differing bytes mean that stored data would be misread. A member set to an
    // empty message still leaves its tag and a length of zero, which is enough to pin its number.
    const struct {
        const google::protobuf::Message& type;
        const char* json;
        const char* bytes;
    } cases[] = {
        {component, R"({"wallComponent": {}})", "C2 01 00"},
        {component, R"({"aiComponent": {}})", "EA 01 00"},
        {component, R"({"aiGeneratorComponent": {}})", "0A 00"},
        {component, R"({"playerSetEndConditionComponent": {}})", "82 03 00"},
        {component, R"({"abilityOverTimeComponent": {"abilityType": "HEALING_TOTEM"}})", "C2 02 02 10 3A"},
        {component, R"({"totemComponent": {"aoeRadius": 2.5, "damage": 10, "statusEffectType": "HEALING"}})",
         "B2 01 0C 0D 00 00 20 40 15 00 00 20 41 18 01"},
        {component, R"({"inGameChestComponent": {"protectionTime": 3, "hasFourLoot": true}})",
         "52 07 0D 00 00 40 40 10 01"},
        {object, R"({"isInGameChest": true, "isGameMode": true, "prefab": {}})", "AA 02 00 B0 02 01 D8 04 01"},
        {effect, R"({"phase": {}})", "52 00"},
        {requirement, R"({"questRequirementOnTeam": {}})", "52 00"},
        {group, R"({"requiresPaidTrack": true, "timeFrame": {"questTimeFrameDaily": {}}})", "12 02 0A 00 20 01"},
        {deal, R"({"weight": 0.5, "mustPay": true})", "09 00 00 00 00 00 00 E0 3F 40 01"},
    };
    for (const auto& [type, json, bytes] : cases) {
        // `New` makes an empty message of the same concrete type as `type` and leaves ownership to
        // the caller, hence the smart pointer.
        const std::unique_ptr<google::protobuf::Message> message(type.New());
        // A member name that the type no longer has throws here instead of yielding shorter bytes.
        ParseJson(json, *message, UnknownMembers::REFUSED);
        EXPECT_EQ(Hex(message->SerializeAsString()), bytes) << json;
    }
}

TEST(StoredForm, KeepsWhatItDoesNotKnow) {
    const std::string bytes("\x08\xA0\x8D\x06\x82\x02\x02\x08\x01", 9);  // object type 100000, and a field 32
    ::ObjectData::ObjectData object;
    ASSERT_TRUE(object.ParseFromString(bytes));
    // The enum has no name for this number, yet the field keeps it rather than falling back to a
    // default.
    EXPECT_EQ(object.objecttype(), 100000);
    // The undefined field is written back too, so an older program that loads and saves such an
    // object loses nothing.
    EXPECT_EQ(object.SerializeAsString(), bytes);
}

}  // namespace
}  // namespace zandrel
