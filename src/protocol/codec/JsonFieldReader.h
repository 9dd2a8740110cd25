/*
 * Fills a record by looking up each field that its Describe names in a JSON object, so the order
 * of the members doesn't matter. A member that is missing or null leaves the field as it was, and
 * one of the wrong type throws a ProtocolError. Numbers out of range become the nearest that fits,
 * except in Ushort. Nested records and the entries of maps get a reader of their own for the inner
 * object, with the same choice of Members.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <type_traits>

#include "core/Format.h"
#include "core/Text.h"
#include "protocol/ProtocolError.h"
#include "protocol/TextLimits.h"
#include "protocol/codec/WireType.h"

namespace zandrel {

/// Fills fields from the members of a JSON object.
class JsonFieldReader {
public:
    // Decides about the fields that Describe passes to Local: under OF_ANSWERS they keep their
    // value even if the JSON has them.
    enum class Members {
        OF_ANSWERS,  // what travels in packets, too
        ALL,
    };
    explicit JsonFieldReader(const nlohmann::json& source, Members wanted = Members::OF_ANSWERS)
        : object(source), members(wanted) {}

    void operator()(const char* name, bool& value) {
        if (const auto* member = Find(name, &nlohmann::json::is_boolean)) value = member->get<bool>();
    }
    void operator()(const char* name, WireRecord auto& record) {
        const auto* member = Find(name, &nlohmann::json::is_object);
        if (!member) return;
        JsonFieldReader fields(*member, members);
        record.Describe(fields, record);
    }
    /// A key that is no number of an enumeration is passed over.
    template <WireEnum Key, WireRecord Value>
    void operator()(const char* name, std::map<Key, Value>& records) {
        const auto* member = Find(name, &nlohmann::json::is_object);
        if (!member) return;
        for (const auto& [key, entry] : member->items()) {
            const auto number = ParseNumber<std::int32_t>(key);
            // An entry that is no object is skipped without an error, unlike a field of the wrong
            // type.
            if (!number || !entry.is_object()) continue;
            JsonFieldReader fields(entry, members);
            // Merges into the map: an existing record keeps the fields that the JSON leaves out, a
            // new one starts from its defaults, and records that the JSON doesn't name stay.
            Value& record = records[static_cast<Key>(*number)];
            record.Describe(fields, record);
        }
    }
    template <WireNumber Number>
    void operator()(const char* name, Number& value) {
        if (const auto* member = Find(name, &nlohmann::json::is_number)) value = Fitting<Number>(*member);
    }
    template <WireEnum Enum>
    void operator()(const char* name, Enum& value) {
        // Starts from the present value, so that a missing member changes nothing.
        std::int32_t number = static_cast<std::int32_t>(value);
        (*this)(name, number);
        value = static_cast<Enum>(number);
    }

    void Text(const char* name, std::string& text, std::size_t maxBytes) {
        if (const auto* member = Find(name, &nlohmann::json::is_string)) {
            text = CutText(member->get_ref<const std::string&>(), maxBytes);
        }
    }
    void Byte(const char* name, int& count) { (*this)(name, count); }
    /// The one kind of number that must fit.
    void Ushort(const char* name, auto& count) {
        // The wide type keeps the number from being fitted before the check: 70000 is still 70000
        // below and throws, while a 16-bit target would have received 65535.
        std::int64_t number = count;
        (*this)(name, number);
        if (number < 0 || number > 0xFFFF) throw ProtocolError(Format("{0} can't be {1}", name, number));
        count = static_cast<std::uint16_t>(number);
    }
    template <class Value>
    void Local(const char* name, Value& value) {
        if (members != Members::ALL) return;
        // A plain string has no overload above, so it goes through Text, with the limit for names.
        if constexpr (std::is_same_v<Value, std::string>) {
            Text(name, value, MAX_NAME_BYTES);
        } else {
            (*this)(name, value);
        }
    }

    static constexpr int version = ALL_FIELDS;

private:
    using Check = bool (nlohmann::json::*)() const noexcept;

    // Returns null for a member that is missing or null, which callers take as "leave the field
    // alone". The pointer leads into `object` and is valid only as long as that JSON.
    const nlohmann::json* Find(const char* name, Check isRight) const {
        const auto member = object.find(name);
        if (member == object.end() || member->is_null()) return nullptr;
        if (!((*member).*isRight)()) throw ProtocolError(Format("{0} can't be a {1}", name, member->type_name()));
        return &*member;
    }

    // The nearest number that the field can hold.
    template <class Number>
    static Number Fitting(const nlohmann::json& member) {
        using Limits = std::numeric_limits<Number>;
        if constexpr (std::is_floating_point_v<Number>) {
            return static_cast<Number>(std::clamp<double>(member.get<double>(), Limits::lowest(), Limits::max()));
        } else if (member.is_number_float()) {
            const double number = member.get<double>();
            // The limits are checked before the cast because casting a double outside the range is
            // undefined. For std::int64_t the largest value rounds up to 2^63 as a double, which
            // doesn't fit, so `>=` is needed instead of `>`.
            if (number >= static_cast<double>(Limits::max())) return Limits::max();
            return number <= static_cast<double>(Limits::min()) ? Limits::min()
                                                                : static_cast<Number>(std::nearbyint(number));
        } else if (member.is_number_unsigned()) {
            // Can't be negative, so only the upper limit counts: 300 becomes 255 in a
            // std::uint8_t.
            return static_cast<Number>(std::min<std::uint64_t>(member.get<std::uint64_t>(), Limits::max()));
        } else {
            // From parsed text only negative integers come here, so the lower limit is enough: -5
            // becomes 0 in an unsigned field.
            return static_cast<Number>(std::max<std::int64_t>(member.get<std::int64_t>(), Limits::min()));
        }
    }

    // Only a reference, so the JSON has to outlive the reader.
    const nlohmann::json& object;
    const Members members;
};

}  // namespace zandrel
