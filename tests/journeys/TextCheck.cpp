/*
 * Looks for faults in the texts that a player can see: too large, too small, cut, overlapping,
 * outside or too faint. FindTexts walks the scene and keeps what the free IsSeen accepts, each as
 * a ShownText that has measured its letters in pixels. FindTextFaults judges by these measures
 * alone, while FindFaintTexts also needs a picture, which has to show the same scene at the same
 * size. Both return one line for each fault, and an empty string if there is none.
 */
#include "TextCheck.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <vector>

#include "core/Format.h"
#include "engine/draw/PngFile.h"
#include "engine/draw/Screen.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/text/TextLayout.h"
#include "engine/text/Utf16.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Surroundings.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

// Holds references to the text and its canvas, so it must not outlive the scene. The text needs a
// canvas above it, which the free IsSeen checks before it makes one.
struct ShownText {
    explicit ShownText(const Text& shown)
        : text(shown), canvas(*shown.object.FindInParents<Canvas>()), around(SurroundingsOf(shown.object)) {
        const Rectangle rect = text.rect.Area();
        const Rectangle bounds = text.Layout().Bounds();
        // The upper left corner, from which the layout measures its bounds; lines further down
        // have a smaller y.
        const Vector2 corner{rect.x, rect.y + rect.height};
        area =
            InPixels(text.transform.World().Bounds(Rectangle::Between(corner + bounds.Min(), corner + bounds.Max())));
        // The largest overhang on the left, right, top and bottom. In a room of 100 by 20, letters
        // from 0 to 104 across and from -18 to 0 in height give 4, from the right. Below zero
        // there is room on all sides.
        excess = std::max({-bounds.x, bounds.Max().x - rect.width, bounds.Max().y, -bounds.y - rect.height});
        // The length of one canvas unit on the screen turns the size of the layout into pixels: 20
        // units at half a pixel each are 10.
        pixels = text.Layout().Size() * (ToScreen(corner + Vector2{0, 1}) - ToScreen(corner)).Length();
    }

    Vector2 ToScreen(Vector2 own) const { return canvas.WorldToScreen(text.transform.ToWorld(own)); }
    Rectangle InPixels(const Rectangle& inWorld) const {
        return Rectangle::Between(canvas.WorldToScreen(inWorld.Min()), canvas.WorldToScreen(inWorld.Max()));
    }
    bool IsSeen() const {
        const Rectangle screen{0, 0, text.scene.screen.Size().x, text.scene.screen.Size().y};
        // The clip is given in the world, so it is compared with the text there and not with area,
        // which is in pixels.
        const Rectangle inWorld = text.transform.World().Bounds(text.Area());
        return around.alpha > 0.1F && text.color.a > 0.1F && area.Overlaps(screen) &&
               (!around.clip || around.clip->Overlaps(inWorld)) && !IsCovered() && !IsBehindAnotherScreen();
    }
    /// Such as the console, which has a canvas of its own.
    bool IsBehindAnotherScreen() const {
        // Goes through what lies at the centre of the text. An image more than half opaque hides
        // it if it comes before anything of the text's own canvas.
        for (const SceneObject* touched : text.scene.System<Interface>().ObjectsAt(area.Centre())) {
            if (touched->FindInParents<Canvas>() == &canvas) return false;
            const auto* image = touched->Find<Image>();
            if (image && image->color.a > 0.5F) return true;
        }
        return false;
    }
    /// Such as by the scrim of a dialog. What stands before it beside it, such as its ground, does not cover it.
    bool IsCovered() const {
        const SceneObject* topmost = canvas.ObjectAt(area.Centre());
        if (!topmost) return false;
        const SceneObject* branch = &text.object;
        // Climbs until the branch is the topmost object or a sibling of it. Siblings with a higher
        // index are drawn later: a scrim at 2 covers a text whose panel is at 1, a ground at 0
        // does not. A text that climbs to the root without meeting either counts as covered.
        while (branch && branch != topmost && branch->Parent() != topmost->Parent())
            branch = branch->Parent();
        if (!branch) return !IsBelow(*topmost);
        return branch != topmost && branch->SiblingIndex() < topmost->SiblingIndex();
    }
    /// By the edge of what is scrolled.
    bool IsCutOff() const {
        const Rectangle inside = SeenArea();
        // With less than 80 percent in view it is cut off: 75 of 100 pixels in width are too few,
        // 85 are enough.
        return inside.width * inside.height < area.width * area.height * 0.8F;
    }
    Rectangle SeenArea() const { return around.clip ? area.Overlap(InPixels(*around.clip)) : area; }
    bool IsBelow(const SceneObject& other) const {
        const SceneObject* above = &text.object;
        while (above && above != &other)
            above = above->Parent();
        return above != nullptr;
    }
    bool CutsWords() const {
        if (text.style.shortens) return false;
        const std::u16string& words = text.Layout().Text().marked.text;
        const auto isLetter = [&](std::size_t place) {
            constexpr char16_t AFTER_CYRILLIC = 0x530;  // in other scripts a line may end anywhere
            const char16_t letter = words[place];
            return letter < 0x80 ? std::isalpha(letter) != 0 : letter > 0xBF && letter < AFTER_CYRILLIC;
        };
        return std::ranges::any_of(text.Layout().Lines(), [&](const TextLayout::Line& line) {
            // A line that ends between two letters splits a word, one that ends before a space
            // does not. The first two conditions keep both places within the text, as a line can
            // be empty and the last one has nothing after it.
            return line.end > line.begin && line.end < words.size() && isLetter(line.end - 1) && isLetter(line.end);
        });
    }
    std::string Words() const {
        std::string words = ToUtf8(text.Layout().Text().marked.text);
        // Keeps a report on one line, however many lines the text has.
        std::replace(words.begin(), words.end(), '\n', '|');
        return words;
    }
    std::string Place() const {
        std::string place;
        const SceneObject* above = &text.object;
        // At most six names, with the text's own as the last, which is enough to find it in the
        // scene.
        for (int i = 0; i < 6 && above; ++i, above = above->Parent())
            place = above->name + "/" + place;
        return place;
    }

    const Text& text;
    const Canvas& canvas;
    Surroundings around;
    Rectangle area;  // of the letters, in pixels
    float excess;    // over its room, in units of the canvas
    float pixels;    // the size of its letters
};

std::vector<ShownText> FindTexts(const Scene& scene) {
    std::vector<ShownText> texts;
    for (const auto& root : scene.Roots()) {
        root->ForEachBelow<Text>(SceneObject::Finding::ACTIVE, [&](const Text& text) {
            if (IsSeen(text)) texts.emplace_back(text);
        });
    }
    return texts;
}

// --- Contrast --------------------------------------------------------------------------------------------------------

/// How bright it looks, from 0 to 1.
float Luminance(const Pigment& pixel) {
    const auto linear = [](int value) { return std::pow(static_cast<float>(value) / 255, 2.2F); };
    // The weights add up to 1, so white gives 1 and black 0. Green counts most, as it does for the
    // eye.
    return 0.2126F * linear(pixel.r) + 0.7152F * linear(pixel.g) + 0.0722F * linear(pixel.b);
}

float Contrast(float one, float other) {
    constexpr float STRAY_LIGHT = 0.05F;
    // The order of the two does not matter. Equal ones give 1, black and white 1.05 / 0.05 = 21,
    // and the added light keeps the divisor above zero.
    return (std::max(one, other) + STRAY_LIGHT) / (std::min(one, other) + STRAY_LIGHT);
}

/// Letters cover less than half of their line: its middle value is what they stand on, and those that differ most from
/// it are their own.
float ContrastOf(const ShownText& shown, const PicturePixels& picture) {
    constexpr std::size_t STRONGEST = 20;  // one in so many
    std::vector<float> found;
    // Keeps the loops inside the picture where a text reaches over its edge.
    const auto within = [](float value, int size) { return std::clamp(static_cast<int>(value), 0, size); };
    for (int y = within(shown.area.Min().y, picture.height); y < within(shown.area.Max().y, picture.height); ++y) {
        for (int x = within(shown.area.Min().x, picture.width); x < within(shown.area.Max().x, picture.width); ++x) {
            // The rows of the picture begin at the top while y grows upwards, hence the turned
            // row.
            found.push_back(
                Luminance(picture.pixels[static_cast<std::size_t>((picture.height - 1 - y) * picture.width + x)]));
        }
    }
    // Nothing of it is in the picture; 0 is below any limit, so it gets reported.
    if (found.empty()) return 0;
    std::ranges::sort(found);
    // Of 1000 sorted values, number 500 is the ground, and 50 and 949 are compared with it. Both
    // ends are tried, as letters may be darker or brighter, and the outermost twentieth is passed
    // over so that a few odd pixels decide nothing.
    const float ground = found[found.size() / 2];
    return std::max(Contrast(found[found.size() / STRONGEST], ground),
                    Contrast(found[found.size() - 1 - found.size() / STRONGEST], ground));
}

}  // namespace

std::string FindFaintTexts(const Scene& scene, const PicturePixels& picture) {
    constexpr float FAINT = 2;
    std::string faults;
    for (const ShownText& shown : FindTexts(scene)) {
        if (shown.IsCutOff() || shown.around.alpha < 0.9F) continue;  // it comes or goes
        const float contrast = ContrastOf(shown, picture);
        if (contrast < FAINT)
            faults += Format("{0} \"{1}\" has a contrast of {2}\n", shown.Place(), shown.Words(), contrast);
    }
    return faults;
}

bool IsSeen(const Text& text) {
    const Canvas* canvas = text.object.FindInParents<Canvas>();
    // Rules out what could not be measured before a ShownText is made, above all a text without a
    // canvas.
    if (!text.IsActive() || text.GetText().empty() || !canvas || !canvas->FillsScreen()) return false;
    return ShownText(text).IsSeen();
}

std::string FindTextFaults(const Scene& scene, float smallestPixels) {
    std::string faults;
    const auto report = [&](const ShownText& shown, const std::string& fault) {
        faults += Format("{0} \"{1}\" {2}\n", shown.Place(), shown.Words(), fault);
    };
    // Narrower than the whole screen that IsSeen goes by, so a text under a camera is still seen,
    // and reported.
    const Rectangle screen = scene.screen.SafeArea();
    const std::vector<ShownText> texts = FindTexts(scene);
    for (const ShownText& shown : texts) {
        const Rectangle inside = shown.area.Overlap(screen);
        if (shown.excess > 3) report(shown, Format("is too large by {0}", shown.excess));
        if (shown.CutsWords()) report(shown, "is cut within a word");
        if (shown.pixels < smallestPixels) report(shown, Format("is {0} pixels high", shown.pixels));
        // Clipped texts are left out, since what scrolls may reach over the edge. Two pixels are
        // allowed for rounding.
        if (!shown.around.clip && (inside.width < shown.area.width - 2 || inside.height < shown.area.height - 2))
            report(shown, "lies partly outside");
    }
    for (auto first = texts.begin(); first != texts.end(); ++first) {
        // Starts behind the first, so that each pair is compared once and no text with itself.
        for (auto second = first + 1; second != texts.end(); ++second) {
            const Rectangle one = first->SeenArea();
            const Rectangle other = second->SeenArea();
            if (&first->canvas != &second->canvas || !one.Overlaps(other)) continue;
            const Rectangle both = one.Overlap(other);
            // Boxes may touch a little: a shared strip of 10 by 4 pixels passes, one of 10 by 5 is
            // reported.
            if (both.width > 3 && both.height > 4) report(*first, Format("meets \"{0}\"", second->Words()));
        }
    }
    return faults;
}

}  // namespace zandrel
