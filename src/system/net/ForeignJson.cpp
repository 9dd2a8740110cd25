#include "system/net/ForeignJson.h"

#include <string>

#include "core/Text.h"

namespace zandrel {

namespace {

/// Whether lists and objects stand too deep inside of each other, or hold so many values that these take many times the
/// memory of their text. The parser could tell how deep it is, too, but then it looks through all that it has read of a
/// list at the end of each entry.
bool IsOverloaded(std::string_view json, int mostValues) {
    constexpr int DEEPEST = 32;
    int depth = 0;
    int numValues = 0;
    bool isInText = false;
    for (std::size_t at = 0; at < json.size(); ++at) {
        const char sign = json[at];
        if (sign == '"') isInText = !isInText;
        if (isInText && sign == '\\') ++at;
        if (isInText) continue;
        const bool opens = sign == '[' || sign == '{';
        if (opens) ++depth;
        if (sign == ']' || sign == '}') --depth;
        if (opens || sign == ',') ++numValues;
        if (depth > DEEPEST || numValues > mostValues) return true;
    }
    return false;
}

}  // namespace

nlohmann::json ReadForeignJson(std::string_view text, int mostValues) {
    const std::string json = RepairText(text);
    if (IsOverloaded(json, mostValues)) return nullptr;
    nlohmann::json read = nlohmann::json::parse(json, nullptr, false);
    if (read.is_discarded()) return nullptr;
    return read;
}

}  // namespace zandrel
