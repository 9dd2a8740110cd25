#include "engine/draw/FirstDraws.h"

#include "engine/draw/GlRenderer.h"
#include "engine/draw/Texture.h"

namespace zandrel {
namespace {

constexpr int PIXELS = 4;          // of what is drawn
constexpr int LARGE = 4 * PIXELS;  // so that a smaller copy is used
constexpr int ODD = 3;             // no power of two, so there are no copies

struct Kind {
    bool hasTarget = false;
    int size = 0;  // 0: plain white
    bool flashes = false;
};
constexpr Kind KINDS[] = {
    // What guardians on cards and maps are painted with, and these paintings.
    {.hasTarget = true, .size = LARGE},
    {.hasTarget = true, .size = PIXELS},
    {.hasTarget = true},
    {.size = ODD},
    // Whoever is hit.
    {.size = LARGE, .flashes = true},
    {.size = PIXELS, .flashes = true},
};

std::shared_ptr<const Texture> MakeTransparent(int size) {
    return Texture::MakeStored(size, size, {.mipmaps = size != ODD}, [size] {
        return std::vector<Pigment>(static_cast<std::size_t>(size) * static_cast<std::size_t>(size));
    });
}

Quad WholeView(bool flashes) {
    Quad quad;
    constexpr Vector2 CORNERS[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    for (std::size_t corner = 0; corner < quad.size(); ++corner) {
        quad[corner] = {CORNERS[corner], CORNERS[corner], {}, {}};
        if (flashes) quad[corner].flash = WHITE;
    }
    return quad;
}

}  // namespace

FirstDraws::FirstDraws() {
    for (const Kind& kind : KINDS) {
        View& view = views.emplace_back();
        // Not all of it, since drivers clear parts with a shader, too.
        if (kind.hasTarget) view.target = Texture::MakeTarget(LARGE, LARGE);
        view.pixels = {0, 0, PIXELS, PIXELS};
        view.world = view.quads.view = {0, 0, 1, 1};
        view.quads.Begin();
        if (kind.size > 0) {
            textures.push_back(MakeTransparent(kind.size));
            view.quads.Use(textures.back().get());
        }
        view.quads.Add(WholeView(kind.flashes));
    }
}

void FirstDraws::DrawNext(GlRenderer& renderer) {
    if (views.empty()) return;
    const std::vector<View> next(1, std::move(views.back()));
    views.pop_back();
    renderer.Draw(next);
    if (views.empty()) textures.clear();
}

}  // namespace zandrel
