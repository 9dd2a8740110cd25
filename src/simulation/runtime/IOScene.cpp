/*
 * Holds the objects of the scene and runs the update passes over them. Adding puts an object in
 * the main list and in the list of each pass it asks for, then registers its id. Removal takes two
 * steps: `Remove` only marks, and the start of the next pass takes the marked objects out of the
 * lists and gives them back to their pools. Thus the lists do not shrink while a pass walks them.
 */
#include "simulation/runtime/IOScene.h"

#include <algorithm>

#include "core/LoggerBase.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessVec2.h"
#include "schema/Names.h"
#include "simulation/runtime/ServerObjectPoolManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void IOScene::Add(ZandrelObject& object) {
    gameObjects.push_back(&object);
    // The three flags are read only here, so changing one later does not move the object into or
    // out of a pass.
    if (object.requiresUpdates) updatedObjects.push_back(&object);
    if (object.requiresFixedUpdates) fixedUpdatedObjects.push_back(&object);
    if (object.requiresHalfSecondUpdates) halfSecondUpdatedObjects.push_back(&object);
    // Registered before its components hear of the scene, so that they can already find the object
    // by its id.
    Register(object);
    object.OnAddedToScene();
}

void IOScene::Register(ZandrelObject& object) {
    // The first holder keeps the id. The second object stays in the lists and gets its passes, but
    // cannot be found by id and its creation is not announced.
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

// The components are told at once, while the object itself stays usable until the next sweep.
void IOScene::Remove(ZandrelObject& object) {
    object.OnRemovedFromScene();
    object.ForSelfAndAllChildren([this](ZandrelObject& removed) { MarkForDeletion(removed); });
}

void IOScene::MarkForDeletion(ZandrelObject& object) {
    // An object may be marked twice, as when a child is removed and then its parent. It must enter
    // the list only once.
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
    // A despawn may mark further objects, which wait for the next pass.
    std::vector<ZandrelObject*> marked = std::move(objectsMarkedForDeletion);
    // A moved-from vector has no guaranteed content, so it is emptied explicitly before new marks
    // arrive.
    objectsMarkedForDeletion.clear();
    // Asking thousands of objects for their mark would take longer than looking them up here.
    std::sort(marked.begin(), marked.end());
    const auto isMarked = [&](ZandrelObject* object) {
        return std::binary_search(marked.begin(), marked.end(), object);
    };
    // Marked children go with their parent.
    std::vector<ZandrelObject*> gone;
    // Keeps the order in which the objects were added, which the address-sorted list has lost; the
    // loop below needs it to despawn the newest first.
    std::copy_if(gameObjects.begin(), gameObjects.end(), std::back_inserter(gone), isMarked);
    // All lists let go of the objects before the first despawn, so none of them still points to an
    // object that is back in its pool.
    for (auto* objects : {&gameObjects, &updatedObjects, &fixedUpdatedObjects, &halfSecondUpdatedObjects})
        std::erase_if(*objects, isMarked);
    for (auto object = gone.rbegin(); object != gone.rend(); ++object) {
        Guard(zandrelManager.Log(), "Scene RemoveObjectsMarkedForDeletion()", [&] { Despawn(**object); });
        zandrelManager.MayPause();
    }
}

void IOScene::Despawn(ZandrelObject& object) {
    // Copied before the object is freed, because the steps after that still need both values.
    const std::uint16_t id = object.serverObjectID;
    const ObjectType type = object.objectType;
    ServerObjectPoolManager& pools = *zandrelManager.objectPoolManager;
    // Children end with their parent and are detached, but their pools still own them.
    std::vector<ZandrelObject*> descendants;
    if (!object.GetChildren().empty()) {
        object.ForSelfAndAllChildren([&](ZandrelObject& member) {
            if (&member != &object) descendants.push_back(&member);
        });
    }
    OPool<ZandrelObject>::Free(object);
    std::erase(zandrelManager.nonBodiedObjects, &object);
    for (ZandrelObject* child : descendants) {
        if (child->Pool) child->Pool->TakeBack(*child);
    }
    // The id may belong to another object, when this one came second under it.
    ZandrelObject** registered = zandrelManager.serverObjects.Find(id);
    // Comparing the pointer protects the other holder of a shared id: if two objects came with id
    // 7, despawning the second must not unregister the first.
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

// Only logs; the caller goes on with its change.
void IOScene::CheckNotUpdating() {
    if (isFixedUpdating) {
        zandrelManager.Log().Error("Scene CheckNotUpdating was in FixedUpdate() when modifying _gameObjects array");
    }
    if (isHalfSecondUpdating) {
        zandrelManager.Log().Error(
            "Scene CheckNotUpdating was in HalfSecondUpdate() when modifying _gameObjects array");
    }
}

// Objects that are added meanwhile are first visited in the next pass.
template <class Pass>
void IOScene::Visit(const std::vector<ZandrelObject*>& objects, const char* place, const Pass& pass) {
    if (!enabled) return;
    // The count is fixed before the walk, and indexing stays valid when an addition makes the
    // vector reallocate. If a sixth object joins during a pass over five, it waits for the next
    // one.
    const std::size_t count = objects.size();
    for (std::size_t index = 0; index < count; ++index) {
        Guard(zandrelManager.Log(), place, [&] { pass(*objects[index]); });
        zandrelManager.MayPause();
    }
}

void IOScene::FixedUpdate() {
    // Has to come before the flag is set, or the sweep would report itself as a change during the
    // pass.
    RemoveObjectsMarkedForDeletion();
    isFixedUpdating = true;
    Visit(fixedUpdatedObjects,
          "Scene caught exception in FixedUpdate():", [](ZandrelObject& object) { object.FixedUpdate(); });
    isFixedUpdating = false;
}

void IOScene::HalfSecondUpdate() {
    RemoveObjectsMarkedForDeletion();
    isHalfSecondUpdating = true;
    Visit(halfSecondUpdatedObjects,
          "Scene caught exception in HalfSecondUpdate():", [](ZandrelObject& object) { object.HalfSecondUpdate(); });
    isHalfSecondUpdating = false;
}

void IOScene::Update(float timeToCompleteLastFrame) {
    RemoveObjectsMarkedForDeletion();
    Visit(updatedObjects, "Scene caught exception in Update():", [&](ZandrelObject& object) {
        object.Update(timeToCompleteLastFrame);
    });
}

void IOScene::ResetState() {
    CheckNotUpdating();
    CleanUp();
}

// Empties the scene at once, newest object first, without calling `OnRemovedFromScene`.
void IOScene::CleanUp() {
    const std::vector<ZandrelObject*> all = std::move(gameObjects);
    for (auto* objects : {&gameObjects, &updatedObjects, &fixedUpdatedObjects, &halfSecondUpdatedObjects})
        objects->clear();
    // Pending marks can be dropped, since the objects of the scene are all despawned below.
    objectsMarkedForDeletion.clear();
    for (auto object = all.rbegin(); object != all.rend(); ++object) {
        Guard(zandrelManager.Log(), "Scene CleanUp()", [&] { Despawn(**object); });
        zandrelManager.MayPause();
    }
}

}  // namespace zandrel
