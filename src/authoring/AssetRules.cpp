/*
 * Checks that what the configuration defines has its picture and its sound among the names that
 * the caller passes in, and reports gaps to the view under the path of the entry.
 */
#include "Configuration.pb.h"

#include "authoring/Rules.h"
#include "checks/ConfigurationView.h"
#include "core/Format.h"
#include "schema/AbilitySounds.h"
#include "schema/Names.h"
#include "schema/PictureName.h"

namespace zandrel {
namespace {

using Object = ConfigurationView::Defined<::ObjectData::ObjectData>;

/// The ground is drawn from its neighbours; modes and what opens doors are never seen.
bool IsSeen(const ::ObjectData::ObjectData& object) {
    return !object.isterrain() && !object.isgamemode() && object.objecttype() != ObjectType::DOOR_SENSOR;
}

}  // namespace

void CheckPictures(const ConfigurationView& view, const std::set<std::string>& pictures) {
    const auto require = [&](const std::string& path, const std::string& picture) {
        if (!pictures.contains(picture)) view.Broken(path, "there is no picture " + picture);
    };
    for (const auto& [type, object] : view.objects) {
        if (IsSeen(*object.data)) require(object.path, ObjectPicture(*object.data));
    }
    for (const auto& [type, ability] : view.abilities)
        require(ability.path, AbilityPicture(type));
    for (const auto& [id, item] : view.items) {
        // Items with object or ability data are left to the two loops above; one with game mode
        // data is not asked for a picture.
        if (!item.data->has_objectdata() && !item.data->has_abilitydata() && !item.data->has_gamemodedata())
            require(item.path, ItemPicture(id, *item.data));
    }
}

void CheckSounds(const ConfigurationView& view, const std::set<std::string>& clips) {
    for (const auto& [type, ability] : view.abilities) {
        const std::string clip(ClipOf(type));
        // Skipped before the test for an empty clip, so INTERACT may have none.
        if (type == AbilityType::INTERACT) continue;  // what is gathered has sounds of its own
        if (clip.empty()) {
            view.Broken(ability.path, Declared(type) + " has no sound in src/schema/AbilitySounds.cpp");
        } else if (!clips.contains(clip)) {
            // The set is searched for the bare name, while the message shows the file: "dash"
            // would be looked up, and "abilities/dash.tune" named.
            view.Broken(ability.path, Format("the sound of {0} is missing: abilities/{1}.tune", Declared(type), clip));
        }
    }
}

}  // namespace zandrel
