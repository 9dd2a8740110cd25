/*
 * Keeps one smoke and one fire emitter for each side of the safe area. OnCreated makes all of them
 * and leaves them closed; it has to run first, since Follow and Close use its pointers unchecked.
 * Follow then lays each pair along the part of its side that is in view, and opens or closes it.
 */
#include "client/arena/PoisonEdges.h"

#include <cmath>

#include "engine/draw/Particles.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

namespace {

constexpr float SMOKE_WIDTH = 0.5F;
constexpr Color SMOKE = Color::Hex(0x9A6FD0, 0.55F);
constexpr Color FIRE = Color::Hex(0xE58CFF);

}  // namespace

void PoisonEdges::OnCreated() {
    for (Edge& edge : edges) {
        edge.smoke = &Add("effects/puff");
        edge.smoke->color = SMOKE;
        edge.smoke->size = {0.4F, 0.8F};
        edge.smoke->speed = {0.1F, 0.4F};
        edge.smoke->lifetime = {0.8F, 1.4F};
        edge.fire = &Add("effects/glow");
        edge.fire->color = FIRE;
        edge.fire->size = {0.3F, 0.6F};
        edge.fire->speed = {0.8F, 1.6F};
        edge.fire->lifetime = {0.3F, 0.6F};
        edge.fire->direction = {75, 105};
        edge.fire->sizeOverLife = Curve{{0, 1}, {1, 0.2F}};
        edge.fire->glows = true;
    }
    Close();
}

// Each emitter sits on a child object of its own, so that Follow can move it without moving the
// others.
Particles& PoisonEdges::Add(const char* picture) {
    auto& made = object.Child("Edge").Add<Particles>();
    made.sprite = scene.sprites.Find(picture);
    made.shape = Particles::Shape::BOX;
    made.colorOverLife = {{0, WHITE.WithAlpha(0)}, {0.2F, WHITE}, {1, WHITE.WithAlpha(0)}};
    made.SetLayer("Fog");
    made.SetOrder(1);
    return made;
}

void PoisonEdges::Close() {
    for (const Edge& edge : edges)
        edge.smoke->isOpen = edge.fire->isOpen = false;
}

void PoisonEdges::Follow(const Rectangle& safeArea, const Rectangle& seen, bool burns) {
    constexpr float SMOKE_PER_CELL = 2;
    constexpr float ROUNDING = 0.001F;
    constexpr float FIRE_PER_CELL = 6;
    constexpr std::array<Vector2, 4> OUTWARDS{{{0, 1}, {1, 0}, {0, -1}, {-1, 0}}};
    const Rectangle visible = safeArea.Overlap(seen);
    for (std::size_t side = 0; side < edges.size(); ++side) {
        const Vector2 outwards = OUTWARDS[side];
        const bool isLevel = outwards.y != 0;
        const float length = isLevel ? visible.width : visible.height;
        const Vector2 place = visible.Centre() + outwards * (isLevel ? visible.height / 2 : visible.width / 2);
        const Vector2 border = safeArea.Centre() + outwards * (isLevel ? safeArea.height / 2 : safeArea.width / 2);
        // Where the view cuts the safe area short, the side of the overlap is not the real border.
        // With the border at y = 10 and the view ending at 6, they differ by 4 and the edge stays
        // closed; with the view ending at 12, both are 10. The tolerance absorbs the rounding of
        // centre plus half size.
        const bool isSeen =
            !visible.Empty() && (std::abs(isLevel ? place.y - border.y : place.x - border.x) < ROUNDING);
        for (Particles* particles : {edges[side].smoke, edges[side].fire}) {
            particles->transform.SetPosition(place);
            particles->shapeSize = isLevel ? Vector2{length, SMOKE_WIDTH} : Vector2{SMOKE_WIDTH, length};
        }
        edges[side].smoke->isOpen = isSeen;
        // The rate grows with the length in view, so the density stays even: 8 units give 16 for
        // smoke and 48 for fire.
        edges[side].smoke->rate = length * SMOKE_PER_CELL;
        edges[side].fire->isOpen = isSeen && burns;
        edges[side].fire->rate = length * FIRE_PER_CELL;
    }
}

}  // namespace zandrel
