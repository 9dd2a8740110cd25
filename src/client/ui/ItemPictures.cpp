/*
 * Finds the name of the drawing for a guardian, a player or an item of the catalogue. Whatever
 * involves a skin ends in GuardianDrawing, which alone decides whether the skin can be shown.
 */
#include "client/ui/ItemPictures.h"

#include "ConfigData.pb.h"

#include "client/app/GameManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/PictureName.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {

std::string GuardianDrawing(const SpriteIndex& sprites, ObjectType character, int skinID) {
    // Skin 3 gives the guardian's name followed by "-3", used only if the sprites have its "/body"
    // part. Skin 0 and below mean the usual look.
    const std::string skin = GuardianPicture(character) + "-" + std::to_string(skinID);
    return skinID > 0 && sprites.Has(skin + "/body") ? skin : GuardianPicture(character);
}

std::string DrawingOfPlayer(const GameManager& hub, int serverID) {
    const MetagameManager& roster = *hub.metagameManager;
    return GuardianDrawing(hub.scene.sprites, roster.GetObjectTypeForPlayer(serverID),
                           roster.GetSkinIDForPlayer(serverID));
}

std::string DrawingOfOwnGuardian(const GameManager& hub) {
    const ObjectType guardian = hub.desiredPlayerType;
    return GuardianDrawing(hub.scene.sprites, guardian, hub.metagameManager->GetSkinSelectedForCharacter(guardian));
}

ItemLook LookOfItem(const SpriteIndex& sprites, const ConfigurationManager& configuration, MetaID id) {
    const auto& entry = configuration.GetConfigData(id);
    if (entry.has_characterskindata()) {
        const auto& skin = entry.characterskindata();
        // A skin's entry names its guardian by catalogue ID, which has to become an object type
        // first. It counts as a figure even when the usual look stands in.
        return {GuardianDrawing(sprites, configuration.GetObjectType(skin.charactermetaid()), skin.skinid()), true};
    }
    return {ItemPicture(id, entry), configuration.IsCharacter(id)};
}

}  // namespace zandrel
