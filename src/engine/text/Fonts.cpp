#include "engine/text/Fonts.h"

#include <algorithm>
#include <string_view>

#include "core/LoggerBase.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"

namespace zandrel {
namespace {

constexpr const char* USUAL_CULTURE = "en-US";

struct FontFile {
    std::string_view regular;
    std::string_view bold;
};

constexpr FontFile ALPHABETS[] = {
    {"NotoSans-Regular.ttf", "NotoSans-Bold.ttf"},  // Latin, Greek, Cyrillic
    {"NotoSansArabic-Regular.ttf", "NotoSansArabic-Bold.ttf"},
    {"NotoSansHebrew-Regular.ttf", "NotoSansHebrew-Bold.ttf"},
    {"NotoSansThai-Regular.ttf", "NotoSansThai-Bold.ttf"},
    {"NotoSansDevanagari-Regular.ttf", "NotoSansDevanagari-Bold.ttf"},
};
constexpr std::string_view EMOJI = "NotoColorEmoji.ttf";
constexpr FontFile IDEOGRAPHS = {"NotoSansCJK-Regular.ttc", "NotoSansCJK-Bold.ttc"};

/// The number of the face that shows ideographs as they are written there.
unsigned IdeographsOf(const std::string& culture) {
    constexpr std::pair<std::string_view, unsigned> FACES[] = {
        {"ja", 0}, {"ko", 1}, {"zh-Hant", 3}, {"zh-TW", 3}, {"zh-HK", 4}, {"zh-MO", 4}, {"zh", 2},
    };
    for (const auto& [name, face] : FACES) {
        if (culture.starts_with(name)) return face;
    }
    return 0;
}

}  // namespace

Fonts::Fonts(Scene& owner)
    : regular(std::make_shared<FontFamily>()),
      bold(std::make_shared<FontFamily>()),
      scene(owner),
      files(Device().FontFiles()),
      newFrame(scene.InputTaken.Subscribe([this] { atlas.BeginFrame(); })) {
    for (const FontFile& file : ALPHABETS) {
        for (const auto& [family, name] : {std::pair(regular, file.regular), std::pair(bold, file.bold)}) {
            if (FontPtr font = Open(name)) family->Add(std::move(font));
        }
    }
    if (const FontPtr emoji = Open(EMOJI)) {
        regular->Add(emoji);
        bold->Add(emoji);
    }
    SetCulture(USUAL_CULTURE);
}

void Fonts::SetCulture(const std::string& name) {
    const unsigned face = IdeographsOf(name);
    const auto exchange = [&](FontFamily& family, std::string_view file, FontPtr& old) {
        FontPtr font = Open(file, face);
        if (!font) return;
        family.Remove(old);
        family.Add(font);
        old = std::move(font);
    };
    exchange(*regular, IDEOGRAPHS.regular, ideographs);
    exchange(*bold, IDEOGRAPHS.bold, boldIdeographs);
    shaper.SetCulture(name);
    ++version;
}

FontPtr Fonts::Open(std::string_view name, unsigned face) {
    const auto file =
        std::find_if(files.begin(), files.end(), [&](const auto& path) { return path.filename() == name; });
    FontPtr font;
    if (file == files.end()) {
        scene.logger.Error("Fonts: the system has no {0}", name);
    } else {
        Guard(scene.logger, "Fonts", [&] { font = Font::Open(*file, face); });
    }
    return font;
}

}  // namespace zandrel
