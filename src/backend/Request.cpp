#include "backend/Request.h"

#include <algorithm>

#include "core/Format.h"
#include "core/Text.h"

namespace zandrel {

namespace {

constexpr int DEEPEST = 32;
constexpr int MOST_VALUES = 10'000;

/// Whether lists and objects stand too deep inside of each other, or hold so many values that these take many times the
/// memory of their text. The parser could tell how deep it is, too, but then it looks through all that it has read of a
/// list at the end of each entry.
bool IsOverloaded(std::string_view json) {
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
        if (depth > DEEPEST || numValues > MOST_VALUES) return true;
    }
    return false;
}

[[noreturn]] void FailMalformed() {
    throw RequestError(400, "Backend/Malformed");
}

const Json& Member(const Json& request, const char* name) {
    const auto member = request.find(name);
    if (member == request.end()) FailMalformed();
    return *member;
}

}  // namespace

Reply RequestError::ToReply() const {
    Json error{{"message", what()}};
    if (code != 0) error["code"] = code;
    return {status, Json{{"error", error}}.dump()};
}

Json ParseRequest(std::string_view text) {
    const std::string json = RepairText(text);
    if (IsOverloaded(json)) FailMalformed();
    try {
        Json request = Json::parse(json);
        if (request.is_object()) return request;
    } catch (const Json::exception&) {
    }
    FailMalformed();
}

bool Has(const Json& request, const char* name) {
    const auto member = request.find(name);
    return member != request.end() && !member->is_null();
}

std::string TextOf(const Json& request, const char* name, std::size_t mostBytes) {
    const Json& member = Member(request, name);
    if (!member.is_string()) FailMalformed();
    return CutText(member.get_ref<const std::string&>(), mostBytes);
}

std::string OptionalText(const Json& request, const char* name, std::size_t mostBytes) {
    return Has(request, name) ? TextOf(request, name, mostBytes) : "";
}

std::int64_t NumberOf(const Json& request, const char* name, std::int64_t lowest, std::int64_t highest) {
    const Json& member = Member(request, name);
    std::optional<std::int64_t> number;
    if (member.is_number_integer()) number = member.get<std::int64_t>();
    if (member.is_string()) number = ParseNumber<std::int64_t>(member.get_ref<const std::string&>());
    if (!number || *number < lowest || *number > highest) FailMalformed();
    return *number;
}

bool FlagOf(const Json& request, const char* name) {
    const Json& member = Member(request, name);
    if (!member.is_boolean()) FailMalformed();
    return member.get<bool>();
}

Json ObjectOf(const Json& request, const char* name) {
    const Json& member = Member(request, name);
    if (member.is_string()) return ParseRequest(member.get_ref<const std::string&>());
    if (!member.is_object()) FailMalformed();
    return member;
}

Json ListOf(const Json& request, const char* name, std::size_t mostEntries) {
    const Json& member = Member(request, name);
    if (!member.is_array() || member.size() > mostEntries) FailMalformed();
    return member;
}

}  // namespace zandrel
