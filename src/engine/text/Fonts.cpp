/*
 * Builds the two font families of a scene from the device's font files and fits them to a culture.
 * The constructor fills the families first and then calls SetCulture, which puts the face for
 * ideographs behind the rest. What a family lacks is looked for in the installed fonts, which both
 * share.
 */
#include "engine/text/Fonts.h"

#include <algorithm>
#include <string_view>

#include "core/LoggerBase.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"

namespace zandrel {
namespace {

constexpr const char* USUAL_CULTURE = "en-US";

constexpr std::string_view DISPLAY = "Comfortaa-Bold.ttf";
constexpr std::string_view ALPHABETS[] = {
    "Mplus1-Bold.otf",    // Latin, Japanese
    "NotoSans-Bold.ttf",  // Greek, Cyrillic
    "NotoSansArabic-Bold.ttf", "NotoSansHebrew-Bold.ttf", "NotoSansThai-Bold.ttf", "NotoSansDevanagari-Bold.ttf",
    "NotoColorEmoji.ttf",
};
constexpr std::string_view IDEOGRAPHS = "NotoSansCJK-Bold.ttc";
constexpr unsigned JAPANESE = 0;

/// The number of the face that shows ideographs as they are written there.
unsigned IdeographsOf(const std::string& culture) {
    constexpr std::pair<std::string_view, unsigned> FACES[] = {
        {"ja", JAPANESE}, {"ko", 1}, {"zh-Hant", 3}, {"zh-TW", 3}, {"zh-HK", 4}, {"zh-MO", 4}, {"zh", 2},
    };
    // The first match wins, so the bare zh must stay last: zh-TW gives 3, while zh-CN falls
    // through to 2.
    for (const auto& [name, face] : FACES) {
        if (culture.starts_with(name)) return face;
    }
    return JAPANESE;
}

}  // namespace

Fonts::Fonts(Scene& owner)
    : text(std::make_shared<FontFamily>()),
      display(std::make_shared<FontFamily>()),
      scene(owner),
      files(Device().FontFiles()),
      newFrame(scene.InputTaken.Subscribe([this] { atlas.BeginFrame(); })) {
    if (FontPtr font = Open(DISPLAY)) display->Add(std::move(font));
    for (const std::string_view name : ALPHABETS) {
        const FontPtr font = Open(name);
        if (!font) continue;
        text->Add(font);
        display->Add(font);
    }
    text->others = display->others = &installed;
    SetCulture(USUAL_CULTURE);
}

void Fonts::SetCulture(const std::string& name) {
    const unsigned face = IdeographsOf(name);
    // The new face is opened before the old one leaves, so a failure keeps the former ideographs;
    // the shaper and the version still follow the culture.
    if (FontPtr font = Open(IDEOGRAPHS, face)) {
        for (const auto& family : {text, display}) {
            family->Remove(ideographs);
            family->Add(font);
            // For Japanese the order of the list decides, where the alphabets come first; ko-KR
            // gives its face 1 the first say instead.
            family->SetIdeographs(face == JAPANESE ? nullptr : font);
        }
        ideographs = std::move(font);
    }
    shaper.SetCulture(name);
    culture = name;
    ++version;
}

FontPtr Fonts::Open(std::string_view name, unsigned face) {
    const auto file =
        std::find_if(files.begin(), files.end(), [&](const auto& path) { return path.filename() == name; });
    // Stays null unless a font was opened; the callers test for it.
    FontPtr font;
    if (file == files.end()) {
        scene.logger.Error("Fonts: the system has no {0}", name);
    } else {
        Guard(scene.logger, "Fonts", [&] { font = Font::Open(*file, face); });
    }
    return font;
}

}  // namespace zandrel
