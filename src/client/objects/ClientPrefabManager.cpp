#include "client/objects/ClientPrefabManager.h"

#include <algorithm>

#include "client/objects/BuildableBehavior.h"
#include "client/objects/ObjectTemplates.h"
#include "core/LoggerBase.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

/// STRONG_WALL gives "strong-wall".
std::string PictureName(ObjectType type) {
    std::string name = Declared(type);
    std::ranges::transform(name, name.begin(),
                           [](char letter) { return letter == '_' ? '-' : static_cast<char>(std::tolower(letter)); });
    return name;
}

}  // namespace

ClientPrefabManager::ClientPrefabManager(GameManager& hub) : ClientManager(hub) {}
ClientPrefabManager::~ClientPrefabManager() = default;

const Template* ClientPrefabManager::GetPrefabFromObjectType(ObjectType type, std::uint16_t /*extraBits*/) {
    if (Shared().configurationManager->FindObjectData(type)) return &TemplateOf(type);
    Log().Error("GetPrefabFromObjectType had no prefab for {0}", NameOf(type));
    return nullptr;
}

const Template& ClientPrefabManager::GetBulletPrefab(ObjectType type) {
    return TemplateOf(type);
}

const Template& ClientPrefabManager::TemplateOf(ObjectType type) {
    std::unique_ptr<const Template>& known = templates[static_cast<int>(type)];
    if (!known) {
        known =
            std::make_unique<const Template>(NameOf(type), [this, type](SceneObject& object) { Build(object, type); });
    }
    return *known;
}

void ClientPrefabManager::Build(SceneObject& object, ObjectType type) const {
    const GameData& data = *Shared().gameData;
    const std::string picture = PictureName(type);
    if (data.IsBulletType(type)) return object_templates::BuildProjectile(object, "projectiles/" + picture);
    if (data.IsPlayerType(type)) return object_templates::BuildMoving(object, "guardians/" + picture, true);
    if (data.IsAIObjectType(type)) return object_templates::BuildMoving(object, "creatures/" + picture, false);
    object_templates::BuildStanding(object, "objects/" + picture);
    object.Add<BuildableBehavior>();
}

}  // namespace zandrel
