/*
 * Puts a record into a buffer as the counterpart of FieldReader. Write starts at the given room,
 * the record's Describe hands over one field after the other, and the place behind the last byte
 * is returned. Both sides must use the same version and order of fields, since nothing in the
 * bytes tells one field from another. When the room runs out, the cursor throws, and the bytes
 * written before stay in the buffer.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>

#include "core/Text.h"
#include "protocol/UpdateEvent.h"
#include "protocol/codec/Inline.h"
#include "protocol/codec/WireType.h"
#include "protocol/codec/WriteCursor.h"

namespace zandrel {

/// Writes fields one after the other.
class FieldWriter {
public:
    FieldWriter(WriteCursor room, int clientVersion) : version(clientVersion), cursor(room) {}

    /// Writes a whole record and returns the place behind it.
    static std::uint8_t* Write(const WireRecord auto& record, WriteCursor room, int version) {
        FieldWriter fields(room, version);
        record.Describe(fields, record);
        return fields.cursor.next;
    }

    ALWAYS_INLINE void operator()(const char*, bool value) { cursor.WriteBool(value); }
    ALWAYS_INLINE void operator()(const char*, WireNumber auto value) { cursor.Write(value); }
    ALWAYS_INLINE void operator()(const char*, WireEnum auto value) {
        cursor.WriteVarint(static_cast<std::uint32_t>(value));
    }
    ALWAYS_INLINE void operator()(const char*, const UpdateEvent& event) {
        // The event moves only its own copy of the cursor. Without the assignment the next field
        // would overwrite it.
        cursor.next = event.WriteTo(cursor, version);
    }
    ALWAYS_INLINE void operator()(const char*, const WireRecord auto& record) { record.Describe(*this, record); }
    ALWAYS_INLINE void operator()(const char* name, const WireList auto& list) {
        cursor.WriteVarint(static_cast<std::uint32_t>(list.size()));
        for (const auto& element : list) {
            (*this)(name, element);
        }
    }

    ALWAYS_INLINE void Varint(const char*, std::uint32_t value) { cursor.WriteVarint(value); }
    ALWAYS_INLINE void Text(const char*, const std::string& text, std::size_t maxBytes) {
        // The length in front is that of the cut text, so it agrees with the bytes that follow.
        cursor.WriteString(CutView(text, maxBytes));
    }
    ALWAYS_INLINE void Secret(const char* name, const std::string& text, std::size_t maxBytes) {
        Text(name, text, maxBytes);
    }

    // Counters stop at the largest value that travels.
    ALWAYS_INLINE void Byte(const char*, int count) {
        // 300 travels as 255 and -5 as 0, where the cast alone would turn 300 into 44.
        cursor.Write(static_cast<std::uint8_t>(std::clamp(count, 0, 0xFF)));
    }
    ALWAYS_INLINE void Ushort(const char*, int count) {
        cursor.Write(static_cast<std::uint16_t>(std::clamp(count, 0, 0xFFFF)));
    }
    // Takes no room. FieldReader and FieldMeasurer skip these fields as well, and the three have
    // to agree.
    ALWAYS_INLINE void Local(const char*, const auto&) {}

    const int version;

private:
    WriteCursor cursor;
};

}  // namespace zandrel
