#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "client/app/ClientManager.h"
#include "engine/draw/Sprite.h"
#include "schema/Types.h"

namespace zandrel {

class ClientObjectNetworkHandler;
class SceneObject;
class Template;

/// Which template stands for a kind of object. They follow from the configuration: what the server's objects consist of
/// decides what the client shows of them.
class ClientPrefabManager final : public ClientManager {
public:
    explicit ClientPrefabManager(GameManager& hub);
    ~ClientPrefabManager() override;

    /// None, and an error in the log, for a kind that is not configured.
    const Template* GetPrefabFromObjectType(ObjectType type);
    const Template& GetBulletPrefab(ObjectType type);
    /// What somebody in disguise looks like: something that stands about on this map, always the same for the same one.
    SpritePtr GetDisguisePicture(const ClientObjectNetworkHandler& disguised) const;
    /// There is only one set of them; who has chosen another is told so.
    void ChangePrefabSet(const std::string& newSetName) const;

private:
    const Template& TemplateOf(ObjectType type);
    void Build(SceneObject& object, ObjectType type) const;

    std::unordered_map<int, std::unique_ptr<const Template>> templates;  // by object type
};

}  // namespace zandrel
