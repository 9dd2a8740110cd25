/*
 * Allocates a zeroed array and hands it to the buffer whose cursors already point into it.
 */
#include "protocol/ByteBuffer.h"

namespace zandrel {

ByteBuffer ByteBuffer::Allocate(std::size_t size) {
    auto bytes = std::make_unique<std::uint8_t[]>(size);
    ByteBuffer buffer(std::span(bytes.get(), size));
    buffer.own = std::move(bytes);
    return buffer;
}

}  // namespace zandrel
