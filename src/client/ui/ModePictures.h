#pragma once

#include "core/CompleteTable.h"
#include "protocol/NetworkRoomMode.h"

namespace zandrel {

/// How the rooms of one mode are presented.
struct ModePicture {
    NetworkRoomMode mode;
    const char* name;  // the whole id of its text, or none
    const char* sign;
    bool namesTeamSize;  // the texts of two and of three end in "Duo" and "Trio"
};

inline constexpr ModePicture MODE_PICTURES[] = {
    {NetworkRoomMode::UNINITIALIZED, "", "icons/battle-royale", false},
    {NetworkRoomMode::ROYALE_MODE, "Generic/Mode/ZuzovedErarid", "icons/battle-royale", true},
    {NetworkRoomMode::HOLD_THE_GOLD, "Generic/Mode/HoldTheGold", "icons/hold-the-gold", true},
    {NetworkRoomMode::ROYALE_TRAINING, "Generic/Mode/RoyaleTraining", "icons/battle-royale", false},
    {NetworkRoomMode::GOLD_TRAINING, "Generic/Mode/GoldTraining", "icons/hold-the-gold", false},
    {NetworkRoomMode::DEFENSE, "Generic/Mode/CrystalDefense", "icons/defense", false},
    {NetworkRoomMode::TUTORIAL, "Generic/Mode/Tutorial", "icons/battle-royale", false},
    {NetworkRoomMode::RVB, "Generic/Mode/RvB", "icons/red-vs-blue", false},
    {NetworkRoomMode::WAR, "", "icons/red-vs-blue", false},
};
inline constexpr CompleteTable<MODE_PICTURES, &ModePicture::mode> PICTURES_OF_MODES;

/// The sign that a mode has everywhere.
constexpr const char* GetIconForRoomMode(NetworkRoomMode mode) {
    return PICTURES_OF_MODES[mode].sign;
}

}  // namespace zandrel
