#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "schema/Types.h"

namespace zandrel {

class Problems;
struct Place;

/// What each character of a map puts into its cell.
class MapLegend {
public:
    struct Thing {
        ObjectType objectType{};
        std::uint16_t decoration = 0;  // the look, in the bits that the map file carries
    };

    /// Reads "symbol  KIND attribute… + KIND …"; a symbol that is there already gets the new meaning.
    void Read(const std::string& line, const Place& place, Problems& problems);

    /// How the bits of a cell count the lands; none for an unknown one.
    static std::optional<int> NumberOfSkin(const std::string& name);

    /// The things of a cell, ground first; none for a symbol without a meaning.
    const std::vector<Thing>* Find(const std::string& symbol) const;

private:
    std::map<std::string, std::vector<Thing>> symbols{{".", {}}};
};

/// The characters of a UTF-8 text.
std::vector<std::string> Characters(const std::string& text);

}  // namespace zandrel
