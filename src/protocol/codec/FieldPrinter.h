/*
 * Appends a record to a string as its class name followed by " name: value" for each field. Print
 * runs the record's Describe with a printer, whose public members pass the value on to the Add
 * overload for its type. A nested record goes back through Print and so shows its own class name.
 * Everything is appended to the caller's string, which has to outlive the printer.
 */
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "core/Format.h"
#include "core/Names.h"
#include "protocol/UpdateEvent.h"
#include "protocol/codec/WireType.h"
#include "schema/Names.h"

namespace zandrel {

/// Writes fields for people who read logs.
class FieldPrinter {
public:
    explicit FieldPrinter(std::string& target) : text(target) {}

    /// The class name and all fields, also those that do not travel.
    static void Print(const auto& record, std::string& text) {
        text += CLASS_NAME<std::remove_cvref_t<decltype(record)>>;
        FieldPrinter fields(text);
        record.Describe(fields, record);
    }

    void operator()(std::string_view name, const auto& value) {
        text.append(" ").append(name).append(": ");
        Add(value);
    }
    void Varint(const char* name, std::uint32_t value) { (*this)(name, value); }
    void Text(const char* name, const std::string& value, std::size_t) { (*this)(name, value); }
    // Shows only whether there is a value, not its text or length. The string_view is needed: a
    // bare `const char*` would convert to bool first and print "True".
    void Secret(const char* name, const std::string& value, std::size_t) {
        (*this)(name, std::string_view(value.empty() ? "" : "***"));
    }
    void Byte(const char* name, int count) { (*this)(name, count); }
    void Ushort(const char* name, int count) { (*this)(name, count); }
    void Local(const char* name, const auto& value) { (*this)(name, value); }

    // Describe compares this with version numbers, so the largest int lets through a field such as
    // one that begins at 110.
    static constexpr int version = ALL_FIELDS;

private:
    void Add(bool value) { text += value ? "True" : "False"; }
    void Add(std::string_view value) { text += value; }
    void Add(const WireNumber auto& value) { text += Format("{0}", value); }
    void Add(const UpdateEvent& event) { text += event.ToString(); }
    void Add(const WireRecord auto& record) { Print(record, text); }

    template <WireEnum Enum>
    void Add(Enum value) {
        const std::string name(NameOf(value));
        // A number without a name can arrive from the wire. It is printed as the number, and the
        // cast leads to the overload for numbers instead of back to this one.
        name.empty() ? Add(static_cast<std::int32_t>(value)) : Add(name);
    }

    void Add(const WireList auto& list) {
        text += "[ ";
        AddJoined(list, [&](const auto& element) { Add(element); });
        text += " ]";
    }
    template <class Key, class Value>
    void Add(const std::map<Key, Value>& map) {
        text += "{ ";
        // Keys are left out, and the values appear in the order of the keys.
        AddJoined(map, [&](const auto& entry) { Add(entry.second); });
        text += " }";
    }
    void AddJoined(const auto& elements, auto&& addOne) {
        // Empty before the first element, so that commas stand only between elements: two give "[
        // a, b ]", none gives "[  ]".
        const char* separator = "";
        for (const auto& element : elements) {
            text += separator;
            addOne(element);
            separator = ", ";
        }
    }

    std::string& text;
};

}  // namespace zandrel
