/*
 * Copies values from one buffer to another, with the input choosing their kinds, and checks that
 * the calculated sizes of varints and strings match what was written. Input that can't be read may
 * be refused with a ProtocolError; any other exception, such as that of Require, leaves the target
 * and counts as a failure.
 */
#include "FuzzTarget.h"
#include "protocol/ByteBuffer.h"
#include "protocol/ProtocolError.h"

namespace zandrel {
namespace {

// The first half of the input chooses what is read from the second half and written again.
void CopyValues(std::span<const std::uint8_t> input) {
    // An odd byte goes to the values: of 11 bytes, 5 are choices and 6 are read.
    ByteBuffer from = ByteBuffer::Wrap(input.subspan(input.size() / 2));
    ByteBuffer to = ByteBuffer::Allocate(input.size());
    for (const std::uint8_t choice : input.first(input.size() / 2)) {
        // The buffer grows with each value, so only the difference is the size of this one.
        const std::size_t before = to.Written().size();
        switch (choice % 8) {
            case 0:
                to.WriteByte(from.ReadByte());
                break;
            case 1:
                to.WriteUshort(from.ReadUshort());
                break;
            case 2:
                to.WriteInt(from.ReadInt());
                break;
            case 3:
                to.WriteLong(from.ReadLong());
                break;
            case 4:
                to.WriteFloat(from.ReadFloat());
                break;
            case 5:
                to.WriteBool(from.ReadBool());
                break;
            case 6: {
                const std::uint32_t value = from.ReadVarint();
                to.WriteVarint(value);
                Require(
                    to.Written().size() - before == static_cast<std::size_t>(ByteBuffer::CalculateVarintSize(value)),
                    "varint of another size");
                break;
            }
            default: {
                const std::string text = from.ReadString();
                to.WriteString(text);
                Require(to.Written().size() - before == static_cast<std::size_t>(ByteBuffer::CalculateStringSize(text)),
                        "text of another size");
            }
        }
    }
}

}  // namespace

std::vector<FuzzInput> MakeSeeds() {
    // The first seed chooses each of the eight kinds once.
    return {{0, 1, 2, 3, 4, 5, 6, 7, 1, 2, 3, 4, 5, 6, 7, 8}, {7, 7, 6, 6, 2, 'a', 'b', 0, 0x80, 1, 5}};
}

}  // namespace zandrel

int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    try {
        zandrel::CopyValues({data, size});
    } catch (const zandrel::ProtocolError&) {
    }
    return 0;
}
