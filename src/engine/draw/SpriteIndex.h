#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/draw/Sprite.h"

namespace zandrel {

class LoggerBase;

/// All pictures that came with the game, by name. Their pixels are read when a page is first drawn, or by a window that
/// is shown, on other threads. A scene without a renderer never reads any.
class SpriteIndex {
public:
    /// What the build has packed pictures on. Those of one folder share their pages and their name, such as "guardians"
    /// or "terrain-snow".
    struct Page {
        std::string name;
        std::shared_ptr<const Texture> texture;
        bool isNeeded = true;
    };

    explicit SpriteIndex(LoggerBase& log) : logger(log) {}

    /// Reads the pictures that the build has packed into this folder. Throws when it holds none.
    void Load(const std::filesystem::path& folder);

    /// A name without a picture is logged and gives an empty one of that name. Before anything was loaded, as in tests
    /// that draw nothing, every name gives one, and none is logged.
    SpritePtr Find(std::string_view name);
    bool Has(std::string_view name) const;

    const std::vector<Page>& Pages() const { return pages; }
    /// Tells what the game can do without for now, to save memory. What is shown nevertheless is read again.
    void Need(const std::function<bool(std::string_view page)>& isNeeded);
    /// How often the needs have changed.
    int NumNeeds() const { return numNeeds; }

    /// For pictures that are made at run time.
    void Add(SpritePtr sprite);

private:
    LoggerBase& logger;
    std::unordered_map<std::string, SpritePtr> sprites;
    std::vector<Page> pages;
    int numNeeds = 0;
    bool loaded = false;
};

}  // namespace zandrel
