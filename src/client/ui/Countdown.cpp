/*
 * Writes the time left until a set end into the Text on its own object, at once when the end is
 * set and then about once per second of scene time.
 */
#include "client/ui/Countdown.h"

#include <algorithm>
#include <utility>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Text.h"

namespace zandrel {

void Countdown::SetEndTime(std::int64_t milliseconds) {
    endTime = milliseconds;
    Refresh();
}

// Does not refresh: the sentence appears with the next Refresh, so set it before the end time.
void Countdown::SetLocalizationID(std::string id, std::string token) {
    localizationID = std::move(id);
    tokenID = std::move(token);
}

void Countdown::OnFrame() {
    constexpr double SECONDS = 1;
    if (scene.time.now - lastRefreshTime < SECONDS) return;
    lastRefreshTime = scene.time.now;
    Refresh();
}

void Countdown::Refresh() {
    const TimeManager& times = *gameManager.timeManager;
    // An end that has passed gives a negative difference, which is held at 0.
    const std::string left = times.ToUIString(std::max<std::int64_t>(0, endTime - times.UtcNow()), format);
    const bool isSentence = !localizationID.empty() && !tokenID.empty();
    object.Get<Text>().SetText(isSentence ? Translate(object, localizationID, {{tokenID, left}}) : left);
}

}  // namespace zandrel
