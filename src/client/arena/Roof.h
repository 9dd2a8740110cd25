#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "client/arena/Building.h"
#include "client/arena/TerrainSkin.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

/// Covers a building. It hangs a cell higher than the floor, so that the front wall and its door show.
class Roof final : public Drawable {
public:
    Roof(const Building& covered, TerrainSkin skin);

    float alpha = 1;

    Rectangle Bounds() const override { return bounds; }
    void Draw(QuadList& quads) const override;

private:
    bool Covers(Vector2i cell) const;
    void DrawEdges(QuadList& quads, Vector2i cell) const;

    std::vector<Vector2i> cells;
    Rectangle bounds;
    SpritePtr shingles;
};

/// Takes the roof of its object away while the player sees into the building.
class RoofFader final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::LIGHTING + 1;

    explicit RoofFader(const Building& covered) : floor(covered.floor) {}

    void OnCreated() override { roof = &object.Get<Roof>(); }
    void OnFrame() override;

private:
    bool IsSeenInto() const;

    Roof* roof = nullptr;
    std::vector<Vector2i> floor;
};

}  // namespace zandrel
