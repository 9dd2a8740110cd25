#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/Signal.h"
#include "engine/text/FontFamily.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/InstalledFonts.h"
#include "engine/text/Shaper.h"

namespace zandrel {

class Scene;

/// What all texts of a scene share: `scene.System<Fonts>()`.
class Fonts {
public:
    explicit Fonts(Scene& owner);

    /// By a name such as "ja-JP". Signs that several countries write differently are shown as that country does.
    void SetCulture(const std::string& name);
    const std::string& Culture() const { return culture; }
    /// How often the culture has changed.
    unsigned Version() const { return version; }

    // What texts are written with unless they have fonts of their own, each with all scripts of the game.

    const std::shared_ptr<FontFamily> text;
    /// For titles, buttons and large figures.
    const std::shared_ptr<FontFamily> display;

    Shaper shaper;
    GlyphAtlas atlas;

private:
    FontPtr Open(std::string_view name, unsigned face = 0);

    Scene& scene;
    std::vector<std::filesystem::path> files;
    InstalledFonts installed;
    std::string culture;
    FontPtr ideographs;
    Subscription newFrame;
    unsigned version = 0;
};

}  // namespace zandrel
