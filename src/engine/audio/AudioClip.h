#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/content/ContentFile.h"

namespace zandrel {

/// A piece of sound that can be played. Its samples stay in their file until then.
struct AudioClip {
    static constexpr ContentKind KIND = ContentKind::SOUND;
    /// Throws when the file holds no sound.
    static std::shared_ptr<const AudioClip> Read(const ContentFile& file);

    std::string name;
    double seconds = 0;
    std::filesystem::path path;
};

}  // namespace zandrel
