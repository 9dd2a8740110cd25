/*
 * Reads JSON from outside and hands out its members with type and range checked. `ParseRequest`
 * makes sure of an object first, since the readers look members up by name. What a reader cannot
 * accept ends in `FailMalformed`, whose status 400 `ToReply` can turn into an answer.
 */
#include "backend/Request.h"

#include <algorithm>

#include "core/Format.h"
#include "core/Text.h"
#include "system/net/ForeignJson.h"

namespace zandrel {

namespace {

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
    // The code is left out when 0: a 429 for "Backend/TooOften" becomes
    // {"error":{"message":"Backend/TooOften"}}.
    if (code != 0) error["code"] = code;
    return {status, Json{{"error", error}}.dump()};
}

Json ParseRequest(std::string_view text) {
    constexpr int MOST_VALUES = 10'000;
    Json request = ReadForeignJson(text, MOST_VALUES);
    if (!request.is_object()) FailMalformed();
    return request;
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

// Null counts as missing, but a member of another type, such as 5, is still malformed.
std::string OptionalText(const Json& request, const char* name, std::size_t mostBytes) {
    return Has(request, name) ? TextOf(request, name, mostBytes) : "";
}

// 7 and "7" are both taken and both bounds are included; 1.5 is neither an integer nor a text and
// leaves `number` empty.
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
    // The text inside goes through the same limits as a whole request, and must hold an object
    // too.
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
