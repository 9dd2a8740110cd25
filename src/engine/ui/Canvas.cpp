/*
 * Draws the graphics below an object and finds those under a point of the screen, with the same
 * walk from back to front for both. On its way down the walk gathers transparency, clipping and
 * whether the pointer is caught, and hands each active graphic to a visitor that paints or tests
 * it. Camera and scale come from the outermost canvas, so that nested ones agree with it. A canvas
 * that fills the screen must have followed its camera before points are converted, as they are
 * measured against the area set there.
 */
#include "engine/ui/Canvas.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/LoggerBase.h"
#include "engine/draw/Camera.h"
#include "engine/draw/QuadList.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

/// Shows an object and all below it to a visitor, from back to front. What is wholly transparent is not there at all.
template <class Visitor>
void Walk(const SceneObject& object, const Surroundings& above, Visitor& visitor) {
    // A copy, so that what the elements here change reaches the children but not the siblings.
    Surroundings around = above;
    const RectTransform* rect = object.FindRect();
    if (rect) {
        for (const Element* element : rect->elements) {
            if (element->IsActive()) element->Surround(around);
        }
    }
    if (around.alpha <= 0) return;
    // A mask begins only where an element here has changed the clip. The return for transparent
    // objects has to come before it, or the mask would never be ended.
    const bool clips = around.clip != above.clip;
    if (clips) visitor.BeginClip(*around.clip);
    if (rect) {
        for (const Element* element : rect->elements) {
            const Graphic* graphic = element->AsGraphic();
            if (graphic && element->IsActive()) visitor.Visit(*graphic, around);
        }
    }
    for (const auto& child : object.Children()) {
        // Another canvas has a turn of its own.
        const bool isCanvas = child->FindRect() && child->FindRect()->canvas;
        if (child->IsActive() && !isCanvas && !IsFar(*child)) Walk(*child, around, visitor);
    }
    if (clips) visitor.EndClip();
}

// Leaves out graphics that lie wholly outside the view or the clip; the mask cuts off the rest.
struct PaintVisitor {
    void BeginClip(const Rectangle& area) { quads.MaskInside(area); }
    void EndClip() { quads.EndMask(); }
    void Visit(const Graphic& graphic, const Surroundings& around) {
        const Rectangle bounds = graphic.transform.World().Bounds(graphic.Area());
        if (!bounds.Overlaps(quads.view) || (around.clip && !bounds.Overlaps(*around.clip))) return;
        Guard(graphic.scene.logger, graphic.Class().name, [&] { graphic.Draw(quads, around.alpha); });
    }

    QuadList& quads;
};

template <class Found>
struct TouchVisitor {
    // No masks are needed here, because each graphic is tested against the clip that comes with
    // its surroundings.
    void BeginClip(const Rectangle&) {}
    void EndClip() {}
    void Visit(const Graphic& graphic, const Surroundings& around) {
        if (!around.catchesPointer || !graphic.catchesPointer) return;
        if (around.clip && !around.clip->Contains(point)) return;
        if (graphic.rect.Contains(point)) found(graphic.object);
    }

    Vector2 point;
    Found found;
};

// A nested canvas is walked on its own, so what the objects above it impose has to be gathered
// first.
Surroundings Above(const SceneObject& object) {
    return object.Parent() ? SurroundingsOf(*object.Parent()) : Surroundings();
}

}  // namespace

Canvas::Canvas(Place where) : place(where), owner(&object) {
    if (const Canvas* above = object.Parent() ? CanvasOf(*object.Parent()) : nullptr) {
        SetLayer(above->Layer());
        SetOrder(above->Order());
    }
    // By this mark the walk of a canvas above leaves this one out, and canvases below find it on
    // their way up.
    object.Rect().canvas = this;
    scene.System<Interface>().Add(*this);
}

Canvas::~Canvas() {
    if (owner) owner->Rect().canvas = nullptr;
    scene.System<Interface>().Remove(*this);
}

// The camera of a nested canvas is not asked, only that of the outermost one. The result may be
// null, which callers have to expect.
const Camera* Canvas::CameraInUse() const {
    const Camera* own = Outermost().camera.Get();
    return own ? own : scene.MainCamera();
}

const Canvas& Canvas::Outermost() const {
    const Canvas* outermost = this;
    for (const SceneObject* above = object.Parent(); above; above = above->Parent()) {
        // Goes on to the root instead of stopping at the first canvas, so the last one found is
        // the highest.
        if (above->FindRect() && above->FindRect()->canvas) outermost = above->FindRect()->canvas;
    }
    return *outermost;
}

Rectangle Canvas::ScreenArea() const {
    const Camera* shownBy = CameraInUse();
    return shownBy ? shownBy->PixelArea() : Rectangle{0, 0, scene.screen.Size().x, scene.screen.Size().y};
}

float Canvas::ScaleFactor() const {
    const Canvas& outermost = Outermost();
    if (outermost.place == Place::WORLD) {
        const Camera* shownBy = CameraInUse();
        // A camera that shows 10 units of height on 720 pixels has 72 pixels for a unit; a canvas
        // scaled by 0.5 then has 36.
        const float pixels = shownBy ? shownBy->PixelArea().height / shownBy->WorldArea().height : 1;
        return std::abs(outermost.transform.Scale().y) * pixels;
    }
    // On a screen of 1920 by 720 with a reference size of 1280 by 720, the scales are 1.5 and 1.
    // EXPAND takes 1, SHRINK takes 1.5, and MATCH by 0.5 takes the root of 1.5, about 1.22.
    const Vector2 scales = ScreenArea().Size() / outermost.referenceSize;
    if (outermost.fit == Fit::EXPAND) return std::min(scales.x, scales.y);
    if (outermost.fit == Fit::SHRINK) return std::max(scales.x, scales.y);
    // Twice as wide and half as high cancel each other out.
    return std::pow(scales.x, 1 - outermost.match) * std::pow(scales.y, outermost.match);
}

void Canvas::SetSmallestText(float size) {
    if (std::exchange(smallestText, size) == size) return;
    object.ForEachBelow<Text>(SceneObject::Finding::ALL, [](Text& text) { text.FollowAgain(); });
}

void Canvas::Follow() {
    // Nested canvases and those in the world keep the size and place that they were given.
    if (place == Place::WORLD || &Outermost() != this) return;
    const Rectangle pixels = ScreenArea();
    // An area without pixels would lead to a division by a scale of zero below.
    if (pixels.Empty()) return;
    RectTransform& rect = object.Rect();
    // Not by its difference to the size before: that could waver by a rounding, and in each frame all would be laid out
    // anew.
    rect.SetSizeDelta(pixels.Size() / ScaleFactor());
    const Camera* shownBy = CameraInUse();
    if (!shownBy) return;
    const Rectangle world = shownBy->WorldArea();
    // Comes after the new size, whose height it divides by. A height of 720 units before a camera
    // that shows 10 gives 10 / 720, so that the canvas just fills the view.
    transform.SetLocalScale(world.height / rect.Height());
    const Vector3 position(world.Centre(), transform.Position().z);
    // Everything below would have to be placed anew.
    if (!(transform.Position() == position)) transform.SetPosition(position);
}

// What fills the screen is touched where it was seen, even when its camera has moved since.
Vector2 Canvas::ScreenToWorld(Vector2 screen) const {
    const Canvas& outermost = Outermost();
    if (outermost.place == Place::WORLD) {
        const Camera* shownBy = CameraInUse();
        return shownBy ? shownBy->ScreenToWorld(screen) : screen;
    }
    const Rectangle pixels = ScreenArea();
    const Rectangle area = outermost.object.Rect().Area();
    // The point becomes a fraction of the pixels and then the same fraction of the canvas: the
    // middle of the screen meets the middle of the area, whatever their sizes. No camera position
    // enters into it.
    return outermost.transform.ToWorld(area.Min() + (screen - pixels.Min()) / pixels.Size() * area.Size());
}

Vector2 Canvas::WorldToScreen(Vector2 world) const {
    const Canvas& outermost = Outermost();
    if (outermost.place == Place::WORLD) {
        const Camera* shownBy = CameraInUse();
        return shownBy ? shownBy->WorldToScreen(world) : world;
    }
    const Rectangle pixels = ScreenArea();
    const Rectangle area = outermost.object.Rect().Area();
    // The same steps backwards; both have to change together.
    return pixels.Min() + (outermost.transform.ToLocal(world) - area.Min()) / area.Size() * pixels.Size();
}

template <class Found>
void Canvas::Touch(Vector2 screen, Found found) const {
    if (!IsActive() || !catchesPointer) return;
    // The visitor keeps its own copy of `found`, so callers collect their results through
    // references.
    TouchVisitor<Found> visitor{ScreenToWorld(screen), found};
    Walk(object, Above(object), visitor);
}

SceneObject* Canvas::ObjectAt(Vector2 screen) const {
    SceneObject* topmost = nullptr;
    // The walk goes from back to front, so the last object written is the topmost.
    Touch(screen, [&topmost](SceneObject& touched) { topmost = &touched; });
    return topmost;
}

std::vector<SceneObject*> Canvas::ObjectsAt(Vector2 screen) const {
    std::vector<SceneObject*> found;
    Touch(screen, [&found](SceneObject& touched) {
        // The graphics of one object are visited one after another, so a look at the last entry is
        // enough to keep it from being listed twice.
        if (found.empty() || found.back() != &touched) found.push_back(&touched);
    });
    std::reverse(found.begin(), found.end());
    return found;
}

Rectangle Canvas::Bounds() const {
    constexpr float FAR = 1e9F;  // elements lie where they like
    return {-FAR, -FAR, 2 * FAR, 2 * FAR};
}

void Canvas::Draw(QuadList& quads) const {
    const Surroundings above = Above(object);
    PaintVisitor visitor{quads};
    // The walk begins a mask only for a clip that differs from the one above, so an inherited clip
    // has to be set here.
    if (above.clip) quads.MaskInside(*above.clip);
    Walk(object, above, visitor);
    if (above.clip) quads.EndMask();
}

float Canvas::SortHeight() const {
    return -std::numeric_limits<float>::infinity();
}

}  // namespace zandrel
