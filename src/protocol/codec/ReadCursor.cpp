/*
 * Holds the rarer paths of reading that the inlined steps call: varints longer than one byte, and
 * the error when data runs out.
 */
#include "protocol/codec/ReadCursor.h"

#include "core/Format.h"
#include "protocol/ProtocolError.h"

namespace zandrel {

const std::uint8_t* ReadCursor::ReadLongVarint(ReadCursor bytes, std::uint32_t& value, const char* field) {
    for (unsigned shift = 0; shift < 32; shift += 7) {
        const std::uint32_t byte = bytes.Read<std::uint8_t>(field);
        // 0xAC 0x02 gives 0x2C + (2 << 7) = 300. In the fifth byte, bits beyond the 32nd fall
        // away.
        value |= (byte & 0x7F) << shift;
        if (byte < 0x80) break;
    }
    return bytes.next;
}

void ReadCursor::Fail(std::size_t needed, std::size_t left, const char* field) {
    throw ProtocolError(Format("{0} needs {1} bytes, {2} are left", field, needed, left));
}

}  // namespace zandrel
