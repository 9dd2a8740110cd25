/*
 * Finds days and months in UTC through the calendar of the standard library, and goes back to
 * seconds for the result.
 */
#include "client/app/UnixTime.h"

#include <chrono>

#include "core/Format.h"

namespace zandrel {

namespace {

using std::chrono::days;
using std::chrono::seconds;

std::chrono::sys_days DayOf(std::int64_t moment) {
    // Rounds toward the past: -1 falls on 1969-12-31, where a plain cast would give 1970-01-01.
    return std::chrono::floor<days>(std::chrono::sys_seconds(seconds(moment)));
}

std::int64_t SecondsOf(std::chrono::sys_days day) {
    return seconds(day.time_since_epoch()).count();
}

}  // namespace

std::int64_t UnixTime::UnixTimestampAtStartOfDay(int dayOffset) const {
    return SecondsOf(DayOf(Current()) + days(dayOffset));
}

std::int64_t UnixTime::StartOfDay(std::int64_t moment) {
    return SecondsOf(DayOf(moment));
}

int UnixTime::GetMonthOfTimestamp(std::int64_t moment) {
    return static_cast<int>(static_cast<unsigned>(std::chrono::year_month_day(DayOf(moment)).month()));
}

std::string UnixTime::SecondsToDisplayString(std::int64_t seconds) {
    const std::int64_t hours = seconds / 3600;
    const std::int64_t minutes = seconds / 60 % 60;
    const std::int64_t rest = seconds % 60;
    // Hours are not wrapped at a day: 90,000 seconds give 25:00:00. From 3907 come 1 hour, 65 % 60
    // = 5 minutes and 7 seconds.
    return hours < 1 ? Format("{0}:{1:02}", minutes, rest) : Format("{0}:{1:02}:{2:02}", hours, minutes, rest);
}

}  // namespace zandrel
