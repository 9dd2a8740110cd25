/*
 * Packs pictures into pages and writes each page as a PNG, with a "sprites.json" that tells where
 * every picture lies. `Write` gives each repeating picture a page of its own and groups the others
 * by page name; `Pack` lets `FillPages` choose the sizes of the pages and then draws them. Both
 * ways append to `pages` and `places`, from which `WriteIndex` makes the index at the end. A place
 * refers to its page by number and to its source by pointer, so neither list may be reordered once
 * places exist.
 */
#include "engine/draw/AtlasBuilder.h"

#include <algorithm>
#include <bit>
#include <nlohmann/json.hpp>
#include <numeric>
#include <stdexcept>

#include "core/Files.h"
#include "engine/draw/PagePacker.h"

namespace zandrel {
namespace {

constexpr int LARGEST_PAGE = 2048;
// Texels around each picture that repeat its edge, and the grid that pictures with their margins lie on: together they
// keep neighbours out of the smaller copies of the page, down to a quarter.
constexpr int MARGIN = 2;
constexpr int GRID = 4;

// Rounds up to the grid: 17 becomes 20, and 16 stays 16.
int OnGrid(int size) {
    return (size + GRID - 1) / GRID * GRID;
}

std::size_t IndexOf(const PicturePixels& picture, int x, int y) {
    return static_cast<std::size_t>(y) * static_cast<std::size_t>(picture.width) + static_cast<std::size_t>(x);
}

int Length(const Texture::Box& box) {
    return std::max(box.width, box.height);
}

/// What is not transparent, and one more pixel around it, for soft edges.
Texture::Box VisiblePart(const AtlasBuilder::Source& source) {
    const PicturePixels& picture = source.picture;
    // Cutting the transparent edge off a repeating picture would change the distance at which it
    // repeats. One with a border is kept whole too.
    if (source.border.Any() || source.repeats) return {0, 0, picture.width, picture.height};
    int left = picture.width;
    int top = picture.height;
    int right = 0;
    int bottom = 0;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            if (picture.pixels[IndexOf(picture, x, y)].a == 0) continue;
            // `right` and `bottom` lie one past the last visible pixel, hence the + 1.
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = std::max(bottom, y + 1);
        }
    }
    // Without a visible pixel, `left` is still the width and `right` still 0. One pixel is kept,
    // so that the picture has a place in the index all the same.
    if (left >= right) return {0, 0, 1, 1};  // nothing to see
    // In a picture 10 wide with columns 3 to 6 visible, `left` goes from 3 to 2 and the right end
    // from 7 to 8, which makes a width of 6. At the edge of the picture there is no further pixel
    // to add.
    left = std::max(left - 1, 0);
    top = std::max(top - 1, 0);
    return {left, top, std::min(right + 1, picture.width) - left, std::min(bottom + 1, picture.height) - top};
}

}  // namespace

void AtlasBuilder::Write(const std::filesystem::path& folder) {
    // Makes the pages independent of the order in which pictures were added. It must come before
    // the first place, since places point into `sources`.
    std::sort(sources.begin(), sources.end(), [](const Source& a, const Source& b) { return a.name < b.name; });
    std::map<std::string, std::vector<Place>> byPage;
    for (const Source& source : sources) {
        if (source.repeats) {
            PackRepeating(source);
        } else {
            byPage[source.page].push_back({&source, VisiblePart(source)});
        }
    }
    for (auto& [name, waiting] : byPage)
        Pack(name, std::move(waiting));

    std::filesystem::create_directories(folder);
    for (const Page& page : pages) {
        WritePng(folder / page.file, page.picture.width, page.picture.height, page.picture.pixels);
    }
    WriteIndex(folder);
}

void AtlasBuilder::PackRepeating(const Source& source) {
    const PicturePixels& picture = source.picture;
    // 256 passes, 300 does not, and neither does 0.
    if (!std::has_single_bit(static_cast<unsigned>(picture.width)) ||
        !std::has_single_bit(static_cast<unsigned>(picture.height))) {
        throw std::runtime_error(source.name + ": a picture that repeats needs sizes that are powers of two");
    }
    const Texture::Box whole{0, 0, picture.width, picture.height};
    // The page is added just below, so its number is the present size. The picture fills it
    // without a margin.
    places.push_back({&source, whole, pages.size(), whole});
    std::string file = source.name + ".png";
    // `Write` creates only the one folder, so "Ground/Grass" becomes "Ground-Grass.png" and not a
    // file in a folder below it.
    std::replace(file.begin(), file.end(), '/', '-');
    pages.push_back({file, source.page, picture, true});
}

void AtlasBuilder::Pack(const std::string& name, std::vector<Place> waiting) {
    // Long pictures go first, while there is still space in one piece, and small ones fill the
    // gaps. Those of equal length keep their order by name, so the result is the same each time.
    std::stable_sort(waiting.begin(), waiting.end(),
                     [](const Place& a, const Place& b) { return Length(a.visible) > Length(b.visible); });
    int number = 0;
    for (Filling& filling : FillPages(waiting)) {
        // The first page has the bare name and later ones count from 2: "units.png",
        // "units-2.png".
        const std::string file = name + (++number > 1 ? "-" + std::to_string(number) : "") + ".png";
        Page page{file, name, {filling.width, filling.height, {}}};
        page.picture.pixels.resize(static_cast<std::size_t>(filling.Area()));
        for (Place& place : filling.placed) {
            // The number that the page gets when it is added after this loop.
            place.page = pages.size();
            Draw(place, page.picture);
            places.push_back(place);
        }
        pages.push_back(std::move(page));
    }
}

// The smallest page that holds all, unless one of half its size and others for the rest take less memory together.
std::vector<AtlasBuilder::Filling> AtlasBuilder::FillPages(const std::vector<Place>& waiting) {
    constexpr int SMALL_PAGE = 256 * 256;
    constexpr double WORTH_IT = 0.9;  // each further page costs time when it is drawn
    if (waiting.empty()) return {};
    int width = 64;
    int height = 64;
    Filling whole = Fill(width, height, waiting);
    // Doubles the shorter side, or the width when both are equal: 64x64, 128x64, 128x128, and so
    // on up to 2048x2048. What does not fit even there stays in `left` for further pages.
    while (!whole.left.empty() && height < LARGEST_PAGE) {
        (height < width ? height : width) *= 2;
        whole = Fill(width, height, waiting);
    }
    // The recursion below relies on this: each call gets fewer pictures than the one before,
    // because at least one was placed.
    if (whole.placed.empty()) throw std::runtime_error(waiting.front().source->name + ": it fits on no page");
    if (whole.left.empty() && whole.Area() > SMALL_PAGE) {
        // The size one step earlier: 512x512 goes back to 512x256, and 512x256 to 256x256. It was
        // too small for all, so something is left for other pages.
        std::vector<Filling> parts{height == width ? Fill(width, height / 2, waiting)
                                                   : Fill(width / 2, height, waiting)};
        if (!parts.front().placed.empty()) {
            for (Filling& further : FillPages(parts.front().left))
                parts.push_back(std::move(further));
            const int area = std::accumulate(parts.begin(), parts.end(), 0,
                                             [](int sum, const Filling& part) { return sum + part.Area(); });
            // A whole page of 512x512 has 262144 pixels, so the parts must stay below 235929.6.
            // 512x256 with 256x256 makes 196608 and is taken; two of 512x256 make 262144 and are
            // not.
            if (area < WORTH_IT * whole.Area()) return parts;
        }
    }
    // Has to come before `whole` is moved from. Nothing left gives no further pages.
    std::vector<Filling> further = FillPages(whole.left);
    further.insert(further.begin(), std::move(whole));
    return further;
}

AtlasBuilder::Filling AtlasBuilder::Fill(int width, int height, const std::vector<Place>& waiting) {
    PagePacker packer(width, height);
    Filling filling{.width = width, .height = height};
    for (Place place : waiting) {
        // A picture that is 13 wide takes 13 + 2 * 2 = 17, which is 20 on the grid.
        const auto slot =
            packer.Place(OnGrid(place.visible.width + 2 * MARGIN), OnGrid(place.visible.height + 2 * MARGIN));
        // The box leaves the margin out: in a slot that starts at 20 the picture starts at 22. A
        // place that found no slot is passed on without a new box.
        if (slot) place.box = {slot->left + MARGIN, slot->top + MARGIN, place.visible.width, place.visible.height};
        (slot ? filling.placed : filling.left).push_back(place);
    }
    return filling;
}

void AtlasBuilder::Draw(const Place& place, PicturePixels& page) {
    const PicturePixels& picture = place.source->picture;
    const Texture::Box& box = place.box;
    for (int y = -MARGIN; y < box.height + MARGIN; ++y) {
        for (int x = -MARGIN; x < box.width + MARGIN; ++x) {
            // Clamping repeats the edge in the margin: with a width of 10, x runs from -2 to 11,
            // where -2 and -1 read column 0, and 10 and 11 read column 9. Without `visible.left`
            // it would read from the part that was cut off.
            const int fromX = place.visible.left + std::clamp(x, 0, box.width - 1);
            const int fromY = place.visible.top + std::clamp(y, 0, box.height - 1);
            page.pixels[IndexOf(page, box.left + x, box.top + y)] = picture.pixels[IndexOf(picture, fromX, fromY)];
        }
    }
}

void AtlasBuilder::WriteIndex(const std::filesystem::path& folder) const {
    nlohmann::json index{{"pages", nlohmann::json::array()}, {"sprites", nlohmann::json::object()}};
    // Sprites name their page by its position in this array, so it keeps the order of `pages`.
    for (const Page& page : pages) {
        index["pages"].push_back({{"file", page.file},
                                  {"name", page.name},
                                  {"width", page.picture.width},
                                  {"height", page.picture.height},
                                  {"repeats", page.repeats}});
    }
    for (const Place& place : places) {
        const Source& source = *place.source;
        const auto width = static_cast<float>(source.picture.width);
        const auto height = static_cast<float>(source.picture.height);
        const Texture::Box& visible = place.visible;
        // Boxes count from the top, but this share is measured from the bottom: of a height of 100
        // with 10 cut off above and 60 visible, 30 are below, written as 0.3. The four numbers of
        // "visible" are shares of the whole picture, not of the page.
        const auto below = static_cast<float>(source.picture.height - visible.top - visible.height);
        index["sprites"][source.name] = {
            {"page", place.page},
            {"box", {place.box.left, place.box.top, place.box.width, place.box.height}},
            {"size", {width / source.pixelsPerPixel, height / source.pixelsPerPixel}},
            {"pixelsPerUnit", source.pixelsPerUnit},
            {"pivot", {source.pivot.x, source.pivot.y}},
            {"visible",
             {static_cast<float>(visible.left) / width, below / height, static_cast<float>(visible.width) / width,
              static_cast<float>(visible.height) / height}},
            {"border", {source.border.left, source.border.bottom, source.border.right, source.border.top}},
        };
    }
    WriteFile(folder / "sprites.json", index.dump(1) + "\n");
}

}  // namespace zandrel
