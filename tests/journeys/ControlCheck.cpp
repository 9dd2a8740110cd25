/*
 * Measures how well controls can be used by asking the interface what a finger would touch, not by
 * their rectangles alone. FindControls gathers those in view as ShownControl, with their area
 * converted to screen pixels. FindControlFaults first checks each one for edges, covers and reach,
 * then each pair for the gap between them, and returns an empty text when it has found nothing. A
 * ShownControl refers to objects of the scene, so it must not outlive them.
 */
#include "ControlCheck.h"

#include <algorithm>
#include <vector>

#include "core/Format.h"
#include "engine/draw/Screen.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Surroundings.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

// In pixels.
constexpr float FINGERTIP = 45;
constexpr float LEAST_GAP = 5;
// Forgiven wherever edges are compared, because converting from world to screen leaves small
// errors.
constexpr float ROUNDING = 0.5F;
// Reach is measured in steps of this size, so it is no more exact than this.
constexpr float STEP = 0.5F;

Rectangle InPixels(const Canvas& canvas, const Rectangle& world) {
    return Rectangle::Between(canvas.WorldToScreen(world.Min()), canvas.WorldToScreen(world.Max()));
}

struct ShownControl {
    ShownControl(const Control& shown, const Canvas& above)
        : control(shown), canvas(above), around(SurroundingsOf(shown.object)) {
        area = AreaOf(shown.object);
    }

    // The object must have a rectangle.
    Rectangle AreaOf(const SceneObject& object) const {
        return InPixels(canvas, object.transform.World().Bounds(object.FindRect()->Area()));
    }
    bool IsAt(Vector2 place) const {
        // A finger often touches a label or picture on a button. That counts as the button, since
        // the control is looked for upwards from what was touched.
        const SceneObject* touched = control.scene.System<Interface>().ObjectUnderFinger(place);
        return touched && touched->FindInParents<Control>() == &control;
    }
    bool IsBelow(const ShownControl& other) const { return control.object.IsBelow(other.control.object); }
    /// What scrolls shows it by and by.
    bool IsWhollyInView() const {
        // What scrolls has to be seen whole: a button 100 wide of which a list shows 60 is left
        // out. Without a clip a part on the screen is enough, so that a control sticking out can
        // still be reported.
        const Rectangle screen{0, 0, control.scene.screen.Size().x, control.scene.screen.Size().y};
        const Rectangle view = around.clip ? InPixels(canvas, *around.clip).Overlap(screen) : screen;
        const Rectangle seen = area.Overlap(view.Grown(ROUNDING));
        return !seen.Empty() && (!around.clip || (seen.width >= area.width && seen.height >= area.height));
    }
    bool Has(const SceneObject& object) const { return &object == &control.object || object.IsBelow(control.object); }
    /// What lies before its middle, the topmost first.
    std::vector<const SceneObject*> FindCovers() const {
        std::vector<const SceneObject*> covers;
        // The objects come topmost first, so those before the first that belongs to this control
        // lie upon it.
        for (const SceneObject* touched : control.scene.System<Interface>().ObjectsAt(area.Centre())) {
            if (Has(*touched)) break;
            covers.push_back(touched);
        }
        return covers;
    }
    /// Nothing of it is seen, such as behind a dialog.
    bool IsHidden() const {
        // One cover alone has to hide the whole area. Two that hide a half each do not count, and
        // the control is then reported as covered.
        return std::ranges::any_of(FindCovers(), [&](const SceneObject* cover) {
            const Rectangle seen = area.Overlap(AreaOf(*cover));
            return seen.width >= area.width - ROUNDING && seen.height >= area.height - ROUNDING;
        });
    }
    /// How far a finger may stray from its middle and still reach it, there and back.
    float Reach(Vector2 direction) const {
        // Walks from the middle until the touch misses or a whole fingertip is reached, so both
        // ways together give at most 90. A button 40 wide gives about 20 + 20 = 40 and is
        // reported, as that is less than 44.5.
        const auto way = [&](float sign) {
            float length = 0;
            while (length < FINGERTIP && IsAt(area.Centre() + direction * (sign * (length + STEP))))
                length += STEP;
            return length;
        };
        return way(1) + way(-1);
    }
    std::string Name() const {
        // Up to four names, from the outermost to the control, followed by its text, such as:
        // Menu/Play/ "Start".
        std::string name;
        const SceneObject* above = &control.object;
        for (int i = 0; i < 4 && above; ++i, above = above->Parent())
            name = above->name + "/" + name;
        const auto* text = control.object.FindBelow<Text>(SceneObject::Finding::ACTIVE);
        return text ? name + " \"" + text->GetText() + "\"" : name;
    }

    const Control& control;
    const Canvas& canvas;
    Surroundings around;
    Rectangle area;  // in pixels
};

/// But for what fills the screen behind the others.
std::vector<ShownControl> FindControls(Scene& scene) {
    std::vector<ShownControl> found;
    const Vector2 screen = scene.screen.Size();
    for (const Control* control : scene.System<Interface>().Controls()) {
        const Canvas* canvas = CanvasOf(control->object);
        if (!canvas || !canvas->FillsScreen() || !control->IsUsable()) continue;
        const ShownControl shown(*control, *canvas);
        if (shown.area.width >= screen.x && shown.area.height >= screen.y) continue;
        // What is almost transparent cannot be seen, so it is not held to the rules either.
        if (shown.around.alpha > 0.1F && shown.IsWhollyInView() && !shown.IsHidden()) found.push_back(shown);
    }
    return found;
}

/// Between the nearest edges; negative when they overlap.
float GapBetween(const Rectangle& one, const Rectangle& other) {
    // Edges from 0 to 40 and from 50 to 90 give 50 - 40 = 10. Side by side, the other direction is
    // negative, so the larger number is the true gap; only when both are negative do the two
    // overlap.
    const float across = std::max(one.x, other.x) - std::min(one.Max().x, other.Max().x);
    const float along = std::max(one.y, other.y) - std::min(one.Max().y, other.Max().y);
    return std::max(across, along);
}

}  // namespace

std::string FindControlFaults(Scene& scene) {
    std::string faults;
    const auto report = [&](const ShownControl& shown, const std::string& fault) {
        faults += Format("{0} {1}\n", shown.Name(), fault);
    };
    const Rectangle safe = scene.screen.SafeArea();
    const std::vector<ShownControl> controls = FindControls(scene);
    for (const ShownControl& shown : controls) {
        const Rectangle inside = shown.area.Overlap(safe.Grown(ROUNDING));
        // A control as wide as the safe area is taken for a background or bar, which may go on to
        // the edge.
        const bool fillsScreen = shown.area.width >= safe.width;
        if (!shown.around.clip && !fillsScreen &&
            (inside.width < shown.area.width || inside.height < shown.area.height))
            report(shown, "lies partly outside");
        if (const auto covers = shown.FindCovers(); !covers.empty()) {
            report(shown, Format("lies below {0}", covers.front()->name));
            // With its middle covered, the reach would come out as 0 and only repeat the same
            // fault.
            continue;
        }
        const float width = shown.Reach({1, 0});
        const float height = shown.Reach({0, 1});
        if (std::min(width, height) < FINGERTIP - ROUNDING)
            report(shown, Format("is reached on {0} x {1} pixels", width, height));
    }
    for (auto first = controls.begin(); first != controls.end(); ++first) {
        // Starting after the first names each pair once.
        for (auto second = first + 1; second != controls.end(); ++second) {
            // A control within another overlaps it by design.
            if (first->IsBelow(*second) || second->IsBelow(*first)) continue;
            const float gap = GapBetween(first->area, second->area);
            if (gap < LEAST_GAP) report(*first, Format("is {0} pixels from {1}", gap, second->Name()));
        }
    }
    return faults;
}

}  // namespace zandrel
