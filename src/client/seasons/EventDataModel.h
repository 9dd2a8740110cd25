#pragma once

#include "client/ui/UIController.h"
#include "schema/Messages.h"

namespace zandrel {

/// Which season, or the medal road.
struct EventDataModel final : UIModel {
    explicit EventDataModel(const ::EventData::EventData& shown) : eventData(shown) {}

    const ::EventData::EventData& eventData;
};

}  // namespace zandrel
