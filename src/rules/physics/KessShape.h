#pragma once

#include <span>
#include <vector>

#include "rules/math/KessAABB.h"
#include "rules/math/KessRayCast.h"
#include "rules/math/KessVec2.h"

namespace zandrel {

class KessBody;

enum class KessShapeType : int { Circle = 0, Polygon = 1 };

/// A piece of a body. The queries take positions relative to the body.
class KessShape {
public:
    virtual ~KessShape() = default;

    KessShapeType Type() const { return type; }
    virtual void ApplyBodyPosition(KessVec2 position, KessVec2 facing) = 0;
    virtual bool ShapeQueryPoint(KessVec2 point) const = 0;
    virtual bool ShapeQueryCircle(KessVec2 origin, float radius) const = 0;
    /// True when the swept circle hits; the result keeps the nearest hit.
    virtual bool ShapeCircleCast(const KessRayCast& ray, float radius, KessRayResult& result) const = 0;

    KessBody* body = nullptr;
    float mass = 0;
    float inertia = 0;  // for each unit of mass
    KessAABB worldSpaceAABB;

protected:
    explicit KessShape(KessShapeType shapeType) : type(shapeType) {}

private:
    const KessShapeType type;
};

class KessCircle final : public KessShape {
public:
    KessCircle() : KessShape(KessShapeType::Circle) {}

    void Initialize(KessVec2 origin, float circleRadius, float density);
    void ApplyBodyPosition(KessVec2 position, KessVec2 facing) override;
    bool ShapeQueryPoint(KessVec2 point) const override;
    bool ShapeQueryCircle(KessVec2 origin, float otherRadius) const override;
    bool ShapeCircleCast(const KessRayCast& ray, float castRadius, KessRayResult& result) const override;

    KessVec2 worldSpaceOrigin;
    KessVec2 bodySpaceOrigin;
    float radius = 0;
};

/// A convex polygon. Its vertices run clockwise, so that the normals of its edges point outward.
class KessPolygon final : public KessShape {
public:
    /// The edge's line holds the points p with normal · p = width.
    struct Axis {
        KessVec2 normal;
        float width = 0;
    };

    KessPolygon() : KessShape(KessShapeType::Polygon) {}

    /// Above 0 when the vertices run clockwise around something.
    static float AreaOf(std::span<const KessVec2> vertices);

    void Initialize(std::span<const KessVec2> vertices, float density);
    void ApplyBodyPosition(KessVec2 position, KessVec2 facing) override;
    bool ShapeQueryPoint(KessVec2 point) const override;
    bool ShapeQueryCircle(KessVec2 origin, float radius) const override;
    bool ShapeCircleCast(const KessRayCast& ray, float radius, KessRayResult& result) const override;

    std::span<const KessVec2> GetVertices() const { return worldVertices; }
    std::span<const Axis> GetAxes() const { return worldAxes; }
    std::vector<KessVec2> GetNormals() const;

private:
    bool CastAgainstVertices(const KessRayCast& ray, float radius, KessRayResult& result) const;
    bool CastAgainstEdges(const KessRayCast& ray, float radius, KessRayResult& result) const;
    bool ContainsCastOrigin(KessVec2 origin, float radius) const;

    std::vector<KessVec2> bodyVertices;
    std::vector<Axis> bodyAxes;
    std::vector<KessVec2> worldVertices;
    std::vector<Axis> worldAxes;
};

}  // namespace zandrel
