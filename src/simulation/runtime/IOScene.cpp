#include "simulation/runtime/IOScene.h"

#include <algorithm>

#include "core/LoggerBase.h"
#include "schema/Names.h"
#include "simulation/physics/KessVec2.h"
#include "simulation/rules/SharedGameManager.h"
#include "simulation/runtime/ServerObjectPoolManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void IOScene::Add(ZandrelObject& object) {
    gameObjects.push_back(&object);
    Register(object);
    object.OnAddedToScene();
}

void IOScene::Register(ZandrelObject& object) {
    if (zandrelManager.serverObjects.Contains(object.serverObjectID)) {
        zandrelManager.Log().Error(
            "Scene trying to add an object with a serverObjectID that already exists. Type: {0} Key: {1}",
            NameOf(object.objectType), object.serverObjectID);
        return;
    }
    zandrelManager.serverObjects.Set(object.serverObjectID, &object);
    zandrelManager.sharedGameManager->NotifyOfObjectCreation(object.serverObjectID, object.transform.position,
                                                             object.objectType);
}

void IOScene::Remove(ZandrelObject& object) {
    object.OnRemovedFromScene();
    object.ForSelfAndAllChildren([this](ZandrelObject& removed) { MarkForDeletion(removed); });
}

void IOScene::MarkForDeletion(ZandrelObject& object) {
    if (object.markedForDeletion) {
        zandrelManager.Log().Warn(
            "Scene V3Remove trying to remove object already marked for deletion. id: {0} type: {1} "
            "transform.position: {2}",
            object.serverObjectID, NameOf(object.objectType), object.transform.position.ToString());
        return;
    }
    object.markedForDeletion = true;
    objectsMarkedForDeletion.push_back(&object);
}

void IOScene::RemoveObjectsMarkedForDeletion() {
    if (objectsMarkedForDeletion.empty()) return;
    CheckNotUpdating();
    // Marked children go with their parent. A despawn may mark further objects, which wait for the next pass.
    objectsMarkedForDeletion.clear();
    std::vector<ZandrelObject*> gone;
    for (ZandrelObject* object : gameObjects) {
        if (object->markedForDeletion) gone.push_back(object);
    }
    std::erase_if(gameObjects, [](const ZandrelObject* object) { return object->markedForDeletion; });
    for (auto object = gone.rbegin(); object != gone.rend(); ++object) {
        Guard(zandrelManager.Log(), "Scene RemoveObjectsMarkedForDeletion()", [&] { Despawn(**object); });
    }
}

void IOScene::Despawn(ZandrelObject& object) {
    const std::uint16_t id = object.serverObjectID;
    const ObjectType type = object.objectType;
    ServerObjectPoolManager& pools = *zandrelManager.objectPoolManager;
    if (auto* pool = pools.GetPool(type)) pool->Despawn(object);
    std::erase(zandrelManager.nonBodiedObjects, &object);
    // The id may belong to another object, when this one came second under it.
    ZandrelObject** registered = zandrelManager.serverObjects.Find(id);
    if (registered && *registered == &object) {
        zandrelManager.serverObjects.Erase(id);
    } else {
        zandrelManager.Log().Warn(
            "Scene RemoveGameObject trying to remove gameobject of type: {0} with id: {1} it is not present in "
            "serverObjects.",
            NameOf(type), id);
    }
    pools.CheckPoolCount(type);
}

void IOScene::CheckNotUpdating() {
    if (isFixedUpdating) {
        zandrelManager.Log().Error("Scene CheckNotUpdating was in FixedUpdate() when modifying _gameObjects array");
    }
    if (isHalfSecondUpdating) {
        zandrelManager.Log().Error(
            "Scene CheckNotUpdating was in HalfSecondUpdate() when modifying _gameObjects array");
    }
}

// In each pass, objects that are added meanwhile are first visited in the next one.

void IOScene::FixedUpdate() {
    RemoveObjectsMarkedForDeletion();
    if (!enabled) return;
    isFixedUpdating = true;
    const std::size_t count = gameObjects.size();
    for (std::size_t index = 0; index < count; ++index) {
        ZandrelObject& object = *gameObjects[index];
        if (!object.requiresFixedUpdates) continue;
        Guard(zandrelManager.Log(), "Scene caught exception in FixedUpdate():", [&] { object.FixedUpdate(); });
    }
    isFixedUpdating = false;
}

void IOScene::HalfSecondUpdate() {
    RemoveObjectsMarkedForDeletion();
    if (!enabled) return;
    isHalfSecondUpdating = true;
    const std::size_t count = gameObjects.size();
    for (std::size_t index = 0; index < count; ++index) {
        ZandrelObject& object = *gameObjects[index];
        if (!object.requiresHalfSecondUpdates) continue;
        Guard(zandrelManager.Log(),
              "Scene caught exception in HalfSecondUpdate():", [&] { object.HalfSecondUpdate(); });
    }
    isHalfSecondUpdating = false;
}

void IOScene::Update(float timeToCompleteLastFrame) {
    RemoveObjectsMarkedForDeletion();
    if (!enabled) return;
    const std::size_t count = gameObjects.size();
    for (std::size_t index = 0; index < count; ++index) {
        ZandrelObject& object = *gameObjects[index];
        if (!object.requiresUpdates) continue;
        Guard(zandrelManager.Log(),
              "Scene caught exception in Update():", [&] { object.Update(timeToCompleteLastFrame); });
    }
}

void IOScene::ResetState() {
    CheckNotUpdating();
    CleanUp();
}

void IOScene::CleanUp() {
    const std::vector<ZandrelObject*> all = std::move(gameObjects);
    gameObjects.clear();
    objectsMarkedForDeletion.clear();
    for (auto object = all.rbegin(); object != all.rend(); ++object) {
        Guard(zandrelManager.Log(), "Scene CleanUp()", [&] { Despawn(**object); });
    }
}

}  // namespace zandrel
