/*
 * Reads the legend of a map, in which a symbol stands for a list of objects with their looks
 * packed into bits. Read turns one line into an entry, using Characters to take off the symbol and
 * LookBits for each attribute; Find hands the entries out. A symbol counts as known even if its
 * line was faulty.
 */
#include "authoring/MapLegend.h"

#include <algorithm>
#include <sstream>

#include "authoring/SourceText.h"
#include "checks/Problems.h"
#include "core/Text.h"

namespace zandrel {
namespace {

// The position in this list is the number that goes into the bits, so a change of order changes
// what every skin means.
const std::vector<std::string> SKINS{"DEFAULT", "LAVA", "SNOW", "DESERT", "WAITING_AREA"};
constexpr int SKIN_SHIFT = 6;
constexpr std::uint16_t FLIPPED = 1 << 10;

std::optional<std::uint16_t> Number(const std::string& text, std::uint16_t most) {
    const auto number = ParseNumber<std::uint16_t>(text);
    return number && *number <= most ? number : std::nullopt;
}

/// The bits that one attribute stands for.
std::optional<std::uint16_t> LookBits(const std::string& attribute) {
    // Each attribute sets bits of its own field, and Read joins them: "look=5 skin=SNOW flip"
    // gives 5 + (2 << 6) + 1024 = 1157. Only "bits" can reach the whole value.
    if (attribute == "flip") return FLIPPED;
    const auto parts = SplitTrimmed(attribute, '=');
    if (parts.size() != 2) return std::nullopt;
    if (parts[0] == "look") return Number(parts[1], 63);
    if (parts[0] == "bits") return Number(parts[1], 65535);
    const auto skin = parts[0] == "skin" ? MapLegend::NumberOfSkin(parts[1]) : std::nullopt;
    return skin ? std::optional(static_cast<std::uint16_t>(*skin << SKIN_SHIFT)) : std::nullopt;
}

}  // namespace

// The line must not be empty, since its first character is taken unasked. In "T  TREE look=3 +
// LOOT" the symbol is T, and two things follow in that order.
void MapLegend::Read(const std::string& line, const Place& place, Problems& problems) {
    const std::string symbol = Characters(line).front();
    const std::string meaning(Trim(std::string_view(line).substr(symbol.size())));
    if (symbol == ".") return problems.Add(place, "'.' is open grass in every map");

    std::vector<Thing>& things = symbols[symbol];  // known from now on, so that a fault is told here and on no map
    // Without this a second line for the same symbol would add to the old meaning instead of
    // replacing it.
    things.clear();
    for (const std::string& description : SplitTrimmed(meaning, '+')) {
        std::istringstream words(description);
        std::string word;
        words >> word;
        Thing thing;
        if (!::ObjectType::ObjectType_Parse(word, &thing.objectType)) {
            return problems.Add(place, "there is no kind of object called '" + word + "'");
        }
        while (words >> word) {
            const auto bits = LookBits(word);
            if (!bits) return problems.Add(place, "'" + word + "' says nothing about a look");
            thing.decoration |= *bits;
        }
        things.push_back(thing);
    }
}

std::optional<int> MapLegend::NumberOfSkin(const std::string& name) {
    const auto found = std::ranges::find(SKINS, name);
    return found == SKINS.end() ? std::nullopt : std::optional(static_cast<int>(found - SKINS.begin()));
}

// An empty list and null differ: '.' is known and puts nothing into its cell. Reading the same
// symbol again changes the list behind the pointer.
const std::vector<MapLegend::Thing>* MapLegend::Find(const std::string& symbol) const {
    const auto found = symbols.find(symbol);
    return found == symbols.end() ? nullptr : &found->second;
}

std::vector<std::string> Characters(const std::string& text) {
    std::vector<std::string> characters;
    for (const char byte : text) {
        // Bytes of the form 10xxxxxx continue a character, so the two bytes C3 A9 end up in one
        // string. One that comes first has nothing to join and stands alone.
        const bool continues = (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
        if (continues && !characters.empty()) {
            characters.back() += byte;
        } else {
            characters.emplace_back(1, byte);
        }
    }
    return characters;
}

}  // namespace zandrel
