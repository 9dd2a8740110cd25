/*
 * Keeps the last five dates on which the backend ran in the facts table, and reckons from them
 * what time it can be. CountDay records a new date. Now puts the clock's own day in front of the
 * others and takes the middle of what they suggest, so one jump of the clock moves only one end of
 * the span.
 */
#include "backend/Calendar.h"

#include <algorithm>

#include "backend/Request.h"
#include "backend/Store.h"
#include "backend/Times.h"
#include "core/Clock.h"

namespace zandrel {

Calendar::Calendar(Store& keptTables, const Clock& time) : store(keptTables), clock(time) {
    const auto known = store.Run("SELECT value FROM facts WHERE name = 'dates'");
    if (!known.empty()) dates = Json::parse(known[0].Text(0)).get<std::vector<std::int64_t>>();
}

std::vector<std::int64_t> Calendar::DatesUntil(std::int64_t today) const {
    constexpr std::size_t MOST = 5;  // of which two may be wrong
    std::vector<std::int64_t> last{today};
    std::ranges::copy_if(dates, std::back_inserter(last), [today](std::int64_t date) { return date != today; });
    last.resize(std::min(last.size(), MOST));
    return last;
}

/// Each of the last days says what day it would be if one had followed the other, and the middle of that counts.
Calendar::Span Calendar::Now() const {
    const std::int64_t now = clock.UtcMilliseconds();
    std::vector<std::int64_t> guesses = DatesUntil(now / MS_PER_DAY);
    // Dates 465, 100, 99, 98, 97 become 465 and four times 101. Both middles are 101, so earliest
    // falls on day 101 and latest stays with the clock on 465.
    for (std::size_t age = 0; age < guesses.size(); ++age)
        guesses[age] += static_cast<std::int64_t>(age);
    std::ranges::sort(guesses);
    const std::int64_t timeOfDay = now % MS_PER_DAY;
    const std::int64_t lower = guesses[(guesses.size() - 1) / 2];
    const std::int64_t upper = guesses[guesses.size() / 2];
    return {.earliest = std::min(now, lower * MS_PER_DAY + timeOfDay),
            .latest = std::max(now, upper * MS_PER_DAY + timeOfDay)};
}

bool Calendar::CountDay() {
    const std::int64_t today = clock.UtcMilliseconds() / MS_PER_DAY;
    const bool isFirst = dates.empty();
    // Only the newest date is compared. A clock set back to a date further down counts as a
    // change, and DatesUntil moves that date to the front.
    if (!isFirst && dates.front() == today) return false;
    dates = DatesUntil(today);
    store.Run("INSERT OR REPLACE INTO facts VALUES ('dates', ?1)", Json(dates).dump());
    store.Run("UPDATE facts SET value = value + 1 WHERE name = 'daysRun'");
    // The very first day is stored, too, but it follows no other and is not reported.
    return !isFirst;
}

}  // namespace zandrel
