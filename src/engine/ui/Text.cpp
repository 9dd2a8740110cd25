/*
 * Turns a string into letters on the screen in steps: shaping, then measuring or layout, then a
 * picture that is drawn. Each step is kept in the cache beside what it was made from and is made
 * again when that differs. Drawing, clicks and sizes ask Layout or the measures, which ask Shaped
 * first, so changes to public fields such as the style are noticed at the next use.
 */
#include "engine/ui/Text.h"

#include <algorithm>

#include "core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/text/Fonts.h"
#include "engine/text/LineBreaker.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextPicture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LayoutGroup.h"

namespace zandrel {

/// Each part is made from the one before it.
struct Text::Cache {
    // What the shaped text depends on besides the source. The versions tell when fonts have
    // changed behind the same pointer.
    struct Writing {
        const FontFamily* fonts = nullptr;
        unsigned version = 0;
        unsigned sharedVersion = 0;
        bool inCapitals = false;
        bool operator==(const Writing& other) const = default;
    };

    Writing writing;
    std::shared_ptr<const ShapedText> shaped;

    struct Measure {
        TextStyle style;
        float width = 0;  // that it was measured for
        std::optional<float> result;
    };
    Measure preferredWidth;
    Measure preferredHeight;

    TextStyle style;
    Vector2 room;
    std::optional<TextLayout> layout;

    TextPicture picture;
};

Text::Text(std::string_view plain, float size)
    : shared(scene.System<Fonts>()), source(plain), cache(std::make_unique<Cache>()) {
    style.size = size;
    catchesPointer = false;
}

Text::~Text() = default;

void Text::Set(std::string_view text, bool isMarked) {
    if (source == text && marked == isMarked) return;
    const bool follows = FollowsText();
    source = text;
    marked = isMarked;
    // The source is no part of Writing, so the shaped text has to be dropped by hand. Shaped then
    // drops the layout and the measures with it.
    cache->shaped = nullptr;
    Wake();
    if (follows) FollowText();
}

void Text::FollowText() {
    const float width = PreferredWidth();
    // The size is remembered so that FollowsText can tell later whether the rectangle still has
    // it.
    followed = {width, PreferredHeight(width)};
    rect.SetSizeDelta(*followed);
}

void Text::FollowAgain() {
    Wake();
    if (FollowsText()) FollowText();
}

TextStyle Text::StyleInUse() const {
    TextStyle used = style;
    const Canvas* canvas = CanvasOf(object);
    const float smallest = canvas ? canvas->SmallestText() : 0;
    used.readableSize = std::max(style.readableSize, smallest);
    if (used.size >= smallest) return used;
    // With a size of 12 on a canvas that asks for 15, the size becomes 15 and an unset
    // smallestSize becomes 12.
    if (used.smallestSize <= 0) used.smallestSize = used.size;
    used.size = smallest;
    return used;
}

bool Text::FollowsText() const {
    // The comparison is exact: any other size delta ends the following until FollowText is called
    // again.
    if (!followed || *followed != rect.SizeDelta()) return false;
    return !object.Parent() || !LayoutGroup::Of(*object.Parent());
}

const FontFamily& Text::FontsInUse() const {
    if (fonts) return *fonts;
    return display ? *shared.display : *shared.text;
}

const std::shared_ptr<const ShapedText>& Text::Shaped() const {
    const FontFamily& family = FontsInUse();
    const Cache::Writing writing{&family, family.Version(), shared.Version(), display};
    if (!cache->shaped || cache->writing != writing) {
        constexpr std::size_t MOST_BYTES = 16384;  // one of megabytes would hold up the game
        const std::string_view shown = CutView(source, MOST_BYTES);
        MarkedText text = marked ? MarkedText::Read(shown) : MarkedText::Plain(shown);
        if (display) text = text.InCapitals(shared.Culture());
        cache->shaped = std::make_shared<const ShapedText>(shared.shaper.Shape(std::move(text), family));
        cache->writing = writing;
        // The layout and the measures are checked only against style and size, so they would not
        // notice the new letters.
        cache->layout.reset();
        cache->preferredWidth.result.reset();
        cache->preferredHeight.result.reset();
    }
    return cache->shaped;
}

const TextLayout& Text::Layout() const {
    const auto& shaped = Shaped();
    const Vector2 room = rect.Size();
    TextStyle wanted = StyleInUse();
    // Its size may be rounded, or older than its style.
    if (style.wraps && FollowsText()) wanted.wraps = false;
    if (!cache->layout || cache->style != wanted || cache->room != room) {
        cache->layout.emplace(shaped, wanted, room, shared.shaper);
        cache->style = wanted;
        cache->room = room;
        // The picture belongs to the layout that was just replaced.
        cache->picture.Forget();
    }
    return *cache->layout;
}

float Text::PreferredWidth() const {
    const ShapedText& text = *Shaped();
    const TextStyle used = StyleInUse();
    Cache::Measure& known = cache->preferredWidth;
    if (!known.result || known.style != used) {
        // The line breaker counts in units of the letter size: a width of 6.5 at size 18 needs 117
        // units.
        known = {used, 0, LineBreaker(text, 0, false).Width() * used.size};
    }
    return *known.result;
}

float Text::PreferredHeight(float width) const {
    const ShapedText& text = *Shaped();
    const TextStyle used = StyleInUse();
    Cache::Measure& known = cache->preferredHeight;
    if (!known.result || known.style != used || known.width != width) {
        // The room is divided by the size for the same reason: 180 units at size 18 are a width of
        // 10.
        const LineBreaker lines(text, width / used.size, used.wraps);
        known = {used, width, lines.Height() * used.size * used.lineHeight};
    }
    return *known.result;
}

void Text::Wish(LayoutAxis axis, SizeWish& wish) const {
    if (axis == LayoutAxis::X) {
        wish.preferred = PreferredWidth();
    } else {
        // The height depends on the present width, so the width has to be settled before this axis
        // is asked. It is also the least, as fewer units would not hold the lines.
        wish.least = wish.preferred = PreferredHeight(rect.Width());
    }
}

Vector2 Text::ToLayout(Vector2 own) const {
    const Rectangle area = rect.Area();
    // Heights grow upwards and the layout starts at the upper left corner. In an area from (-100,
    // -20) to (100, 20), the point (-90, 15) becomes (10, -5).
    return own - Vector2{area.x, area.y + area.height};
}

Rectangle Text::Area() const {
    const Rectangle area = rect.Area();
    Rectangle lines = Layout().Bounds();
    lines.x += area.x;
    lines.y += area.y + area.height;
    // Letters reach a little beyond their lines.
    return area.Union(lines.Grown(Layout().Size() / 2 + Paint().outline));
}

TextPaint Text::Paint() const {
    const FontFamily& family = FontsInUse();
    TextPaint paint{.color = color * tint,
                    .outline = outline,
                    .outlineColor = outlineColor,
                    .underlined = underlined,
                    .sharp = family.sharp};
    if (display) {
        if (!family.Fonts().empty()) paint.thinFont = family.Fonts().front().get();
        // Both follow the size of the layout: at 50 the weight is 1.4 and the outline 8. An
        // outline set by the caller stays as it is.
        paint.weight = style::DISPLAY_WEIGHT * Layout().Size();
        if (outline == 0) paint.outline = style::DISPLAY_OUTLINE * Layout().Size();
    }
    return paint;
}

void Text::Draw(QuadList& quads, float alpha) const {
    TextPaint paint = Paint();
    paint.color.a *= alpha;
    if (paint.color.a <= 0 || source.empty()) return;
    const TextLayout& layout = Layout();
    const Rectangle area = rect.Area();
    Placement place = transform.World();
    // The layout counts from the upper left corner, so the placement's origin is moved there,
    // through the object's own turn and scale.
    place.origin = place * Vector2{area.x, area.y + area.height};
    cache->picture.Draw(quads, place, layout, paint, shared.atlas);
}

void Text::OnPointerClick(PointerEvent& event) {
    // The name is held here, so it outlives a listener that sets another text.
    const std::string link = Layout().LinkAt(ToLayout(transform.ToLocal(event.world)));
    if (link.empty() || !LinkClicked.HasListeners()) return;
    event.Take();
    LinkClicked.Raise(link);
}

}  // namespace zandrel
