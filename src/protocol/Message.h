#pragma once

#include <string>

namespace zandrel {

class ByteBuffer;

/// What stands alone on the wire or in a file. All of it follows from `Self::Describe`, which visits the fields in
/// wire order; a copy is the C++ copy. The version is that of the client at the other end.
template <class Self>
struct Message {
    /// Throws a `ProtocolError` when the bytes end too early or make no sense.
    static Self ReadFrom(ByteBuffer& buffer, int version);

    /// Returns the number of bytes, which is that of `CalculateSize`.
    int WriteTo(ByteBuffer& buffer, int version) const;
    int CalculateSize(int version) const;

    /// Every field to 0, false or empty; lists keep their memory.
    void Reset();
    std::string ToString() const;
};

}  // namespace zandrel
