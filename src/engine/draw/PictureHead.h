#pragma once

#include <string>
#include <string_view>

namespace zandrel {

/// What a PNG or JPEG says of itself before anybody unpacks it.
struct PictureHead {
    /// For anything else, and for one that would take far longer than others of its size, there is no width.
    static PictureHead Read(std::string_view bytes);

    const char* type = "";  // as SDL names it
    int width = 0;
    int height = 0;
    /// Of the picture alone, without texts about it: these can be a thousand times larger than packed.
    std::string bytes;
};

}  // namespace zandrel
