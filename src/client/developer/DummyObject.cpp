/*
 * Slides a disc along x between 3 and -3 and back; the step counts per frame, not per second, so a
 * frame that comes late shows as a jerk.
 */
#include "client/developer/DummyObject.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

const Template DummyObject::LOOK{"DummyObject", [](SceneObject& object) {
                                     object.Add<SpriteRenderer>("interface/disc").SetLayer("Interface");
                                     object.Add<DummyObject>();
                                 }};

void DummyObject::OnFrame() {
    const Vector3 place = transform.Position();
    // The sign of the step picks the comparison, so overshooting the goal by part of a step still
    // counts as arriving.
    const bool hasArrived = currentVelocity > 0 ? place.x >= currentXGoal : place.x <= currentXGoal;
    if (hasArrived) {
        currentXGoal = -currentXGoal;
        currentVelocity = -currentVelocity;
    } else {
        transform.SetPosition({place.x + currentVelocity, place.y, 0});
    }
}

}  // namespace zandrel
