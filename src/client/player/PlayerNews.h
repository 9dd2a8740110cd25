#pragma once

#include <string>

#include "client/player/PlayerMessageType.h"
#include "core/Signal.h"
#include "schema/Types.h"

namespace zandrel {

class PlayerHandler;

/// What the interface wants to know of those who play. It stays, while the players' objects come and go.
struct PlayerNews {
    // --- Of who plays here ------------------------------------------------------------------------------------------

    Signal<PlayerMessageType> MessageShown;
    /// The title and the line below it, as ids of texts, and whether they stay for a short time only.
    Signal<const char*, const char*, bool> InstructionShown;
    /// The same for what concerns everybody, as it is read; the lower line may be empty.
    Signal<const std::string&, const std::string&> AnnouncementShown;
    /// Commands wait for the server (true), or go through again.
    Signal<bool> ConnectionStalled;
    Signal<float> HealthChanged;  // as a share of what it begins with
    Signal<> ScoreChanged;
    /// An ability on the ground is owned already; `UNINITIALIZED`: there is no room for it beside those that can be
    /// dropped.
    Signal<AbilityType> AbilityHighlighted;

    // --- Of anybody -------------------------------------------------------------------------------------------------

    enum class Effect { DUG_GROUND, DIGGER_VANISHED, DIGGER_APPEARED, SHADOW_TRAIL };
    Signal<PlayerHandler&, Effect> EffectNeeded;
};

}  // namespace zandrel
