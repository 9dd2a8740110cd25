/*
 * Brings input to the controls of a scene and lays its canvases out, in two steps started by
 * signals of the scene. TakeInput sorts the canvases, updates the pointers and offers key events
 * to the focus before they navigate; LayOut arranges the canvases and then lets the controls show
 * their state. Hit tests walk the canvases from front to back and so rely on the sorting. Canvases
 * and controls are held as plain pointers, the focus and its ring as Ref.
 */
#include "engine/ui/Interface.h"

#include <algorithm>

#include "core/LoggerBase.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Navigation.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Style.h"

namespace zandrel {

namespace {

/// So far from the edge of a control one touches it for certain. In pixels.
constexpr float INSIDE = 0.5F;

}  // namespace

// The subscriptions are the last members, so they are made when the rest exists and are destroyed
// first.
Interface::Interface(Scene& owner)
    : scene(owner),
      pointers(owner, *this),
      ownDevice(std::make_unique<Device>()),
      device(ownDevice.get()),
      inputTaken(owner.InputTaken.Subscribe([this] { TakeInput(); })),
      layingOut(owner.LayingOut.Subscribe([this] { LayOut(); })) {}

// Defined here because unique_ptr needs the whole of Device, which the header only declares.
Interface::~Interface() = default;

void Interface::SortCanvases() {
    const auto rank = [](const Canvas* canvas) { return std::pair(canvas->LayerNumber(), canvas->Order()); };
    // In place, and for a few that are nearly always in order. Of equal ones, the newer lies in front.
    for (std::size_t sorted = 1; sorted < canvases.size(); ++sorted) {
        // The highest layer and order come first. Only a strictly lower rank is passed, so equal
        // ones stay as Add put them.
        for (std::size_t place = sorted; place > 0 && rank(canvases[place - 1]) < rank(canvases[place]); --place) {
            std::swap(canvases[place - 1], canvases[place]);
        }
    }
}

void Interface::PutInFront(Canvas& canvas) {
    // Only in a sorted list is the first match below the frontmost canvas.
    SortCanvases();
    const auto front = std::find_if(canvases.begin(), canvases.end(), [&](const Canvas* each) {
        return each != &canvas && each->IsActive() && each->FillsScreen();
    });
    if (front == canvases.end()) return;
    canvas.SetLayer((*front)->Layer());
    canvas.SetOrder((*front)->Order() + 1);
}

SceneObject* Interface::ObjectAt(Vector2 screen) const {
    SceneObject* found = nullptr;
    for (const Canvas* canvas : canvases) {
        if (!found) found = canvas->ObjectAt(screen);
    }
    return found;
}

// A control in front keeps its place from those around it, but for the small ones that it holds itself.
SceneObject* Interface::ObjectUnderFinger(Vector2 screen) const {
    constexpr float FINGERTIP = 0.47F;  // inches
    // With 200 pixels per inch, this is 94 pixels.
    const float fingertip = FINGERTIP * scene.screen.pixelsPerInch;
    SceneObject* touched = ObjectAt(screen);
    const Control* touchedControl = touched ? touched->FindInParents<Control>() : nullptr;
    float nearest = fingertip;
    for (const Control* control : controls) {
        if (touchedControl && !control->object.IsBelow(touchedControl->object)) continue;
        const Canvas* canvas = control->IsActive() ? CanvasOf(control->object) : nullptr;
        if (!canvas || !canvas->FillsScreen()) continue;
        const Rectangle world = control->transform.World().Bounds(control->rect.Area());
        const Rectangle area =
            Rectangle::Between(canvas->WorldToScreen(world.Min()), canvas->WorldToScreen(world.Max()));
        // Small sides grow about the centre: with a fingertip of 94, a control of 40 by 120
        // reaches over 94 by 120.
        const Vector2 reach{std::max(area.width, fingertip), std::max(area.height, fingertip)};
        if (area.Empty() || !Rectangle::Around(area.Centre(), reach).Contains(screen)) continue;
        // The point of the control nearest to the finger, moved just inside. On a control narrower
        // than a pixel, the max keeps the upper limit from falling below the lower one, which
        // std::clamp does not allow.
        const Vector2 edge{std::clamp(screen.x, area.x + INSIDE, std::max(area.Max().x - INSIDE, area.x + INSIDE)),
                           std::clamp(screen.y, area.y + INSIDE, std::max(area.Max().y - INSIDE, area.y + INSIDE))};
        SceneObject* there = Distance(edge, screen) < nearest ? ObjectAt(edge) : nullptr;
        // What is found at that point must belong to this control, so one that is covered there is
        // not chosen.
        if (!there || there->FindInParents<Control>() != control) continue;
        nearest = Distance(edge, screen);
        touched = there;
    }
    return touched;
}

std::vector<SceneObject*> Interface::ObjectsAt(Vector2 screen) const {
    std::vector<SceneObject*> all;
    for (const Canvas* canvas : canvases) {
        const std::vector<SceneObject*> found = canvas->ObjectsAt(screen);
        all.insert(all.end(), found.begin(), found.end());
    }
    return all;
}

void Interface::SetFocus(Control* control) {
    if (focus == control) return;
    if (ring) ring->Destroy();
    // The new focus is in place before anyone is told, so OnUnfocused may move it again; the check
    // below then keeps the control from hearing of a focus it has lost.
    const Ref<Control> before = std::exchange(focus, Ref<Control>(control));
    if (before) before->OnUnfocused();
    if (control && focus == control) control->OnFocused();
}

std::vector<Control*> Interface::Controls() const {
    std::vector<Control*> active;
    std::copy_if(controls.begin(), controls.end(), std::back_inserter(active),
                 [](const Control* control) { return control->IsActive(); });
    return active;
}

void Interface::TakeInput() {
    SortCanvases();
    pointers.Update();
    for (const InputEvent& event : scene.input.Events()) {
        Guard(scene.logger, "Interface.TakeInput", [&] {
            // Under a message, a form hears nothing of what is typed.
            const bool taken = focus && IsReachable(*this, *focus) && focus->TakeKey(event);
            // Only keys that the focus did not take come here, so a control can keep the arrows
            // for itself.
            if (!taken && navigates && event.kind == InputEvent::Kind::KEY_DOWN) Navigate(event);
        });
    }
}

void Interface::Reveal(Control* next) {
    // A control that has the focus but no ring goes on, and gets the ring below.
    if (!next || (next == Focus() && ring)) return;
    SetFocus(next);
    ring = &next->object.Add<Image>("interface/focus");
    ring->color = style::MARK;
    ring->hasMiddle = false;
    ring->catchesPointer = false;
    // Goes through all scroll views around it, the inner ones first, as each may hide it.
    for (const SceneObject* above = next->object.Parent(); above; above = above->Parent()) {
        if (auto* list = above->Find<ScrollView>()) list->Reveal(next->object);
    }
}

void Interface::Navigate(const InputEvent& event) {
    const Input& input = scene.input;
    // Repeats are left out, or holding the key would press the control again and again.
    if (input.IsFedBy("Submit", event.key) && focus && !event.repeated) {
        // The click that opened a dialog has left the focus behind it.
        IsReachable(*this, *focus) ? focus->Press() : SetFocus(nullptr);
    }
    if (input.IsFedBy("Cancel", event.key)) SetFocus(nullptr);
    const bool back = input.IsHeld(Key::LEFT_SHIFT) || input.IsHeld(Key::RIGHT_SHIFT);
    switch (event.key) {
        case Key::TAB:
            Reveal(NextControl(*this, back));
            break;
        case Key::LEFT:
        case Key::RIGHT:
        case Key::UP:
        case Key::DOWN:
            Reveal(NeighbourOf(*this, event.key));
            break;
        default:
            break;
    }
}

void Interface::LayOut() {
    if (focus && !focus->IsUsable()) SetFocus(nullptr);
    scene.input.caret.reset();  // a text field sets it anew
    // By index, here and below: a canvas or control made or destroyed during a call changes the
    // vector, which iterators might not survive.
    for (std::size_t place = 0; place < canvases.size(); ++place) {
        Canvas& canvas = *canvases[place];
        if (!canvas.IsActive()) continue;
        const SceneObject* parent = canvas.object.Parent();
        if (parent && CanvasOf(*parent)) continue;  // it is arranged together with the outer one
        canvas.Follow();
        Guard(scene.logger, canvas.object.name, [&] { LayoutGroup::Arrange(canvas.object); });
    }
    // Starts when the canvases are arranged, so that OnLaidOut finds final places and sizes.
    for (std::size_t place = 0; place < controls.size(); ++place) {
        Control& control = *controls[place];
        if (!control.IsActive()) continue;
        control.ShowState();
        Guard(scene.logger, control.object.name, [&] { control.OnLaidOut(); });
    }
}

}  // namespace zandrel
