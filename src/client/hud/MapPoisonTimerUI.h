#pragma once

#include <optional>
#include <string>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "rules/map/MapPoisonManager.h"

namespace zandrel {

/// Says on the card at the top what the poison does, and for how long.
class MapPoisonTimerUI final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::SCREENS;

    std::string GetLabelForState(MapPoisonManager::State state) const;
    /// "02:05", below a minute ":45". When the time is over, dots that come and go.
    static std::string FormatTime(float seconds);

    void OnFrame() override;

private:
    std::optional<MapPoisonManager::State> shownState;
    int shownTime = 0;
};

}  // namespace zandrel
