#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

#include "SvgFile.h"

namespace {

// Large screens show a world unit with about twice as many pixels as the drawings have.
constexpr float PIXELS_PER_PIXEL = 2;

void Run(const std::filesystem::path& drawings, const std::filesystem::path& pictures,
         const std::filesystem::path& output) {
    const auto files = zandrel::SvgFile::ReadAll(drawings);
    zandrel::RenderAll(files, pictures, PIXELS_PER_PIXEL);
    zandrel::AtlasBuilder builder;
    for (const zandrel::SvgFile& file : files) {
        std::ifstream picture(zandrel::PictureOf(file, pictures), std::ios::binary);
        const std::string bytes{std::istreambuf_iterator<char>(picture), {}};
        zandrel::AtlasBuilder::Source source = file.source;
        source.picture = zandrel::ReadPicture(bytes);
        source.pixelsPerPixel = PIXELS_PER_PIXEL;
        builder.Add(std::move(source));
    }
    builder.Write(output);
}

}  // namespace

int main(int count, char** words) {
    if (count != 4) {
        std::fprintf(
            stderr,
            "Usage: art-packer DRAWINGS PICTURES OUTPUT\n"
            "Draws every .svg below DRAWINGS, keeps the pictures in PICTURES for the next time, and packs them\n"
            "into the pages that the game reads from OUTPUT.\n");
        return 2;
    }
    try {
        Run(words[1], words[2], words[3]);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
