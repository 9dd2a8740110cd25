/*
 * Builds small maps in memory and looks up maps and texts by name in what a test has stored. A
 * name without a map gives a new field, and a stored map is handed out as a copy, so its user
 * cannot change the original.
 */
#include "Surroundings.h"

namespace zandrel {

CastleTemplate Surroundings::Field(int width, int height) {
    CastleTemplate field;
    field.width = static_cast<std::uint16_t>(width);
    field.height = static_cast<std::uint16_t>(height);
    // Coordinates are centred on zero: a width of 41 gives 41 / 2 - 1 = 19, so the fence runs from
    // -19 to 19.
    const int right = width / 2 - 1;
    const int top = height / 2 - 1;
    const auto plant = [&](int x, int y) { field.castleObjects.push_back(MapEntry(x, y, ObjectType::TREE)); };
    for (int x = -right; x <= right; ++x) {
        plant(x, -top);
        plant(x, top);
    }
    // The rows already hold the corners, so the sides run from -18 to 18 for a top of 19 and plant
    // no corner twice.
    for (int y = 1 - top; y < top; ++y) {
        plant(-right, y);
        plant(right, y);
    }
    return field;
}

SimpleObjectState Surroundings::MapEntry(int x, int y, ObjectType type) {
    return {.x = static_cast<std::int16_t>(x), .y = static_cast<std::int16_t>(y), .objectType = type};
}

void Surroundings::LeaveMapsToChance(const std::vector<std::string>& areas) {
    CastleTemplate field = Field();
    for (const int x : {-12, 0, 12}) {
        for (const int y : {-12, 12}) {
            field.castleObjects.push_back(MapEntry(x, y, ObjectType::TEMPLATE_PLACEMENT));
            field.castleObjects.push_back(MapEntry(x, y / 2, ObjectType::INGAME_CHEST_COMMON));
        }
    }
    maps["Small"] = maps["Waiting"] = field;
    int distance = 1;
    for (const std::string& area : areas) {
        // The rock's x goes 1, 2, 3, 0 and round again, so up to four areas in a row differ.
        maps[area].castleObjects = {MapEntry(distance++ % 4, 4, ObjectType::ROCK), MapEntry(1, 0, ObjectType::WALL),
                                    MapEntry(3, 1, ObjectType::WATER)};
    }
}

std::unique_ptr<CastleTemplate> Surroundings::MapNamed(const std::string& name) const {
    const auto map = maps.find(name);
    return std::make_unique<CastleTemplate>(map == maps.end() ? Field() : map->second);
}

std::optional<std::string> Surroundings::TextFileAt(const std::string& path) const {
    const auto file = textFiles.find(path);
    return file == textFiles.end() ? std::nullopt : std::optional(file->second);
}

}  // namespace zandrel
