/*
 * Builds the table of pictures from `sprites.json` and answers lookups by name. Pages come first,
 * since each picture names its page by index and shares that page's texture. Loading reads no
 * pixels: each texture only gets a function that reads its file later.
 */
#include "engine/draw/SpriteIndex.h"

#include <nlohmann/json.hpp>

#include "core/Files.h"
#include "core/LoggerBase.h"
#include "engine/draw/PngFile.h"

namespace zandrel {
namespace {

using Json = nlohmann::json;

std::shared_ptr<const Texture> TextureOf(const Json& page, const std::filesystem::path& folder) {
    const std::filesystem::path path = folder / page.at("file").get<std::string>();
    const bool repeats = page.at("repeats");
    // The path is captured by value because the function runs long after this one has returned.
    // Mipmaps make the texture refuse a page whose sides are not powers of two.
    return Texture::MakeStored(page.at("width"), page.at("height"), {.repeats = repeats, .mipmaps = true},
                               [path] { return ReadPicture(ReadFile(path)).pixels; });
}

Rectangle RectangleOf(const Json& numbers) {
    return {numbers.at(0), numbers.at(1), numbers.at(2), numbers.at(3)};
}

Sprite SpriteOf(const std::string& name, const Json& source, const std::vector<SpriteIndex::Page>& pages) {
    Sprite sprite;
    sprite.name = name;
    sprite.texture = pages.at(source.at("page").get<std::size_t>()).texture;
    const Json& box = source.at("box");
    // The box counts pixels from the top left; `PartOf` turns it into texture coordinates, which
    // start at the bottom.
    sprite.part = sprite.texture->PartOf({box.at(0), box.at(1), box.at(2), box.at(3)});
    sprite.pixels = {source.at("size").at(0), source.at("size").at(1)};
    sprite.pixelsPerUnit = source.at("pixelsPerUnit");
    sprite.pivot = {source.at("pivot").at(0), source.at("pivot").at(1)};
    sprite.visible = RectangleOf(source.at("visible"));
    const Json& border = source.at("border");
    sprite.border = {border.at(0), border.at(1), border.at(2), border.at(3)};
    return sprite;
}

}  // namespace

void SpriteIndex::Load(const std::filesystem::path& folder) {
    const Json index = Json::parse(ReadFile(folder / "sprites.json"));
    pages.clear();
    for (const Json& page : index.at("pages"))
        pages.push_back({page.at("name"), TextureOf(page, folder)});
    for (const auto& [name, source] : index.at("sprites").items()) {
        Add(std::make_shared<const Sprite>(SpriteOf(name, source, pages)));
    }
    // Set last, so that a first load that throws does not count as loaded.
    loaded = true;
}

void SpriteIndex::Need(const std::function<bool(std::string_view page)>& isNeeded) {
    for (Page& page : pages)
        page.isNeeded = isNeeded(page.name);
    // Rises with every call, even if all answers stay the same.
    ++numNeeds;
}

void SpriteIndex::Add(SpritePtr sprite) {
    const std::string name = sprite->name;
    // Whoever already holds the former picture of this name keeps that one.
    sprites.insert_or_assign(name, std::move(sprite));
}

bool SpriteIndex::Has(std::string_view name) const {
    const auto place = sprites.find(std::string(name));
    // The empty pictures that `Find` leaves behind do not count.
    return place != sprites.end() && place->second->texture;
}

SpritePtr SpriteIndex::Find(std::string_view name) {
    // A missing name gets its empty picture stored here, so it is logged at most once.
    SpritePtr& sprite = sprites[std::string(name)];
    if (!sprite) {
        if (loaded) logger.Error("SpriteIndex: there is no picture '{0}'", name);
        Sprite empty;
        empty.name = name;
        sprite = std::make_shared<const Sprite>(std::move(empty));
    }
    return sprite;
}

}  // namespace zandrel
