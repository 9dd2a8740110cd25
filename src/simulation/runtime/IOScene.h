#pragma once

#include <cstddef>
#include <vector>

namespace zandrel {

class ZandrelManager;
class ZandrelObject;

/// The live root objects of a match. Removal is deferred: a removed object gets no further passes and goes back to its
/// pool at the start of the next pass. An exception costs only the object that raised it.
class IOScene {
public:
    explicit IOScene(ZandrelManager& manager) : zandrelManager(manager) {}

    /// Registers the object under its id and brings it into the match.
    void Add(ZandrelObject& object);
    void AddObjectImmediately(ZandrelObject& object) { Add(object); }
    void Remove(ZandrelObject& object);
    void RemoveObjectsMarkedForDeletion();

    void FixedUpdate();
    void HalfSecondUpdate();
    void Update(float timeToCompleteLastFrame);

    void ResetState();
    void CleanUp();

    std::size_t CountObjectsInScene() const { return gameObjects.size(); }
    const std::vector<ZandrelObject*>& GetObjects() const { return gameObjects; }

    bool enabled = true;
    bool Visible = false;  // for a host that draws

private:
    void Register(ZandrelObject& object);
    void MarkForDeletion(ZandrelObject& object);
    void Despawn(ZandrelObject& object);
    void CheckNotUpdating();
    template <class Pass>
    void Visit(const std::vector<ZandrelObject*>& objects, const char* place, const Pass& pass);

    ZandrelManager& zandrelManager;
    std::vector<ZandrelObject*> gameObjects;
    // Those that take part in a pass, in the same order. Most things only stand there.
    std::vector<ZandrelObject*> updatedObjects;
    std::vector<ZandrelObject*> fixedUpdatedObjects;
    std::vector<ZandrelObject*> halfSecondUpdatedObjects;
    std::vector<ZandrelObject*> objectsMarkedForDeletion;
    bool isFixedUpdating = false;
    bool isHalfSecondUpdating = false;
};

}  // namespace zandrel
