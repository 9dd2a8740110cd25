#include "client/ui/ItemPictures.h"

#include "ConfigData.pb.h"

#include "client/objects/PictureName.h"
#include "engine/draw/SpriteIndex.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {

std::string GuardianDrawing(const SpriteIndex& sprites, ObjectType character, int skinID) {
    const std::string skin = GuardianPicture(character) + "-" + std::to_string(skinID);
    return skinID > 0 && sprites.Has(skin + "/body") ? skin : GuardianPicture(character);
}

ItemLook LookOfItem(const SpriteIndex& sprites, const ConfigurationManager& configuration, MetaID id) {
    const auto& entry = configuration.GetConfigData(id);
    if (entry.has_characterskindata()) {
        const auto& skin = entry.characterskindata();
        return {GuardianDrawing(sprites, configuration.GetObjectType(skin.charactermetaid()), skin.skinid()), true};
    }
    return {ItemPicture(id, entry), configuration.IsCharacter(id)};
}

}  // namespace zandrel
