/*
 * Holds the rarer paths of writing: varints of two to five bytes, and the error when the room is
 * too small.
 */
#include "protocol/codec/WriteCursor.h"

#include "core/Format.h"
#include "protocol/ProtocolError.h"

namespace zandrel {

std::uint8_t* WriteCursor::WriteLongVarint(WriteCursor room, std::uint32_t value) {
    // 300 gives 0xAC, then 0x02; the cast drops the higher bits.
    for (; value >= 0x80; value >>= 7)
        room.Write(static_cast<std::uint8_t>(value | 0x80));
    room.Write(static_cast<std::uint8_t>(value));
    return room.next;
}

void WriteCursor::Fail(std::size_t needed, std::ptrdiff_t left) {
    throw ProtocolError(Format("room for {0} bytes is needed, {1} are left", needed, left));
}

}  // namespace zandrel
