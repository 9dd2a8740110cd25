#include "client/ui/ItemPictures.h"

#include "ConfigData.pb.h"

#include "client/objects/PictureName.h"
#include "core/KindTable.h"
#include "engine/draw/SpriteIndex.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {

namespace {

constexpr KindRow<MetaID, const char*> TOMBSTONES[] = {
    {MetaID::TOMBSTONE_WARRIOR_0, "objects/tombstone-helmet"},
    {MetaID::TOMBSTONE_SHIELD_MAIDEN_0, "objects/tombstone-helmet"},
    {MetaID::TOMBSTONE_SHIELD_MAIDEN_1, "objects/tombstone-sword"},
    {MetaID::TOMBSTONE_NINJA_0, "objects/tombstone-sword"},
    {MetaID::TOMBSTONE_ICE_PRINCESS_0, "objects/tombstone-ice"},
    {MetaID::TOMBSTONE_ARCHER_0, "objects/tombstone-wood"},
    {MetaID::TOMBSTONE_ARCHER_1, "objects/tombstone-wood"},
    {MetaID::TOMBSTONE_ROGUE_0, "objects/tombstone-wood"},
    {MetaID::TOMBSTONE_AZTEC_0, "objects/tombstone-gold"},
    {MetaID::TOMBSTONE_DURGA_0, "objects/tombstone-gold"},
};
constexpr KindTable<TOMBSTONES> TOMBSTONE_PICTURES;

}  // namespace

std::string TombstonePicture(MetaID tombstone) {
    const char* own = TOMBSTONE_PICTURES[tombstone];
    return own ? own : "objects/tombstone-stone";
}

std::string MarkPicture(const SpriteIndex& sprites, MetaID mark) {
    const std::string own = "icons/marks/" + PictureName(mark);
    return sprites.Has(own) ? own : "objects/mark";
}

std::string GuardianDrawing(const SpriteIndex& sprites, ObjectType character, int skinID) {
    const std::string skin = GuardianPicture(character) + "-" + std::to_string(skinID);
    return skinID > 0 && sprites.Has(skin + "/body") ? skin : GuardianPicture(character);
}

ItemPicture PictureOfItem(const SpriteIndex& sprites, const ConfigurationManager& configuration, MetaID id) {
    const auto& entry = configuration.GetConfigData(id);
    if (entry.has_characterskindata()) {
        const auto& skin = entry.characterskindata();
        return {GuardianDrawing(sprites, configuration.GetObjectType(skin.charactermetaid()), skin.skinid()), true};
    }
    if (configuration.IsCharacter(id)) return {GuardianPicture(configuration.GetObjectType(id)), true};
    if (entry.has_abilitydata()) return {AbilityPicture(configuration.GetAbilityType(id))};
    if (entry.has_objectdata()) return {"objects/" + PictureName(configuration.GetObjectType(id))};
    if (entry.has_emotedata()) return {EmotePicture(id)};
    if (entry.has_markdata()) return {MarkPicture(sprites, id)};
    if (entry.has_tombstonedata()) return {TombstonePicture(id)};
    return {"items/" + PictureName(id)};
}

}  // namespace zandrel
