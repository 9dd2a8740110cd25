#include "system/net/ForeignJson.h"

#include <string>
#include <utility>
#include <vector>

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

/// Appends whatever comes: the parser's own way looks through all members of an object for each new one.
class OrderedReader {
public:
    using Json = nlohmann::ordered_json;

    bool null() { return Add(nullptr); }
    bool boolean(bool value) { return Add(value); }
    bool number_integer(Json::number_integer_t value) { return Add(value); }
    bool number_unsigned(Json::number_unsigned_t value) { return Add(value); }
    bool number_float(Json::number_float_t value, const std::string&) { return Add(value); }
    bool string(std::string& value) { return Add(std::move(value)); }
    bool binary(Json::binary_t&) { return false; }  // is no text
    bool start_object(std::size_t) { return Open(Json::object()); }
    bool start_array(std::size_t) { return Open(Json::array()); }
    bool end_object() { return Close(); }
    bool end_array() { return Close(); }
    bool key(std::string& name) {
        nextKey = std::move(name);
        return true;
    }
    static bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception&) { return false; }

    Json whole;

private:
    bool Add(Json value) {
        Place(std::move(value));
        return true;
    }
    bool Open(Json container) {
        open.push_back(&Place(std::move(container)));
        return true;
    }
    bool Close() {
        open.pop_back();
        return true;
    }
    Json& Place(Json value) {
        if (open.empty()) return whole = std::move(value);
        if (open.back()->is_array()) return open.back()->get_ref<Json::array_t&>().emplace_back(std::move(value));
        Json::object_t::Container& members = open.back()->get_ref<Json::object_t&>();
        return members.emplace_back(std::move(nextKey), std::move(value)).second;
    }

    std::vector<Json*> open;  // each within the one before, which does not grow meanwhile
    std::string nextKey;
};

}  // namespace

nlohmann::json ReadForeignJson(std::string_view text, int mostValues) {
    const std::string json = RepairText(text);
    if (IsOverloaded(json, mostValues)) return nullptr;
    nlohmann::json read = nlohmann::json::parse(json, nullptr, false);
    if (read.is_discarded()) return nullptr;
    return read;
}

nlohmann::ordered_json ReadOrderedForeignJson(std::string_view text, int mostValues) {
    const std::string json = RepairText(text);
    OrderedReader reader;
    const bool isRead = !IsOverloaded(json, mostValues) && nlohmann::ordered_json::sax_parse(json, &reader);
    return isRead ? std::move(reader.whole) : nullptr;
}

}  // namespace zandrel
