#pragma once

#include <cstdint>

namespace zandrel {

/// A player shows an emote.
struct EmoteEvent {
    std::uint16_t serverObjectID = 0;
    std::uint16_t emoteMetaId = 0;

    static void Describe(auto& fields, auto& event) {
        fields("serverObjectID", event.serverObjectID);
        fields("emoteMetaId", event.emoteMetaId);
    }
};

}  // namespace zandrel
