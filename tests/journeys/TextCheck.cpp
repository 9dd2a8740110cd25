#include "TextCheck.h"

#include <algorithm>
#include <vector>

#include "core/Format.h"
#include "engine/draw/Screen.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/text/TextLayout.h"
#include "engine/text/Utf16.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Element.h"
#include "engine/ui/Surroundings.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

constexpr float SMALLEST_PIXELS = 7.5F;

struct ShownText {
    explicit ShownText(const Text& shown)
        : text(shown), canvas(*shown.object.FindInParents<Canvas>()), around(SurroundingsOf(shown.object)) {
        const Rectangle rect = text.rect.Area();
        const Rectangle bounds = text.Layout().Bounds();
        const Vector2 corner{rect.x, rect.y + rect.height};
        area = Rectangle::Between(ToScreen(corner + bounds.Min()), ToScreen(corner + bounds.Max()));
        excess = std::max({-bounds.x, bounds.Max().x - rect.width, bounds.Max().y, -bounds.y - rect.height});
        pixels = text.Layout().Size() * (ToScreen(corner + Vector2{0, 1}) - ToScreen(corner)).Length();
    }

    Vector2 ToScreen(Vector2 own) const { return canvas.WorldToScreen(text.transform.ToWorld(own)); }
    bool IsSeen() const {
        const Rectangle screen{0, 0, text.scene.screen.Size().x, text.scene.screen.Size().y};
        const Rectangle inWorld = text.transform.World().Bounds(text.Area());
        return around.alpha > 0.1F && text.color.a > 0.1F && area.Overlaps(screen) &&
               (!around.clip || around.clip->Overlaps(inWorld)) && !IsCovered();
    }
    /// Such as by the scrim of a dialog. What stands before it beside it, such as its ground, does not cover it.
    bool IsCovered() const {
        const SceneObject* topmost = canvas.ObjectAt(area.Centre());
        if (!topmost) return false;
        const SceneObject* branch = &text.object;
        while (branch && branch != topmost && branch->Parent() != topmost->Parent())
            branch = branch->Parent();
        if (!branch) return !IsBelow(*topmost);
        return branch != topmost && branch->SiblingIndex() < topmost->SiblingIndex();
    }
    bool IsBelow(const SceneObject& other) const {
        const SceneObject* above = &text.object;
        while (above && above != &other)
            above = above->Parent();
        return above != nullptr;
    }
    std::string Words() const {
        std::string words = ToUtf8(text.Layout().Text().marked.text);
        std::replace(words.begin(), words.end(), '\n', '|');
        return words;
    }
    std::string Place() const {
        std::string place;
        const SceneObject* above = &text.object;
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

}  // namespace

bool IsSeen(const Text& text) {
    const Canvas* canvas = text.object.FindInParents<Canvas>();
    if (!text.IsActive() || text.GetText().empty() || !canvas || !canvas->FillsScreen()) return false;
    return ShownText(text).IsSeen();
}

std::string FindTextFaults(const Scene& scene) {
    std::string faults;
    const auto report = [&](const ShownText& shown, const std::string& fault) {
        faults += Format("{0} \"{1}\" {2}\n", shown.Place(), shown.Words(), fault);
    };
    const Rectangle screen{0, 0, scene.screen.Size().x, scene.screen.Size().y};
    const std::vector<ShownText> texts = FindTexts(scene);
    for (const ShownText& shown : texts) {
        const Rectangle inside = shown.area.Overlap(screen);
        if (shown.excess > 3) report(shown, Format("is too large by {0}", shown.excess));
        if (shown.pixels < SMALLEST_PIXELS) report(shown, Format("is {0} pixels high", shown.pixels));
        if (!shown.around.clip && (inside.width < shown.area.width - 2 || inside.height < shown.area.height - 2))
            report(shown, "lies partly outside");
    }
    for (auto first = texts.begin(); first != texts.end(); ++first) {
        for (auto second = first + 1; second != texts.end(); ++second) {
            if (&first->canvas != &second->canvas || !first->area.Overlaps(second->area)) continue;
            const Rectangle both = first->area.Overlap(second->area);
            if (both.width > 3 && both.height > 4) report(*first, Format("meets \"{0}\"", second->Words()));
        }
    }
    return faults;
}

}  // namespace zandrel
