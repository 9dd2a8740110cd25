/*
 * Pins down how numbers and texts become bytes, and how bytes from elsewhere are read back. The
 * first tests write and compare, the later ones feed in odd or broken input. Numbers of fixed size
 * have their lowest byte first, varints carry seven bits in each byte, and texts are preceded by
 * their length in bytes. Whatever would pass the end of a buffer must throw a ProtocolError.
 */
#include <functional>
#include <gtest/gtest.h>

#include "Hex.h"
#include "protocol/ByteBuffer.h"
#include "protocol/ProtocolError.h"

namespace zandrel {
namespace {

using Bytes = std::vector<std::uint8_t>;

TEST(ByteBufferTest, WritesTheBytesThatPeersExpect) {
    // A varint starts with its lowest seven bits, and the high bit says that more follow: 300 is 2
    // * 128 + 44, so 44 with the high bit gives AC, and then comes 02.
    const struct {
        std::function<void(ByteBuffer&)> write;
        const char* bytes;
    } cases[] = {
        {[](auto& buffer) { buffer.WriteVarint(0); }, "00"},
        {[](auto& buffer) { buffer.WriteVarint(127); }, "7F"},
        {[](auto& buffer) { buffer.WriteVarint(128); }, "80 01"},
        {[](auto& buffer) { buffer.WriteVarint(300); }, "AC 02"},
        {[](auto& buffer) { buffer.WriteVarint(0xFFFFFFFF); }, "FF FF FF FF 0F"},
        {[](auto& buffer) { buffer.WriteUshort(0x1234); }, "34 12"},
        {[](auto& buffer) { buffer.WriteShort(-2); }, "FE FF"},
        {[](auto& buffer) { buffer.WriteInt(-2); }, "FE FF FF FF"},
        {[](auto& buffer) { buffer.WriteUlong((1ULL << 32) + 2); }, "02 00 00 00 01 00 00 00"},
        {[](auto& buffer) { buffer.WriteFloat(1); }, "00 00 80 3F"},
        {[](auto& buffer) { buffer.WriteBool(true); }, "01"},
        {[](auto& buffer) { buffer.WriteString("abc"); }, "03 61 62 63"},
        {[](auto& buffer) { buffer.WriteString(""); }, "00"},
        {[](auto& buffer) { buffer.WriteString("\xC3\xA9"); }, "02 C3 A9"},
    };
    for (const auto& [write, bytes] : cases) {
        ByteBuffer buffer = ByteBuffer::Allocate(16);
        write(buffer);
        EXPECT_EQ(Hex(buffer.GetBytes()), bytes);
    }
}

TEST(ByteBufferTest, SizesAreThoseOfTheBytes) {
    ByteBuffer buffer = ByteBuffer::Allocate(300);
    // Apart from 0, these are the values on both sides of each change of length: 127 still takes
    // one byte and 128 takes two, up to the five bytes of the largest.
    for (const std::uint32_t value :
         {0U, 127U, 128U, 16383U, 16384U, 2097151U, 2097152U, 268435455U, 268435456U, ~0U}) {
        buffer.Clear();
        buffer.WriteVarint(value);
        EXPECT_EQ(buffer.Written().size(), ByteBuffer::CalculateVarintSize(value)) << value;
        EXPECT_EQ(buffer.ReadVarint(), value);
    }
    EXPECT_EQ(ByteBuffer::CalculateStringSize(""), 1);
    // A length of 200 no longer fits into seven bits, so two bytes precede the 200 letters.
    EXPECT_EQ(ByteBuffer::CalculateStringSize(std::string(200, 'a')), 202);
}

TEST(ByteBufferTest, ReadsWhatStrangersWrite) {
    // The reads share these bytes in order: five FF, then 01, then 80 00, then 02 for the bool,
    // and at last a text of two bytes. Its FF isn't UTF-8 and becomes the replacement character,
    // EF BF BD.
    const Bytes tooLong = {0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0x01, 0x80, 0x00, 0x02, 0x02, 0x61, 0xFF};
    ByteBuffer buffer = ByteBuffer::Wrap(tooLong);
    EXPECT_EQ(buffer.ReadVarint(), 0xFFFFFFFFU);  // five bytes at most
    EXPECT_EQ(buffer.ReadVarint(), 1U);
    EXPECT_EQ(buffer.ReadVarint(), 0U);  // not the shortest form
    EXPECT_FALSE(buffer.ReadBool());     // only 1 is true
    EXPECT_EQ(buffer.ReadString(), "a\xEF\xBF\xBD");
}

TEST(ByteBufferTest, FloatsKeepTheirBits) {
    // Negative zero and two NaNs with a payload, one quiet and one signalling. Bits are compared
    // because a NaN doesn't equal even itself.
    for (const std::uint32_t bits : {0x80000000U, 0x7FC01234U, 0x7F801234U}) {
        ByteBuffer buffer = ByteBuffer::Allocate(4);
        buffer.WriteUint(bits);
        const float value = buffer.ReadFloat();
        buffer.Clear();
        buffer.WriteFloat(value);
        EXPECT_EQ(buffer.ReadUint(), bits);
    }
}

TEST(ByteBufferTest, NothingHappensBeyondTheEnd) {
    Bytes four(4);
    const Bytes constant(4);
    // Each case fails for its own reason: "abcd" needs five bytes with its length, the constant
    // array has room but mustn't be changed, and the last text claims 4294967295 bytes where one
    // follows.
    const struct {
        const char* name;
        std::function<void()> act;
    } cases[] = {
        {"fifth byte written",
         [&] {
             ByteBuffer buffer = ByteBuffer::Wrap(four);
             buffer.WriteUint(1);
             buffer.WriteByte(1);
         }},
        {"text written", [&] { ByteBuffer::Wrap(four).WriteString("abcd"); }},
        {"constant array written", [&] { ByteBuffer::Wrap(constant).WriteByte(1); }},
        {"number read", [&] { ByteBuffer::Wrap(std::span(four).first(3)).ReadUint(); }},
        {"varint cut", [] { ByteBuffer::Wrap(std::span<const std::uint8_t>()).ReadVarint(); }},
        {"text of four billion bytes",
         [] {
             const Bytes bytes = {0xFF, 0xFF, 0xFF, 0xFF, 0x0F, 0x61};
             ByteBuffer::Wrap(bytes).ReadString();
         }},
    };
    for (const auto& [name, act] : cases)
        EXPECT_THROW(act(), ProtocolError) << name;
}

}  // namespace
}  // namespace zandrel
