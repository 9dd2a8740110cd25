/*
 * Builds one font family for each scene out of the developers' font and the scene's text fonts,
 * and sets lines of text in it. CodeFont gets the family through the scene's systems, where
 * CodeFonts is kept, and AddCode hands it to a new Text under the parent.
 */
#include "client/developer/CodeFont.h"

#include <algorithm>

#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/text/Fonts.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

/// Of one scene; opened once.
struct CodeFonts {
    explicit CodeFonts(Scene& scene) : family(std::make_shared<FontFamily>()) {
        constexpr std::string_view FILE = "Mplus1Code-Bold.otf";
        const std::vector<std::filesystem::path> files = Device().FontFiles();
        // `found` points into `files`, so the list has to stay alive here under a name. Where the
        // device has no such file, the family consists of the text fonts alone.
        const auto found = std::ranges::find(files, FILE, &std::filesystem::path::filename);
        if (found != files.end()) Guard(scene.logger, "CodeFont", [&] { family->Add(Font::Open(*found)); });
        for (const FontPtr& font : scene.System<Fonts>().text->Fonts())
            family->Add(font);
    }
    std::shared_ptr<FontFamily> family;
};

}  // namespace

std::shared_ptr<const FontFamily> CodeFont(Scene& scene) {
    return scene.System<CodeFonts>().family;
}

Text& AddCode(SceneObject& parent, std::string_view words, float size) {
    Text& text = parent.Child("Code").Add<Text>(words, size);
    text.fonts = CodeFont(parent.scene);
    text.color = style::TEXT;
    text.catchesPointer = false;
    text.style.wraps = false;
    text.style.shortens = true;
    text.rect.Stretch();
    return text;
}

}  // namespace zandrel
