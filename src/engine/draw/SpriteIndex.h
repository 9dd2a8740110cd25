#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/draw/Sprite.h"

namespace zandrel {

class LoggerBase;

/// All pictures that came with the game, by name. Their pixels are read when a page is first drawn, or by a window that
/// is shown, one page in each frame. A scene without a renderer never reads any.
class SpriteIndex {
public:
    explicit SpriteIndex(LoggerBase& log) : logger(log) {}

    /// Reads the pictures that the build has packed into this folder. Throws when it holds none.
    void Load(const std::filesystem::path& folder);

    /// A name without a picture is logged and gives an empty one of that name. Before anything was loaded, as in tests
    /// that draw nothing, every name gives one, and none is logged.
    SpritePtr Find(std::string_view name);
    bool Has(std::string_view name) const;

    /// What the build has packed the pictures on.
    const std::vector<std::shared_ptr<const Texture>>& Pages() const { return pages; }

    /// For pictures that are made at run time.
    void Add(SpritePtr sprite);

private:
    LoggerBase& logger;
    std::unordered_map<std::string, SpritePtr> sprites;
    std::vector<std::shared_ptr<const Texture>> pages;
    bool loaded = false;
};

}  // namespace zandrel
