#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/draw/PngFile.h"
#include "engine/draw/Sprite.h"

namespace zandrel {

/// Packs pictures into the pages that `SpriteIndex` reads. Those of one page are drawn together without a change of
/// texture. Used when the game is built.
class AtlasBuilder {
public:
    struct Source {
        std::string name;
        std::string page;
        PicturePixels picture;
        float pixelsPerPixel = 1;  // how many pixels of the picture show one of the drawing
        float pixelsPerUnit = 64;
        Vector2 pivot{0.5F, 0.5F};
        Sprite::Border border;
        /// Gets a page of its own, so that it can be shown again and again side by side.
        bool repeats = false;
    };

    void Add(Source source) { sources.push_back(std::move(source)); }
    /// Throws for a picture that fits on no page.
    void Write(const std::filesystem::path& folder);

private:
    struct Place {
        const Source* source;
        Texture::Box visible;  // what is left of the picture without its transparent edges
        std::size_t page = 0;
        Texture::Box box{};  // where that lies on the page
    };
    /// Where pictures lie on a page of that size, and which of them find no room.
    struct Filling {
        int width;
        int height;
        std::vector<Place> placed{};
        std::vector<Place> left{};

        int Area() const { return width * height; }
    };
    struct Page {
        std::string file;
        std::string name;  // several can have the same
        PicturePixels picture;
        bool repeats = false;
    };

    void WriteIndex(const std::filesystem::path& folder) const;
    void PackRepeating(const Source& source);
    void Pack(const std::string& name, std::vector<Place> waiting);
    static std::vector<Filling> FillPages(const std::vector<Place>& waiting);
    static Filling Fill(int width, int height, const std::vector<Place>& waiting);
    static void Draw(const Place& place, PicturePixels& page);

    std::vector<Source> sources;
    std::vector<Page> pages;
    std::vector<Place> places;
};

}  // namespace zandrel
