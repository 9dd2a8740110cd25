/*
 * Checks how enum values turn into the names, text ids, icon addresses and item types that the
 * rest of the program looks up. The first test pins the spelling rule. The second builds small
 * configuration entries and derives text and type from them, showing which parts of an entry
 * outweigh others.
 */
#include <gtest/gtest.h>

#include "ConfigData.pb.h"
#include "ProgressionEvents.pb.h"
#include "QuestData.pb.h"

#include "schema/MetaIDAddress.h"
#include "schema/MetaIDType.h"
#include "schema/Names.h"
#include "schema/TextIds.h"

namespace zandrel {
namespace {

TEST(Names, FollowTheOneRule) {
    // Underscores go, and a letter stays capital at the start of a word or after a digit:
    // ICE_PRINCESS becomes IcePrincess, and 2X2 keeps its X.
    EXPECT_EQ(NameOf(ObjectType::ICE_PRINCESS), "IcePrincess");
    EXPECT_EQ(NameOf(ObjectType::DECORATION_TILE_BLOCKER_2X2), "DecorationTileBlocker2X2");
    EXPECT_EQ(NameOf(MetaID::EMOTE_WARRIOR_0_VERY_SAD), "EmoteWarrior0VerySad");
    EXPECT_EQ(NameOf(MetaID::TOMBSTONE_UNINITIALIZED_0), "TombstoneUninitialized0");
    // Numbers of a newer game
    EXPECT_EQ(NameOf(static_cast<MetaID>(28)), "28");
    // A number without a name becomes its decimal digits, so values from newer data still give a
    // usable text.
    EXPECT_EQ(NameOf(static_cast<ObjectType>(5000)), "5000");
    // Values that begin with the name of their type
    EXPECT_EQ(NameOf(::QuestData::QUEST_GOAL_TYPE_WIN_COUNT), "WinCount");
    // The prefix COUNTER_TYPE_ is cut first, and MAX_TOTAL_KEYS then follows the usual rule.
    EXPECT_EQ(NameOf(::ProgressionEvents::ProgressionEventData::COUNTER_TYPE_MAX_TOTAL_KEYS), "MaxTotalKeys");
    // Modes and states
    EXPECT_EQ(NameOf(NetworkGameMode::RED_VS_BLUE_MODE), "RED_VS_BLUE_MODE");
    // Modes keep their spelling with underscores, unlike the enums above, but a number without a
    // name still falls back to digits.
    EXPECT_EQ(NameOf(static_cast<NetworkGameState>(70)), "70");
}

TEST(Names, LeadToTheTextsAndPicturesOfAnItem) {
    using Entry = ::ConfigData::ConfigData;
    // Fills a fresh entry and returns it, so that each entry below can be a constant.
    const auto entry = [](auto fill) {
        Entry data;
        fill(data);
        return data;
    };
    const Entry guardian = entry([](Entry& data) {
        data.mutable_objectdata()->set_objecttype(ObjectType::WIZARD);
        data.mutable_objectdata()->set_isplayer(true);
        // Calling `mutable_abilitydata` is enough to mark the message as present. The entry thus
        // has both object and ability data, and must still count as a character.
        data.mutable_abilitydata();
    });
    const Entry ability =
        entry([](Entry& data) { data.mutable_abilitydata()->set_abilitytype(AbilityType::CHAIN_LIGHTNING); });
    const Entry bullet = entry([](Entry& data) { data.mutable_objectdata()->set_objecttype(ObjectType::BULLET_ICE); });
    const Entry gems = entry([](Entry& data) {
        // Left empty on purpose: its presence alone makes the entry a currency.
        data.mutable_currencydata();
        data.mutable_metadata()->set_namelocid("Currency/Gems");
    });
    const Entry mark = entry([](Entry& data) {
        data.mutable_markdata();
        // This name must lose: for mark data the expected text is Generic/Mark, while the gems
        // above do get the name from their metadata.
        data.mutable_metadata()->set_namelocid("Mark/Own");
    });
    // The bullet lacks `isPlayer`, so its type is unknown although its text lies under Character.
    // The last two entries are empty, so their texts can come from the id alone.
    const struct {
        MetaID id;
        Entry entry;
        std::string text;
        MetaIDType type;
    } cases[] = {
        {MetaID::OBJECT_WIZARD, guardian, "Character/Wizard/0/Name", MetaIDType::CHARACTER},
        {MetaID::ABILITY_CHAIN_LIGHTNING, ability, "Ability/ChainLightning/Name", MetaIDType::ABILITY},
        {MetaID::OBJECT_BULLET_ICE, bullet, "Character/BulletIce/0/Name", MetaIDType::UNKNOWN},
        {MetaID::GEMS, gems, "Currency/Gems", MetaIDType::CURRENCY},
        {MetaID::MARK_WIZARD_STAR, mark, "Generic/Mark", MetaIDType::UNKNOWN},
        {MetaID::NEW_TOMBSTONE_UNLOCK, {}, "Generic/Tombstone", MetaIDType::UNKNOWN},
        {MetaID::AD_POINTS, {}, "AdPoints/Name", MetaIDType::UNKNOWN},
    };
    for (const auto& [id, data, text, type] : cases) {
        EXPECT_EQ(ItemNameTextId(id, data), text);
        EXPECT_EQ(GetMetaIDType(data), type) << text;
    }
    // The address needs no entry: it is the name of the id, by the rule of the first test, with
    // /Icon after it.
    EXPECT_EQ(MetaIDAddress::GetIcon(MetaID::MARK_THOWABLE_BOMB_ARC), "MarkThowableBombArc/Icon");
}

}  // namespace
}  // namespace zandrel
