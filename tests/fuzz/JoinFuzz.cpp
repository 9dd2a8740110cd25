/*
 * Reads the input as a JSON join request and writes it; reading and writing that text again must
 * change nothing. A ProtocolError is an accepted refusal.
 */
#include "FuzzTarget.h"
#include "protocol/JoinRoomRequest.h"
#include "protocol/Json.h"
#include "protocol/ProtocolError.h"

namespace zandrel {

std::vector<FuzzInput> MakeSeeds() {
    const std::string text = ToJson(JoinRoomRequest());
    return {{text.begin(), text.end()}};
}

}  // namespace zandrel

int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    using namespace zandrel;
    try {
        const std::string text = ToJson(FromJson<JoinRoomRequest>({reinterpret_cast<const char*>(data), size}));
        // The text itself is the message, so a failure shows it.
        Require(ToJson(FromJson<JoinRoomRequest>(text)) == text, text);
    } catch (const ProtocolError&) {
    }
    return 0;
}
