#pragma once

#include <cstdint>

#include "schema/Messages.h"

namespace zandrel {

/// The features that a configuration switches, under these names in its `flagDatas`.
enum class FeatureFlag : std::uint8_t {
    UNINITIALIZED,
    ENABLE_GOLD_DROPIN,
    ENABLE_GOLD_MINES,
    ENABLE_QUICK_DASH,
    USE_PHOTON_SERVERS_V2,
    ENABLE_CHAT,
    POISON_AS_STATUS_EFFECT,
    ENABLE_LOCALIZATION,
    ENABLE_LARGE_MAP,
    ENABLE_PRIVATE_ROOMS,
    ENABLE_HTG_MICRO_MAP,
    ENABLE_AIRDROP,
    ENABLE_MEDAL_ROAD,
    ENABLE_MODE_ROTATION,
    SILENCE_MINIONS,
    ENABLE_BATTLE_PASS,
    ENABLE_SEND_EMOTE_IN_CHAT_EVENT,
    USE_CUSTOM_GAME_SERVERS,
    MOBILE_IS_AVAILABLE,
    SIMPLE_HAS_DASH,
    ENABLE_REALTIMEDB_CHAT,
    ENABLE_FEATURED_TWITCH_STREAMS,
    ENABLE_FEATURED_YOUTUBE_VIDEOS,
    USE_NEW_GAME_ID_FOR_CHAT,
};

/// Whether a feature's record switches it on. Its required version means nothing.
bool IsOn(const ::FlagData::FlagData& feature);

/// Whether an item or map with this `enableData`, or with none, is offered in a configuration that requires this
/// version of the game. Its inversion means nothing.
bool IsOffered(const ::FlagData::FlagData* enableData, int requiredGameVersion);

}  // namespace zandrel
