#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/content/ContentFile.h"

namespace zandrel {

/// The content that can be fetched from a host, by address. The text is a JSON object:
///
///     {"files": {"Music/Lobby": {"file": "music/lobby.ogg", "bytes": 2310045, "sha256": "9f86d0…"}}}
///
/// `file` is an address of the web, or relative to the place of the catalogue.
struct ContentCatalogue {
    struct File {
        std::string url;
        std::int64_t bytes = 0;
        std::string sha256;  // 64 lower-case digits
        ContentKind kind = ContentKind::DATA;
    };

    std::unordered_map<std::string, File> files;

    /// Throws when the text is not of this form.
    static ContentCatalogue Parse(std::string_view text, std::string_view place);
};

}  // namespace zandrel
