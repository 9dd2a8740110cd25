#pragma once

#include <cstdint>
#include <string>

#include "client/app/ClientManager.h"
#include "client/app/TimeManager.h"

namespace zandrel {

class Text;

/// How long it is until something, on a label: alone, or within a sentence. Stays at nothing when it is over.
class Countdown final : public ClientManagerBehaviour {
public:
    explicit Countdown(TimeSpanUIFormatType timeFormat = TimeSpanUIFormatType::SHORT) : format(timeFormat) {}

    /// ms since 1970.
    void SetEndTime(std::int64_t milliseconds);
    /// The sentence, and the name that stands in it for the time.
    void SetLocalizationID(std::string id, std::string token);

    void OnFrame() override;

private:
    void Refresh();

    TimeSpanUIFormatType format;
    std::int64_t endTime = 0;
    std::string localizationID;
    std::string tokenID;
    double lastRefreshTime = 0;  // scene time
};

}  // namespace zandrel
