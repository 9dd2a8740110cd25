/*
 * Announces a phase of the defense mode with its start and end, the stage, the score and the wave.
 * Describe passes the members in the order of their declaration.
 */
#pragma once

#include <cstdint>
#include <string>

#include "protocol/TextLimits.h"
#include "protocol/events/DefenseModeState.h"

namespace zandrel {

/// A new phase of the defense mode.
struct SetDefenseModeStateEvent {
    DefenseModeState defenseModeState = DefenseModeState::UNINITIALIZED;
    float startTime = 0;
    float endTime = 0;
    std::string stageId;
    std::int32_t score = 0;
    std::uint8_t waveNumber = 0;  // from 0
    std::uint8_t numPlayersAtStartOfWave = 0;

    static void Describe(auto& fields, auto& event) {
        fields("defenseModeState", event.defenseModeState);
        fields("startTime", event.startTime);
        fields("endTime", event.endTime);
        // Text takes a byte limit along with the string, so MAX_NAME_BYTES counts bytes, not
        // characters.
        fields.Text("stageId", event.stageId, MAX_NAME_BYTES);
        fields("score", event.score);
        fields("waveNumber", event.waveNumber);
        fields("numPlayersAtStartOfWave", event.numPlayersAtStartOfWave);
    }
};

}  // namespace zandrel
