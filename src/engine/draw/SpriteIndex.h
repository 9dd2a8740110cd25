#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/draw/Sprite.h"

namespace zandrel {

class LoggerBase;

/// All pictures that came with the game, by name. Their pixels are read when they are first drawn, so that a scene
/// without a renderer never reads any.
class SpriteIndex {
public:
    explicit SpriteIndex(LoggerBase& log) : logger(log) {}

    /// Reads the pictures that the build has packed into this folder. Throws when it holds none.
    void Load(const std::filesystem::path& folder);

    /// A name without a picture is logged and gives an empty one of that name. Before anything was loaded, as in tests
    /// that draw nothing, every name gives one, and none is logged.
    SpritePtr Find(std::string_view name);
    bool Has(std::string_view name) const;

    /// For pictures that are made at run time.
    void Add(SpritePtr sprite);

private:
    LoggerBase& logger;
    std::unordered_map<std::string, SpritePtr> sprites;
    bool loaded = false;
};

}  // namespace zandrel
