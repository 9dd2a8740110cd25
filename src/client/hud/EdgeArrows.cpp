/*
 * Points to targets out of view with arrows near the edge. In each frame PointTo is called for
 * each target, then Settle once to hide the arrows nobody asked for. The way to the target is
 * first stretched to the edge, then shortened or shifted around panels, thumbs, the player's name
 * and the corners, and turned aside from arrows placed earlier in the frame. Places are kept
 * relative to the middle of the view, so arrows travel with the camera.
 */
#include "client/hud/EdgeArrows.h"

#include <algorithm>
#include <cmath>

#include "client/hud/CoveredByThumbs.h"
#include "client/hud/CoveredCorners.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SortingGroup.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

constexpr float GLIDE_SECONDS = 0.2F;
constexpr float DEGREES = 57.29578F;

bool IsPlayedByThumbs(Scene& scene) {
    // What thumbs cover counts for 0.1 seconds after it was last told, so old circles lapse by
    // themselves.
    return scene.System<CoveredByThumbs>().toldAt >= scene.time.now - 0.1;
}

/// By the bar of a phone at the lower edge, in cells.
float CoveredBelow(const Camera& camera) {
    const float free = camera.ScreenToWorld(camera.scene.screen.SafeArea().Min()).y;
    return std::max(0.0F, free - camera.WorldArea().y);
}

/// On the way from the middle of the view, as far as wished, or less where a thumb lies.
float BeforeThumbs(const Camera& camera, Vector2 direction, float wished, float reach) {
    const auto& covered = camera.scene.System<CoveredByThumbs>();
    if (!IsPlayedByThumbs(camera.scene)) return wished;
    const Vector2 middle = camera.WorldArea().Centre();
    // Pixels per cell, measured between two points one cell apart, because the circles come in
    // pixels.
    const float cell = (camera.WorldToScreen(middle + Vector2{1, 0}) - camera.WorldToScreen(middle)).x;
    float distance = wished;
    for (const CoveredByThumbs::Circle& thumb : covered.circles) {
        const Vector2 way = camera.ScreenToWorld(thumb.middle) - middle;
        const float along = way.x * direction.x + way.y * direction.y;
        const float radius = thumb.radius / cell + reach;
        // Half the stretch of the ray inside the circle. If the ray misses, this is 0 and the test
        // below can't hold. With the thumb's middle 5 along the ray and a radius of 2, a wish of 6
        // is cut to 3, while 8 lies beyond the thumb and stays.
        const float halfChord = std::sqrt(std::max(0.0F, radius * radius - way.SquaredLength() + along * along));
        if (distance > along - halfChord && distance < along + halfChord) distance = along - halfChord;
    }
    return distance;
}

/// The same place, from the middle of the view, or one below what lies in an upper corner.
Vector2 BelowCorners(const Camera& camera, Vector2 place, float reach) {
    const Vector2 middle = camera.WorldArea().Centre();
    for (const Rectangle& pixels : camera.scene.System<CoveredCorners>().areas) {
        const Rectangle covered =
            Rectangle::Between(camera.ScreenToWorld(pixels.Min()) - middle, camera.ScreenToWorld(pixels.Max()) - middle)
                .Grown(reach);
        // An empty area would gain a size by growing, so it is ruled out by its pixels. The new y
        // is the lower edge, already lowered by reach.
        if (!pixels.Empty() && covered.Contains(place)) place.y = covered.y;
    }
    return place;
}

/// The same place, from the middle of the view, or one beside the player's own name and what is counted above it.
Vector2 BesideOwnName(Vector2 place, float reach) {
    constexpr float HALF_WIDTH = 1.2F;
    constexpr float LOWER_EDGE = 0.8F;
    constexpr float UPPER_EDGE = 3;
    const float aside = HALF_WIDTH + reach;
    // With a reach of 1 the arrow must keep 2.2 from the middle: {0.5, 2} moves to {2.2, 2}, and
    // an x of exactly 0 goes to the right.
    if (place.y < LOWER_EDGE || place.y > UPPER_EDGE || std::abs(place.x) >= aside) return place;
    return {place.x < 0 ? -aside : aside, place.y};
}

Vector2 Turned(Vector2 way, float degrees) {
    const float sine = std::sin(degrees / DEGREES);
    const float cosine = std::cos(degrees / DEGREES);
    return {way.x * cosine - way.y * sine, way.x * sine + way.y * cosine};
}

}  // namespace

// Divides by the larger share, so the result touches the nearest edge in that direction. In a view
// of 16 by 9, {16, 4.5} has the shares 2 and 1 and becomes {8, 2.25}. A place in the very middle
// has no direction and gives zero.
Vector2 WayToEdge(const Camera& camera, Vector2 place) {
    const Rectangle view = camera.WorldArea();
    const Vector2 way = place - view.Centre();
    const Vector2 shares = way / (view.Size() / 2);
    const float farthest = std::max(std::abs(shares.x), std::abs(shares.y));
    return farthest > 0 ? way / farthest : Vector2{};
}

void EdgeArrows::PointTo(int id, Vector2 target, float margin) {
    const Vector2 seen = camera.WorldToViewport(target);
    // With a margin of 0.1, a target between 0.1 and 0.9 on both axes counts as seen and gets no
    // arrow.
    const auto isWithin = [margin](float share) { return share >= margin && share <= 1 - margin; };
    if (isWithin(seen.x) && isWithin(seen.y)) return;
    Arrow& arrow = GetOrCreateArrow(id);
    Place(arrow, target);
    // Set after Place, or the arrow would find its own last place taken and turn away from it.
    arrow.isWanted = true;
}

// Looks for the arrow in use for this id, then for an idle one, and only then makes a new one.
// Adding to the list may move its elements, so the reference holds only until the next arrow is
// made.
EdgeArrows::Arrow& EdgeArrows::GetOrCreateArrow(int id) {
    const auto isActive = [](const Arrow& arrow) { return arrow.renderer->object.IsActive(); };
    auto found = std::ranges::find_if(arrows, [&](const Arrow& arrow) { return isActive(arrow) && arrow.id == id; });
    if (found != arrows.end()) return *found;
    found = std::ranges::find_if_not(arrows, isActive);
    if (found == arrows.end()) {
        SceneObject& made = parent.Child("EdgeArrow");
        made.Add<SortingGroup>().order = look.order;
        auto& renderer = made.Add<SpriteRenderer>(look.picture);
        renderer.color = look.color;
        renderer.SetLayer("Projectiles");
        SceneObject* companion = nullptr;
        if (look.addCompanion) look.addCompanion(*(companion = &made.Child("Companion")));
        arrows.push_back({&renderer, companion});
        found = arrows.end() - 1;
    }
    found->renderer->object.SetActive(true);
    found->id = id;
    // Zero marks the arrow as new, so Place sets it down at once and does not let it glide over
    // from a former target.
    found->fromMiddle = {};
    return *found;
}

/// From the middle.
Vector2 EdgeArrows::PlaceFor(Vector2 wayToEdge) const {
    Vector2 place = PlaceBetweenPanels(wayToEdge);
    // The companion stands to the side of the arrow, so its inset counts here as well.
    if (IsPlayedByThumbs(camera.scene)) place = BesideOwnName(place, look.companionInset + look.reach);
    return BelowCorners(camera, place, look.reach);
}

/// As near to it as those leave room that were placed before in this frame.
Vector2 EdgeArrows::PlaceBesideOthers(Vector2 wayToEdge) const {
    constexpr float APART = 1.7F;  // cells
    constexpr int STEP = 2;        // degrees
    constexpr int OPPOSITE = 180;
    const Vector2 middle = camera.WorldArea().Centre();
    const Vector2 wished = PlaceFor(wayToEdge);
    Vector2 place = wished;
    const auto isTaken = [&](const Arrow& other) { return other.isWanted && Distance(other.wanted, place) < APART; };
    // Tries 2, -2, 4, -4 degrees and so on up to 180 each way. If everything is taken, the arrows
    // overlap at the wished place.
    for (int turn = STEP; std::ranges::any_of(arrows, isTaken); turn = turn > 0 ? -turn : STEP - turn) {
        if (turn > OPPOSITE) return wished;
        place = PlaceFor(WayToEdge(camera, middle + Turned(wayToEdge, static_cast<float>(turn))));
    }
    return place;
}

/// The view is low: above and below, an arrow would cover whoever stands there, or lie behind the player's abilities or
/// what the match tells.
Vector2 EdgeArrows::PlaceBetweenPanels(Vector2 wayToEdge) const {
    constexpr float LEAST_INSET = 1.5F;
    constexpr float OFF_THE_MIDDLE = 3.5F;
    constexpr float HALF_WIDTH = 4.6F;  // of the abilities, and of what the match tells at the top
    constexpr float ON_PHONES = 6.2F;
    constexpr float ABILITIES = 3.3F;  // how far they reach into the view
    constexpr float RESOURCES = 2.1F;  // which are all that lies there where thumbs have the abilities
    constexpr float SCORES = 2;
    const float below = (IsPlayedByThumbs(camera.scene) ? RESOURCES : ABILITIES) + CoveredBelow(camera);
    const float toEdge = wayToEdge.Length();
    // A distance in the look goes before its inset. With the edge 8 away and an inset of 5, the
    // arrow stands at 3.5, not 3; the next line keeps it 1.5 inside the edge.
    const float wished = look.distance > 0 ? look.distance : std::max(toEdge - look.inset, OFF_THE_MIDDLE);
    const float distance = std::min(wished, toEdge - LEAST_INSET);
    const Vector2 direction = wayToEdge.Normalized();
    const float height = direction.y * distance;
    // With a halfHeight of 5 and no bar below, heights from -1.7 to 3 are free where thumbs are
    // not in play.
    const float free = std::clamp(height, below - camera.halfHeight, camera.halfHeight - SCORES);
    const float halfWidth = IsPlayedByThumbs(camera.scene) ? ON_PHONES : HALF_WIDTH;
    const bool isBeside = std::abs(direction.x) * distance >= halfWidth;
    if (isBeside || free == height) return direction * BeforeThumbs(camera, direction, distance, look.reach);
    // Dividing by direction.y gives the distance at which the ray reaches the free height, so the
    // arrow stays on the line to its target.
    if (IsPlayedByThumbs(camera.scene))
        return direction * BeforeThumbs(camera, direction, free / direction.y, look.reach);
    // Only the height gives way: the direction {0.6, 0.8} at distance 5 and a free height of 3
    // give {3, 3}.
    return {direction.x * distance, free};  // beside each other, however many come from one side
}

void EdgeArrows::Place(Arrow& arrow, Vector2 target) const {
    constexpr double PULSE_SECONDS = 1;
    constexpr float PULSE = 0.33F;
    const Vector2 way = WayToEdge(camera, target);
    arrow.wanted = PlaceBesideOthers(way);
    const SceneTime& time = arrow.renderer->scene.time;
    const bool isNew = arrow.fromMiddle == Vector2{};
    // The exponent makes the glide independent of the frame rate: after 0.2 seconds about 95
    // percent of the way is done.
    const float share = look.glides && !isNew ? 1 - std::exp(-3 * time.delta / GLIDE_SECONDS) : 1;
    arrow.fromMiddle += (arrow.wanted - arrow.fromMiddle) * share;

    const Vector2 middle = camera.transform.Position().Flat();
    const Vector2 direction = way.Normalized();
    Transform& place = arrow.renderer->transform;
    place.SetPosition(middle + arrow.fromMiddle);
    // Turned by the way to the target, even where the arrow itself had to stand aside.
    place.SetRotation(std::atan2(direction.y, direction.x) * DEGREES);
    if (look.pulses) {
        // Runs up for one second and down for the next: the scale is 1.165 at 0.5 seconds, 1.33 at
        // 1, and 1.165 again at 1.5.
        const double turn = std::fmod(time.now / PULSE_SECONDS, 2);
        place.SetLocalScale(1 + PULSE * static_cast<float>(turn < 1 ? turn : 2 - turn));
    }
    if (arrow.companion) {
        // On the side away from the target, and upright although the arrow above it is turned.
        const float aside = direction.x > 0 ? -look.companionInset : look.companionInset;
        arrow.companion->transform.SetPosition(middle + arrow.fromMiddle + Vector2{aside, 0});
        arrow.companion->transform.SetRotation(0);
    }
}

// Must follow the last PointTo of a frame. Clearing the marks lets the next frame start with no
// place taken.
void EdgeArrows::Settle() {
    for (Arrow& arrow : arrows) {
        if (!arrow.isWanted) arrow.renderer->object.SetActive(false);
        arrow.isWanted = false;
    }
}

}  // namespace zandrel
