#include "engine/draw/AtlasBuilder.h"

#include <algorithm>
#include <bit>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "core/Files.h"
#include "engine/draw/ShelfPacker.h"

namespace zandrel {
namespace {

constexpr int LARGEST_PAGE = 4096;
// Texels around each picture that repeat its edge, and the grid that pictures lie on: both keep neighbours out of the
// smaller copies of the page, down to a quarter.
constexpr int MARGIN = 4;

int OnGrid(int size) {
    return (size + MARGIN - 1) / MARGIN * MARGIN;
}

std::size_t IndexOf(const PicturePixels& picture, int x, int y) {
    return static_cast<std::size_t>(y) * static_cast<std::size_t>(picture.width) + static_cast<std::size_t>(x);
}

/// What is not transparent, and one more pixel around it, for soft edges.
Texture::Box VisiblePart(const AtlasBuilder::Source& source) {
    const PicturePixels& picture = source.picture;
    if (source.border.Any() || source.repeats) return {0, 0, picture.width, picture.height};
    int left = picture.width;
    int top = picture.height;
    int right = 0;
    int bottom = 0;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            if (picture.pixels[IndexOf(picture, x, y)].a == 0) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = std::max(bottom, y + 1);
        }
    }
    if (left >= right) return {0, 0, 1, 1};  // nothing to see
    left = std::max(left - 1, 0);
    top = std::max(top - 1, 0);
    return {left, top, std::min(right + 1, picture.width) - left, std::min(bottom + 1, picture.height) - top};
}

}  // namespace

void AtlasBuilder::Write(const std::filesystem::path& folder) {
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
    if (!std::has_single_bit(static_cast<unsigned>(picture.width)) ||
        !std::has_single_bit(static_cast<unsigned>(picture.height))) {
        throw std::runtime_error(source.name + ": a picture that repeats needs sizes that are powers of two");
    }
    const Texture::Box whole{0, 0, picture.width, picture.height};
    places.push_back({&source, whole, pages.size(), whole});
    std::string file = source.name + ".png";
    std::replace(file.begin(), file.end(), '/', '-');
    pages.push_back({file, picture, true});
}

void AtlasBuilder::Pack(const std::string& name, std::vector<Place> waiting) {
    std::stable_sort(waiting.begin(), waiting.end(),
                     [](const Place& a, const Place& b) { return a.visible.height > b.visible.height; });
    for (int number = 1; !waiting.empty(); ++number) {
        const Filling filling = FillBestPage(waiting);
        if (filling.placed.empty()) {
            throw std::runtime_error(waiting.front().source->name + ": it fits on no page");
        }
        const int width = filling.width;
        Page page{name + (number > 1 ? "-" + std::to_string(number) : "") + ".png", {width, filling.height, {}}};
        page.picture.pixels.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(filling.height));
        for (const Place& place : filling.placed)
            Draw(place, page.picture);
        places.insert(places.end(), filling.placed.begin(), filling.placed.end());
        pages.push_back(std::move(page));
        waiting = filling.left;
    }
}

// The smallest that holds all. One that stays half empty is halved instead, and the rest goes on another page: together
// they take less memory.
AtlasBuilder::Filling AtlasBuilder::FillBestPage(const std::vector<Place>& waiting) const {
    constexpr int SMALL_PAGE = 256 * 256;
    constexpr double WELL_FILLED = 0.55;
    int width = 64;
    int height = 64;
    Filling filling = Fill(width, height, waiting);
    while (!filling.left.empty() && height < LARGEST_PAGE) {
        (height < width ? height : width) *= 2;
        filling = Fill(width, height, waiting);
    }
    double used = 0;
    for (const Place& place : filling.placed)
        used += place.box.width * place.box.height;
    if (width * height <= SMALL_PAGE || used > WELL_FILLED * width * height) return filling;
    (height == width ? height : width) /= 2;
    Filling half = Fill(width, height, waiting);
    return half.placed.empty() ? filling : half;
}

AtlasBuilder::Filling AtlasBuilder::Fill(int width, int height, const std::vector<Place>& waiting) const {
    ShelfPacker packer(width, height);
    Filling filling{.width = width, .height = height};
    for (Place place : waiting) {
        const auto slot =
            packer.Place(OnGrid(place.visible.width + 2 * MARGIN), OnGrid(place.visible.height + 2 * MARGIN));
        if (slot) {
            place.page = pages.size();
            place.box = {slot->left + MARGIN, slot->top + MARGIN, place.visible.width, place.visible.height};
        }
        (slot ? filling.placed : filling.left).push_back(place);
    }
    return filling;
}

void AtlasBuilder::Draw(const Place& place, PicturePixels& page) {
    const PicturePixels& picture = place.source->picture;
    const Texture::Box& box = place.box;
    for (int y = -MARGIN; y < box.height + MARGIN; ++y) {
        for (int x = -MARGIN; x < box.width + MARGIN; ++x) {
            const int fromX = place.visible.left + std::clamp(x, 0, box.width - 1);
            const int fromY = place.visible.top + std::clamp(y, 0, box.height - 1);
            page.pixels[IndexOf(page, box.left + x, box.top + y)] = picture.pixels[IndexOf(picture, fromX, fromY)];
        }
    }
}

void AtlasBuilder::WriteIndex(const std::filesystem::path& folder) const {
    nlohmann::json index{{"pages", nlohmann::json::array()}, {"sprites", nlohmann::json::object()}};
    for (const Page& page : pages) {
        index["pages"].push_back({{"file", page.file},
                                  {"width", page.picture.width},
                                  {"height", page.picture.height},
                                  {"repeats", page.repeats}});
    }
    for (const Place& place : places) {
        const Source& source = *place.source;
        const auto width = static_cast<float>(source.picture.width);
        const auto height = static_cast<float>(source.picture.height);
        const Texture::Box& visible = place.visible;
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
