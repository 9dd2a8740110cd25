#pragma once

#include "engine/scene/Placement.h"
#include "engine/scene/Vector3.h"

namespace zandrel {

class RectTransform;
class SceneObject;

/// Where an object is: position, rotation about z in degrees (anticlockwise) and scale, within its parent ("local") and
/// in the world.
class Transform {
public:
    explicit Transform(SceneObject& owner) : object(owner) {}
    Transform(const Transform&) = delete;
    Transform& operator=(const Transform&) = delete;

    Vector3 LocalPosition() const;
    float LocalRotation() const { return rotation; }
    Vector2 LocalScale() const { return scale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(float degrees);
    void SetLocalScale(Vector2 scale);
    void SetLocalScale(float scale) { SetLocalScale({scale, scale}); }

    Vector3 Position() const;
    float Rotation() const;
    /// As far as it can be told below parents that are turned and scaled unevenly.
    Vector2 Scale() const;
    void SetPosition(Vector3 position);
    void SetRotation(float degrees);

    /// Where the object's own x axis and y axis point in the world, with length 1.
    Vector2 Right() const { return World().xAxis.Normalized(); }
    Vector2 Up() const { return World().yAxis.Normalized(); }
    void SetRight(Vector2 direction);
    void SetUp(Vector2 direction);

    Vector2 ToWorld(Vector2 local) const { return World() * local; }
    Vector2 ToLocal(Vector2 world) const { return World().Inverse() * world; }
    const Placement& World() const {
        if (changed) Update();
        return world;
    }

private:
    friend class RectTransform;
    friend class Scene;
    friend class SceneObject;

    /// Everything below is placed anew when it is next asked for.
    void MarkChanged();
    void Update() const;
    const Transform* Parent() const;
    /// Gives the object a new parent, or none, without moving it in the world.
    void MoveBelow(SceneObject* newParent);

    SceneObject& object;
    Vector3 position;
    float rotation = 0;
    Vector2 scale{1, 1};

    // Computed when asked for. As long as an object is marked, all below it are marked as well.
    mutable Placement world;
    mutable float worldZ = 0;
    mutable bool changed = true;
};

}  // namespace zandrel
