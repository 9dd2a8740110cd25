/*
 * Builds a JSON object from a record: Write makes an empty object, and the record's Describe adds
 * a member for each field. The members stand in the order of Describe, because ordered_json keeps
 * the order of insertion. JsonFieldReader looks up the same names, so renaming a field there
 * affects stored or foreign JSON too.
 */
#pragma once

#include <cstdint>
#include <map>
#include <nlohmann/json.hpp>
#include <string>

#include "core/Text.h"
#include "protocol/codec/WireType.h"

namespace zandrel {

/// Makes a JSON object of fields, also of those that do not travel in binary.
class JsonFieldWriter {
public:
    explicit JsonFieldWriter(nlohmann::ordered_json& target) : object(target) {}

    static nlohmann::ordered_json Write(const WireRecord auto& record) {
        auto object = nlohmann::ordered_json::object();
        JsonFieldWriter fields(object);
        record.Describe(fields, record);
        return object;
    }

    void operator()(const char* name, const auto& value) { object[name] = value; }
    // More constrained than the overload above, so records are chosen here and become nested
    // objects.
    void operator()(const char* name, const WireRecord auto& record) { object[name] = Write(record); }
    template <WireEnum Key, WireRecord Value>
    void operator()(const char* name, const std::map<Key, Value>& records) {
        // An empty map still gives `{}`. The reference holds only while nothing is added to
        // `object`, since ordered_json keeps its members in a vector that may move.
        auto& members = object[name] = nlohmann::ordered_json::object();
        for (const auto& [key, record] : records) {
            members[std::to_string(static_cast<std::int32_t>(key))] = Write(record);
        }
    }

    void Text(const char* name, const std::string& text, std::size_t maxBytes) {
        object[name] = CutView(text, maxBytes);
    }
    // Not clamped as in FieldWriter: 300 stays 300.
    void Byte(const char* name, int count) { object[name] = count; }
    void Ushort(const char* name, int count) { object[name] = count; }
    void Local(const char* name, const auto& value) { (*this)(name, value); }

    static constexpr int version = ALL_FIELDS;

private:
    nlohmann::ordered_json& object;
};

}  // namespace zandrel
