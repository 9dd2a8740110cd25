/*
 * Sends an event at once for a newcomer, and then after each half minute in which they pressed,
 * let go or touched. OnFrame only sets a flag, which the ReportActivity routine reads and clears.
 * The seconds grow with every period, used or idle, and go back to zero when the session count
 * changes.
 */
#include "client/account/EngagementManager.h"

#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "client/app/GameManager.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

constexpr int ACTIVE_PERIOD_SECONDS = 30;
constexpr int MAXIMUM_SESSION_COUNT = 15;

}  // namespace

bool EngagementManager::IsNewcomer() const {
    return gameManager.customMetricsManager->SessionCount() <= MAXIMUM_SESSION_COUNT;
}

void EngagementManager::OnCreated() {
    sessions =
        gameManager.customMetricsManager->SessionCountChanged.Subscribe([this](int, int) { currentActiveSeconds = 0; });
    if (!IsNewcomer()) return;
    LogActiveEngagement();
    Start(ReportActivity());
}

Routine EngagementManager::ReportActivity() {
    for (;;) {
        co_await RealSeconds(ACTIVE_PERIOD_SECONDS);
        currentActiveSeconds += ACTIVE_PERIOD_SECONDS;
        if (!IsNewcomer()) co_return;
        // A negative count passes IsNewcomer too, so it is ruled out here. It is tested first so
        // that the flag is kept until the count is known.
        const bool isKnown = gameManager.customMetricsManager->SessionCount() >= 0;
        if (isKnown && std::exchange(isEngaged, false)) LogActiveEngagement();
    }
}

void EngagementManager::LogActiveEngagement() const {
    gameManager.customMetricsManager->LogEvent(
        "active_engagement", EventParameters().Add("active_seconds", std::int64_t{currentActiveSeconds}));
}

void EngagementManager::OnFrame() {
    const Input& input = scene.input;
    if (input.WentDown(MouseButton::LEFT) || input.WentUp(MouseButton::LEFT) || !input.Touches().empty()) MarkEngaged();
}

void EngagementManager::MarkEngaged() {
    isEngaged = true;
    if (!std::exchange(hasFirstEngagement, true)) {
        gameManager.customMetricsManager->LogEvent("loading/first_interaction", {}, true);
    }
    // Comes after the first interaction is logged, since that event is wanted from experienced
    // players too.
    if (!IsNewcomer()) SetEnabled(false);
}

}  // namespace zandrel
