/*
 * Builds one list of quads per camera. Collect takes the bounds and sort key of each drawable once
 * and sorts them from back to front, and Paint then walks that one order for each camera, keeping
 * what lies on a layer it sees and overlaps its area. The views are reused, so the returned
 * reference shows the new content after the next call.
 */
#include "engine/draw/Painter.h"

#include <algorithm>
#include <bit>
#include <limits>

#include "core/LoggerBase.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/SortingGroup.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {
namespace {

/// Layer, then order, then height from the top down; a lower key lies further back.
std::uint64_t SortKey(int layer, int order, float height) {
    // The order gets 16 bits of the key; without the limits a large one would spill into the
    // layer's bits.
    const int limited =
        std::clamp<int>(order, std::numeric_limits<std::int16_t>::min(), std::numeric_limits<std::int16_t>::max());
    // Read as whole numbers, floats keep their order when the sign is taken care of.
    const auto bits = std::bit_cast<std::uint32_t>(height + 0.0F);
    // Negative heights have all bits flipped, so that -2 comes before -1, and the others get the
    // top bit, which puts them above all negative ones. Adding zero has already made -0 and 0 the
    // same.
    const std::uint32_t rising = bits >> 31U != 0 ? ~bits : bits | 0x80000000U;
    // Shifting by 32768 makes order -1 into 32767 and order 0 into 32768, so that negative orders
    // sort first. The height is inverted, so what stands higher up is drawn earlier and is covered
    // by what stands below it.
    return static_cast<std::uint64_t>(layer) << 48U | static_cast<std::uint64_t>(limited + 32768) << 32U |
           static_cast<std::uint32_t>(~rising);
}

}  // namespace

Painter::Item Painter::ItemOf(Drawable& drawable, const Rectangle& bounds) const {
    const std::uint64_t key = SortKey(drawable.LayerNumber(), drawable.Order(), drawable.SortHeight());
    const std::size_t number = items.size();
    SortingGroup* group = drawable.object.SortedWith();
    if (!group) return {key, number, 0, 0, &drawable, bounds};
    // The first member met in this pass stamps the group and lends it its number. Later members on
    // the same layer get the same key and number, so nothing from outside can come between them.
    if (group->sorting != sorting) {
        group->sorting = sorting;
        group->place = number;
    }
    const float height = group->transform.World().origin.y;
    return {SortKey(drawable.LayerNumber(), group->order, height), group->place, key, number, &drawable, bounds};
}

void Painter::Collect() {
    items.clear();
    // A new count makes the stamps of all groups outdated without visiting them.
    ++sorting;
    drawables.Walk([this](Component& component) {
        auto& drawable = static_cast<Drawable&>(component);
        const Rectangle bounds = drawable.Bounds();
        if (!bounds.Empty()) items.push_back(ItemOf(drawable, bounds));
    });
    std::sort(items.begin(), items.end(), [](const Item& a, const Item& b) {
        if (a.key != b.key) return a.key < b.key;
        if (a.number != b.number) return a.number < b.number;
        return a.keyInGroup != b.keyInGroup ? a.keyInGroup < b.keyInGroup : a.numberInGroup < b.numberInGroup;
    });
}

// Textures come first, since cameras of the window may show them.
void Painter::SortCameras() {
    const auto rank = [](const Camera* camera) { return std::pair(camera->target == nullptr, camera->depth); };
    // In place, and for a few that are nearly always in order.
    for (std::size_t sorted = 1; sorted < cameras.size(); ++sorted) {
        // Only a strictly lower rank moves forward, so cameras of equal rank keep their order.
        for (std::size_t place = sorted; place > 0 && rank(cameras[place]) < rank(cameras[place - 1]); --place) {
            std::swap(cameras[place], cameras[place - 1]);
        }
    }
}

const std::vector<View>& Painter::Paint() {
    Collect();
    SortCameras();
    views.resize(cameras.size());
    for (std::size_t place = 0; place < cameras.size(); ++place) {
        const Camera& camera = *cameras[place];
        View& view = views[place];
        view.target = camera.target;
        view.pixels = camera.PixelArea();
        view.world = camera.WorldArea();
        view.background = camera.background;
        view.quads.Clear();
        view.quads.view = view.world;
        // An area 720 pixels high that shows 10 units gives 72. An empty one gets 1 instead of a
        // division by zero.
        view.quads.pixelsPerUnit = view.world.Empty() ? 1 : view.pixels.height / view.world.height;
        for (const Item& item : items) {
            if (camera.Sees(item.drawable->LayerNumber()) && item.bounds.Overlaps(view.world)) {
                Guard(logger, item.drawable->Class().name, [&] { item.drawable->DrawMasked(view.quads); });
            }
        }
    }
    return views;
}

}  // namespace zandrel
