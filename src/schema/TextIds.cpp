/*
 * Builds the ids under which texts are looked up, from the kind of a thing and the wanted text;
 * item names first pick the kind by what their entry holds.
 */
#include "schema/TextIds.h"

#include "ConfigData.pb.h"

#include "core/Format.h"
#include "schema/Names.h"

namespace zandrel {

std::string CharacterTextId(ObjectType type, int skinID, std::string_view text) {
    return Format("Character/{0}/{1}/{2}", NameOf(type), skinID, text);
}

std::string AbilityTextId(AbilityType type, std::string_view text) {
    return Format("Ability/{0}/{1}", NameOf(type), text);
}

std::string ItemNameTextId(MetaID id, const ::ConfigData::ConfigData& entry) {
    // Items that are characters take the name of skin 0.
    if (entry.has_objectdata()) return CharacterTextId(entry.objectdata().objecttype(), 0, "Name");
    if (entry.has_abilitydata()) return AbilityTextId(entry.abilitydata().abilitytype(), "Name");
    // The id is asked as well, since an unlock may come with an empty entry.
    if (id == MetaID::NEW_EMOTE_UNLOCK || entry.has_emotedata()) return "Generic/Emote";
    if (id == MetaID::NEW_MARK_UNLOCK || entry.has_markdata()) return "Generic/Mark";
    if (id == MetaID::NEW_TOMBSTONE_UNLOCK || entry.has_tombstonedata()) return "Generic/Tombstone";
    if (entry.has_metadata()) return entry.metadata().namelocid();
    // Reached by an empty entry whose id is none of the three unlocks above.
    return NameOf(id) + "/Name";
}

}  // namespace zandrel
