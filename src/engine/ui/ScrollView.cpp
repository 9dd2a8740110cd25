/*
 * Moves a content object behind a viewport by drag, wheel, code or its own speed. The handlers
 * shift the content and leave a velocity or a resting step behind; OnLateFrame then glides, brings
 * the content back from beyond its end or draws it to its step, and raises Moved when the position
 * has changed. Measurements are taken in the viewport's own space through ContentArea, with the
 * lower left corner at 0. With a step above 0, resting decides where the content goes, so whatever
 * moves it must choose a step too.
 */
#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Scene.h"

namespace zandrel {
namespace {

/// What is left of the speed after a second.
constexpr float SLOWING = 0.135F;
/// How fast the content comes back from beyond its end.
constexpr float RETURNING = 12;
/// In units, for a notch of the wheel.
constexpr float NOTCH = 60;
/// In units a second.
constexpr float STANDING = 1;

/// Content that is larger by less than this fits its viewport, too.
constexpr float ROUNDING = 0.01F;

/// What is dragged beyond its end follows less and less.
float Resist(float beyond, float room) {
    // With a room of 100, 100 beyond gives 1 - 1 / 1.55, about 35; however far it is dragged, the
    // result stays below the room.
    const float share = std::abs(beyond) / room;
    return std::copysign((1 - 1 / (share * 0.55F + 1)) * room, beyond);
}

/// How far an interval has to move until it fills the room, or stands at the lower or upper end when it is smaller.
float WayInto(float begin, float end, float room, bool atEnd) {
    // In a room of 100, an interval from 10 to 50 moves by 50 to the upper end or by -10 to the
    // lower. One from -50 to 80 moves by 20.
    if (end - begin <= room) return atEnd ? room - end : -begin;
    if (begin > 0) return -begin;
    return end < room ? room - end : 0;
}

}  // namespace

Rectangle ScrollView::ContentArea() const {
    const Placement within = View().transform.World().Inverse() * content->transform.World();
    Rectangle area = within.Bounds(content->Rect().Area());
    const Vector2 corner = View().FindRect()->Area().Min();
    area.x -= corner.x;
    area.y -= corner.y;
    return area;
}

void ScrollView::MoveContent(Vector2 by) {
    if (!horizontal) by.x = 0;
    if (!vertical) by.y = 0;
    if (by == Vector2()) return;
    RectTransform& moved = content->Rect();
    moved.SetAnchoredPosition(moved.AnchoredPosition() + by);
}

Vector2 ScrollView::WayBack() const {
    const Rectangle area = ContentArea();
    const Vector2 room = View().FindRect()->Size();
    // Lists begin at the upper left.
    return {horizontal ? WayInto(area.x, area.x + area.width, room.x, false) : 0,
            vertical ? WayInto(area.y, area.y + area.height, room.y, true) : 0};
}

Vector2 ScrollView::Position() const {
    if (!content) return {0, 1};
    const Rectangle area = ContentArea();
    const Vector2 hidden = area.Size() - View().FindRect()->Size();
    // Content 300 wide in a view of 100 hides 200; with its left edge at -50 the position is 0.25.
    // Content that fits gives the fixed ends instead of a division by almost nothing.
    return {hidden.x > ROUNDING ? -area.x / hidden.x : 0, hidden.y > ROUNDING ? -area.y / hidden.y : 1};
}

void ScrollView::SetPosition(Vector2 position) {
    if (!content) return;
    const Rectangle area = ContentArea();
    const Vector2 hidden = area.Size() - View().FindRect()->Size();
    MoveContent({hidden.x > ROUNDING ? -area.x - hidden.x * position.x : 0,
                 hidden.y > ROUNDING ? -area.y - hidden.y * position.y : 0});
    // Otherwise a view with steps would go back to its former one.
    Settle();
}

float ScrollView::Hidden() const {
    const Rectangle area = ContentArea();
    // Grows from 0 at the beginning: the top for vertical views, the left for others.
    return vertical ? area.Max().y - View().FindRect()->Height() : -area.x;
}

void ScrollView::Settle() {
    constexpr float GLIDE = 0.2F;  // seconds
    if (step <= 0 || !content) return;
    const float glide = (vertical ? velocity.y : -velocity.x) * GLIDE;
    // With steps of 100, 130 hidden and a speed of 200, it would glide to 170 and so rests at step
    // 2. Below 0 it is cut off, since a negative float must not become an unsigned number.
    ShowStep(static_cast<std::size_t>(std::max(std::round((Hidden() + glide) / step), 0.0F)));
}

void ScrollView::ShowStep(std::size_t number) {
    if (step <= 0) return;
    const Vector2 hidden = content ? ContentArea().Size() - View().FindRect()->Size() : Vector2();
    // With 250 hidden and steps of 100, the last is step 3; MoveToStep then stops at 250. ROUNDING
    // keeps a tiny excess from adding a step.
    const float last = std::ceil(std::max(vertical ? hidden.y : hidden.x, 0.0F) / step - ROUNDING);
    resting = std::min(number, static_cast<std::size_t>(std::max(last, 0.0F)));
    velocity = {};
}

void ScrollView::MoveToStep(float share) {
    const Vector2 beyond = ContentArea().Size() - View().FindRect()->Size();
    const float last = std::max(vertical ? beyond.y : beyond.x, 0.0F);
    const float way = std::min(static_cast<float>(resting) * step, last) - Hidden();
    // A share of the way alone would come ever closer without arriving, so the last bit is done at
    // once.
    const float moved = std::abs(way) < 0.1F ? way : way * share;
    MoveContent(vertical ? Vector2{0, moved} : Vector2{-moved, 0});
}

void ScrollView::Reveal(const SceneObject& shown) {
    if (!content || !shown.FindRect()) return;
    const Placement within = View().transform.World().Inverse() * shown.transform.World();
    const Rectangle area = within.Bounds(shown.FindRect()->Area());
    const Rectangle room = View().FindRect()->Area();
    // Of what is higher than the view, the beginning is shown.
    const float lowest = std::max(area.y, area.Max().y - room.height);
    const auto way = [](float low, float high, float from, float to) {
        // The lower edge is checked first, so of something wider than the view the left part is
        // shown.
        if (low < from) return from - low;
        return high > to ? to - high : 0;
    };
    const Vector2 moved{way(area.x, area.Max().x, room.x, room.Max().x),
                        way(lowest, area.Max().y, room.y, room.Max().y)};
    MoveContent(moved);
    const float onwards = vertical ? moved.y : -moved.x;
    if (step <= 0 || onwards == 0) return Settle();
    // The nearest step might cut it off again.
    const float steps = Hidden() / step;
    // Moved onwards to 230 with steps of 100, it goes on to 300, as 200 might hide the far edge
    // again.
    ShowStep(static_cast<std::size_t>(
        std::max(onwards > 0 ? std::ceil(steps - ROUNDING) : std::floor(steps + ROUNDING), 0.0F)));
}

void ScrollView::OnLateFrame() {
    if (!content) return;
    const float seconds = scene.time.realDelta;
    if (dragged) {
        const Vector2 now = content->Rect().AnchoredPosition();
        // The speed follows the finger smoothly: a frame of 0.02 seconds takes over a fifth of the
        // difference. The limit of 1 keeps long frames from overshooting.
        if (seconds > 0) velocity += ((now - lastContent) / seconds - velocity) * std::min(seconds * 10, 1.0F);
        lastContent = now;
    } else if (const float returned = 1 - std::exp(-RETURNING * seconds); step > 0) {
        MoveToStep(returned);
    } else {
        const Vector2 back = WayBack();
        const auto move = [&](float& speed, float way) {
            // Beyond its end the speed dies away far faster, so that the way back wins.
            speed *= way == 0 ? std::pow(SLOWING, seconds) : std::exp(-2 * RETURNING * seconds);
            if (!hasInertia || std::abs(speed) < STANDING) speed = 0;
            const bool arrives = std::abs(way) < 0.1F;
            return speed * seconds + (arrives ? way : way * returned);
        };
        MoveContent({move(velocity.x, back.x), move(velocity.y, back.y)});
    }
    const Vector2 position = Position();
    if (position == lastPosition) return;
    lastPosition = position;
    Moved.Raise(position);
}

void ScrollView::MarkFarChildren() const {
    if (!content || !IsActive()) return;
    const Rectangle seen = View().FindRect()->Area();
    const Rectangle near = View().transform.World().Bounds(seen.Grown(std::max(seen.width, seen.height) / 2));
    for (const auto& child : content->Children()) {
        RectTransform* rect = child->FindRect();
        if (!rect) continue;
        const bool isNear = child->transform.World().Bounds(rect->Area()).Overlaps(near);
        rect->farFrame = isNear ? 0 : scene.time.frame;
    }
}

void ScrollView::OnDisabled() {
    // A disabled view is passed over when events are told, so OnDragEnd may not come to end the
    // drag.
    dragged = false;
    velocity = {};
}

void ScrollView::OnScroll(PointerEvent& event) {
    if (!content) return;
    Vector2 notches = event.scrolled;
    // One notch down moves a purely horizontal view to the right.
    if (!vertical && notches.x == 0) notches.x = -notches.y;
    if (step > 0) {
        const float way = vertical ? -notches.y : notches.x;
        // The number is unsigned: one less than 0 would wrap round to a huge step.
        if (way > 0 || resting > 0) ShowStep(way > 0 ? resting + 1 : resting - 1);
        return event.Take();
    }
    const Vector2 before = content->Rect().AnchoredPosition();
    MoveContent({-notches.x * NOTCH, -notches.y * NOTCH});
    // Both moves happen at once, so the wheel shows no gap beyond the end.
    MoveContent(WayBack());
    velocity = {};
    // At its end, a list around this one may go on.
    if (content->Rect().AnchoredPosition() != before) event.Take();
}

Vector2 ScrollView::PointerIn(const PointerEvent& event) const {
    // The viewport does not move with the content, so the pointer's place stays comparable
    // throughout a drag.
    return View().transform.ToLocal(event.world);
}

void ScrollView::OnDragBegin(PointerEvent& event) {
    const Vector2 way = event.position - event.start;
    const bool isLevel = std::abs(way.x) > std::abs(way.y);
    // A drag across its direction is not taken and rises to a view around this one. Exactly
    // diagonal counts as vertical.
    dragged = content && (isLevel ? horizontal : vertical);
    if (!dragged) return;
    event.Take();
    velocity = {};
    dragStart = PointerIn(event);
    contentStart = lastContent = content->Rect().AnchoredPosition();
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (!dragged || !content) return;
    // Reckoned from the start of the drag, not from the last event, so the resistance added below
    // does not pile up.
    MoveContent(contentStart + PointerIn(event) - dragStart - content->Rect().AnchoredPosition());
    const Vector2 back = WayBack();
    const Vector2 room = View().FindRect()->Size();
    MoveContent({back.x == 0 ? 0 : back.x - Resist(back.x, room.x), back.y == 0 ? 0 : back.y - Resist(back.y, room.y)});
}

void ScrollView::OnDragEnd(PointerEvent&) {
    dragged = false;
    // The speed of the drag chooses the step; without steps it is kept, and OnLateFrame glides on
    // with it.
    Settle();
}

}  // namespace zandrel
