/*
 * Turns a message type into a fuzz target. Seeds are filled from a fixed random sequence and
 * written out; each input is then read, written, read and written once more. Both sides use the
 * same layout, a choice byte and then the message, so seeds and inputs pass through the same
 * Version and Write.
 */
#pragma once

#include "FuzzTarget.h"
#include "core/Names.h"
#include "core/Random.h"
#include "protocol/ByteBuffer.h"
#include "protocol/MessageFiller.h"
#include "protocol/ProtocolError.h"

namespace zandrel {

/// Inputs of a message: a byte that chooses the version, then the bytes of the message.
template <class Message>
class MessageTarget {
public:
    static std::vector<FuzzInput> MakeSeeds() {
        Random random(11);
        // The second draw shifts the first by 32 places or more, so small values turn up often and
        // not just huge ones.
        MessageFiller filler([&] { return static_cast<std::uint32_t>(random.Bits() >> random.Int(32, 64)); });
        std::vector<FuzzInput> seeds;
        for (std::uint8_t choice = 0; choice < 60; ++choice) {
            FuzzInput seed = Write(filler.Make<Message>(), Version(choice));
            seed.insert(seed.begin(), choice);
            seeds.push_back(std::move(seed));
        }
        return seeds;
    }

    /// What can be read is written and read again without a change.
    static void Test(std::span<const std::uint8_t> input) {
        if (input.empty()) return;
        const int version = Version(input.front());
        ByteBuffer received = ByteBuffer::Wrap(input.subspan(1));
        try {
            const Message message = Message::ReadFrom(received, version);
            const FuzzInput written = Write(message, version);
            ByteBuffer again = ByteBuffer::Wrap(written);
            // Compared with the first writing, not with the input, which may hold bytes that the
            // message never read.
            Require(Write(Message::ReadFrom(again, version), version) == written, message.ToString());
        } catch (const ProtocolError&) {
        }
    }

private:
    static int Version(std::uint8_t choice) {
        // The remainder makes each byte a valid choice: 8 % 6 is 2, so version 110. The 60 seeds
        // meet each version ten times.
        static constexpr int VERSIONS[] = {0, 109, 110, 120, 125, 134};
        return VERSIONS[choice % std::size(VERSIONS)];
    }

    static FuzzInput Write(const Message& message, int version) {
        FuzzInput bytes(static_cast<std::size_t>(message.CalculateSize(version)));
        ByteBuffer buffer = ByteBuffer::Wrap(bytes);
        Require(message.WriteTo(buffer, version) == static_cast<int>(bytes.size()), "the size was wrong");
        return bytes;
    }
};

}  // namespace zandrel

// Use it once in a program, since it defines two functions, and with a bare name from zandrel,
// since it puts the namespace in front itself.
#define FUZZ_MESSAGE(Message)                                                \
    std::vector<zandrel::FuzzInput> zandrel::MakeSeeds() {                   \
        return MessageTarget<Message>::MakeSeeds();                          \
    }                                                                        \
    int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) { \
        zandrel::MessageTarget<zandrel::Message>::Test({data, size});        \
        return 0;                                                            \
    }
