#pragma once

#include <filesystem>
#include <vector>

#include "engine/draw/AtlasBuilder.h"

namespace zandrel {

/// A drawing below the art folder. Its folder names the page it is packed on, its path without the ending is its name.
/// What the game has to know beyond the drawing stands in attributes of its first tag:
///
///     data-pivot="0.5 0.1"       the point that lies on its object, as a share of the size from the lower left
///     data-border="8 8 8 8"      left, bottom, right and top edges that do not stretch, in pixels of the drawing
///     data-unit="128"            how many pixels of the drawing make one world unit; 64 without it
///     data-detail="1"            how many pixels are kept for one of the drawing; 2 without it
///     data-repeats="yes"         it can be shown again and again side by side
struct SvgFile {
    /// Throws when an attribute makes no sense, and for text, which looks different on every machine.
    static SvgFile Read(const std::filesystem::path& folder, const std::filesystem::path& path);
    /// All drawings below the folder. Those of figures are cut into parts, which are kept in another one.
    static std::vector<SvgFile> ReadAll(const std::filesystem::path& folder, const std::filesystem::path& partsFolder);

    std::filesystem::path path;
    AtlasBuilder::Source source;  // without its pixels
    // A figure is drawn from its parts; the whole is only there to be looked at on a contact sheet.
    bool isPartOfFigure = false;
    bool isWholeFigure = false;
};

/// Turns the drawings into pictures in the folder, several at a time. Those that are newer than their drawing stay.
void RenderAll(const std::vector<SvgFile>& files, const std::filesystem::path& folder);
std::filesystem::path PictureOf(const SvgFile& file, const std::filesystem::path& folder);

}  // namespace zandrel
