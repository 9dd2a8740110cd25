/*
 * Empties a record through its Describe so that the object can be filled again. Containers and
 * texts are cleared, nested records are emptied field by field, and other values are assigned
 * `{}`.
 */
#pragma once

#include <string>

#include "protocol/codec/WireType.h"

namespace zandrel {

/// Empties fields: 0, false, no text, no element. Lists keep their memory.
class FieldResetter {
public:
    void operator()(const char*, auto& value) {
        // This test comes first, so a record with a clear() of its own is emptied by that.
        if constexpr (requires { value.clear(); }) {
            value.clear();
        } else if constexpr (WireRecord<std::remove_cvref_t<decltype(value)>>) {
            value.Describe(*this, value);
        } else {
            // A number or enumeration becomes zero, whatever initializer its member is declared
            // with.
            value = {};
        }
    }
    void Varint(const char* name, auto& value) { (*this)(name, value); }
    void Text(const char*, std::string& text, std::size_t) { text.clear(); }
    void Secret(const char*, std::string& text, std::size_t) { text.clear(); }
    void Byte(const char* name, int& count) { (*this)(name, count); }
    void Ushort(const char* name, auto& count) { (*this)(name, count); }
    void Local(const char* name, auto& value) { (*this)(name, value); }

    static constexpr int version = ALL_FIELDS;
};

}  // namespace zandrel
