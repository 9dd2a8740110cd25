/*
 * Computes world placements only when they are asked for. Setters change the local values and mark
 * the object and all below it; World then calls Update, which brings the parents up to date first
 * and combines their placement with the local one. World setters convert their value into the
 * parent's space and go through the local setters. For an object with a rectangle, the anchored
 * position takes the place of the plain x and y.
 */
#include "engine/scene/Transform.h"

#include <cmath>
#include <numbers>

#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {
namespace {

float DegreesOf(Vector2 direction) {
    return std::atan2(direction.y, direction.x) * (180 / std::numbers::pi_v<float>);
}

}  // namespace

const Transform* Transform::Parent() const {
    const SceneObject* parent = object.Parent();
    return parent ? &parent->transform : nullptr;
}

void Transform::MarkChanged() {
    // Stopping here is right only as long as everything below a marked object is marked, too.
    if (changed) return;
    changed = true;
    for (const auto& child : object.Children())
        child->transform.MarkChanged();
}

void Transform::Update() const {
    const Transform* parent = Parent();
    // Updating the parent first also removes its mark. An unmarked child below a marked parent
    // would be missed by the next MarkChanged.
    if (parent) parent->World();
    Vector2 place = position.Flat();
    if (const RectTransform* rect = object.FindRect()) place = rect->Measure() + rect->anchoredPosition + rect->shift;
    world = Placement::Of(place, rotation, scale);
    worldZ = position.z;
    if (parent) {
        world = parent->world * world;
        worldZ += parent->worldZ;
    }
    changed = false;
}

Vector3 Transform::LocalPosition() const {
    const RectTransform* rect = object.FindRect();
    if (!rect) return position;
    if (const Transform* parent = Parent()) parent->World();
    // The shift counts in Update but is left out here.
    return {rect->Measure() + rect->anchoredPosition, position.z};
}

void Transform::SetLocalPosition(Vector3 newPosition) {
    if (RectTransform* rect = object.FindRect()) {
        // Adding the difference cancels the measured part: with 10 measured and 5 anchored, moving
        // from 15 to 20 makes the anchored value 10.
        rect->anchoredPosition += newPosition.Flat() - LocalPosition().Flat();
    }
    position = newPosition;
    MarkChanged();
}

void Transform::SetLocalRotation(float degrees) {
    if (rotation == degrees) return;
    rotation = degrees;
    MarkChanged();
}

void Transform::SetLocalScale(Vector2 newScale) {
    if (scale == newScale) return;
    scale = newScale;
    MarkChanged();
}

Vector3 Transform::Position() const {
    const Vector2 place = World().origin;
    return {place, worldZ};
}

float Transform::Rotation() const {
    if (!Parent()) return rotation;
    // An x axis of length 0 has no direction; a mirrored one points the other way.
    const Vector2 scaled = Scale();
    if (scaled.x != 0) return DegreesOf(scaled.x < 0 ? -World().xAxis : World().xAxis);
    return scaled.y != 0 ? DegreesOf(World().yAxis) - 90 : rotation;
}

// Multiplies the scales and ignores rotations: 3 below a parent of 2 gives 6.
Vector2 Transform::Scale() const {
    Vector2 total = scale;
    for (const Transform* parent = Parent(); parent; parent = parent->Parent())
        total = total * parent->scale;
    return total;
}

void Transform::SetPosition(Vector3 newPosition) {
    const Transform* parent = Parent();
    if (!parent) return SetLocalPosition(newPosition);
    SetLocalPosition({parent->ToLocal(newPosition.Flat()), newPosition.z - parent->Position().z});
}

void Transform::SetRotation(float degrees) {
    const Transform* parent = Parent();
    if (!parent) return SetLocalRotation(degrees);
    // Below a mirrored parent, turning goes the other way round.
    const Vector2 scaled = parent->Scale();
    const float within = degrees - parent->Rotation();
    // Mirroring on both axes is a half turn, so only a single mirrored axis flips the sign. With
    // such a parent at 30 degrees, asking for 50 sets -20.
    SetLocalRotation((scaled.x < 0) != (scaled.y < 0) ? -within : within);
}

void Transform::MoveBelow(SceneObject* newParent) {
    // Copied, because World returns a reference to the cached placement, which is computed anew
    // below the new parent.
    const Placement before = World();
    const float z = worldZ;
    const Placement oldSpace = Parent() ? Parent()->World() : Placement{};
    object.parent = newParent;
    MarkChanged();
    const Placement space = Parent() ? Parent()->World() : Placement{};
    SetPosition({before.origin, z});
    // Most parents are neither turned nor scaled; then nothing has to be computed that could be rounded.
    if (space.xAxis == oldSpace.xAxis && space.yAxis == oldSpace.yAxis) return;
    const Placement within = space.Inverse() * before;
    // A length has no sign, so the mirroring in x is taken from the old local scale.
    const float width = scale.x < 0 ? -within.xAxis.Length() : within.xAxis.Length();
    // Below a parent that is scaled to nothing, or without a width, the local values stay as they are.
    if (width == 0) return;
    SetLocalRotation(DegreesOf(within.xAxis * (width < 0 ? -1.0F : 1.0F)));
    // The determinant divided by the width gives the height with its sign. Axes (0, 2) and (-3, 0)
    // give 6 / 2 = 3, next to a width of 2 and a rotation of 90.
    SetLocalScale({width, (within.xAxis.x * within.yAxis.y - within.xAxis.y * within.yAxis.x) / width});
}

void Transform::SetRight(Vector2 direction) {
    SetRotation(DegreesOf(direction));
}

void Transform::SetUp(Vector2 direction) {
    // The y axis is 90 degrees ahead of the x axis, so (0, 1) gives a rotation of 0.
    SetRotation(DegreesOf(direction) - 90);
}

}  // namespace zandrel
