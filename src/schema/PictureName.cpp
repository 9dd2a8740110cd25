/*
 * Chooses the folder and name of a picture from the records of an object or catalogue entry.
 */
#include "schema/PictureName.h"

#include "ConfigData.pb.h"

namespace zandrel {

std::string ObjectPicture(const ::ObjectData::ObjectData& object) {
    // The first match decides, so a bullet goes to projectiles whatever its other flags.
    const char* folder = object.isbullet()   ? "projectiles/"
                         : object.isplayer() ? "guardians/"
                         : object.isai()     ? "creatures/"
                                             : "objects/";
    return folder + PictureName(object.objecttype());
}

std::string ItemPicture(MetaID id, const ::ConfigData::ConfigData& entry) {
    if (entry.has_objectdata()) return ObjectPicture(entry.objectdata());
    if (entry.has_abilitydata()) return AbilityPicture(entry.abilitydata().abilitytype());
    if (entry.has_emotedata()) return "emotes/" + PictureName(id);
    if (!entry.has_characterskindata()) return "items/" + PictureName(id);
    constexpr std::string_view BEFORE_CHARACTERS = "object-";
    const auto& skin = entry.characterskindata();
    // Swaps the prefix for the folder and adds the skin: "object-ninja" with skin 2 gives
    // "guardians/ninja-2". The character's picture name has to start with that prefix.
    return "guardians/" + PictureName(static_cast<MetaID>(skin.charactermetaid())).substr(BEFORE_CHARACTERS.size()) +
           "-" + std::to_string(skin.skinid());
}

}  // namespace zandrel
