/*
 * Reads the clock of the scene in UTC milliseconds and derives days, ages and texts from it. Spans
 * are split by whole division into days, hours, minutes and seconds. Texts for the player take
 * their units from the localization, while texts to be stored are built without it, so that they
 * can be read back in another language. Once detection is started, each frame compares the clock
 * with one kept moment and raises the event when it is reached.
 */
#include "client/app/TimeManager.h"

#include <cmath>

#include "client/app/LumoLocalization.h"
#include "core/Clock.h"
#include "core/Format.h"
#include "core/Text.h"
#include "engine/scene/Scene.h"
#include "schema/DateText.h"

namespace zandrel {

namespace {

constexpr std::int64_t SECOND = 1000;
constexpr std::int64_t MINUTE = 60 * SECOND;
constexpr std::int64_t HOUR = 60 * MINUTE;
constexpr std::int64_t DAY = 24 * HOUR;
// Keeps the sum in range: so many days are 864,000,000,000,000 milliseconds, far below what 64
// bits hold.
constexpr std::int64_t MOST_DAYS = 10'000'000;

struct Unit {
    std::int64_t length;
    const char* abbreviation;  // a text id
};
constexpr Unit DAYS{DAY, "Generic/Time/Abbreviation/Days"};
constexpr Unit HOURS{HOUR, "Generic/Time/Abbreviation/Hours"};
constexpr Unit MINUTES{MINUTE, "Generic/Time/Abbreviation/Minutes"};
constexpr Unit SECONDS{SECOND, "Generic/Time/Abbreviation/Seconds"};

/// A part of a span that is written with so many digits, or with any number of them when there are none.
std::optional<std::int64_t> ReadPart(std::string_view text, std::size_t digits, std::int64_t largest) {
    const auto number = ParseNumber<std::int64_t>(text);
    const bool fits = number && *number <= largest && (digits == 0 || text.size() == digits);
    // A sign is refused here because it may stand only once, before the whole span; -5 would
    // otherwise pass the upper limit.
    if (!fits || text.empty() || text.front() == '-') return std::nullopt;
    return number;
}

/// What stands behind the point of the seconds, up to seven digits.
std::optional<std::int64_t> ReadFraction(std::string_view text) {
    if (text.empty() || text.size() > 7 || !ReadPart(text, 0, 9'999'999)) return std::nullopt;
    std::string digits(text);
    // Brings the digits to whole milliseconds: "5" becomes "500", and "1234567" is cut to "123"
    // without rounding.
    digits.resize(3, '0');
    return ParseNumber<std::int64_t>(digits);
}

/// "hh:mm", "hh:mm:ss" or "hh:mm:ss.fffffff".
std::optional<std::int64_t> ReadTimeOfDay(std::string_view text) {
    const auto parts = Split(text, ':');
    if (parts.size() < 2 || parts.size() > 3) return std::nullopt;
    const auto hours = ReadPart(parts[0], 2, 23);
    const auto minutes = ReadPart(parts[1], 2, 59);
    if (!hours || !minutes) return std::nullopt;
    const std::int64_t time = *hours * HOUR + *minutes * MINUTE;
    if (parts.size() == 2) return time;
    const std::size_t point = parts[2].find('.');
    const auto seconds = ReadPart(parts[2].substr(0, point), 2, 59);
    // No point means a fraction of 0, but a point with nothing behind it makes the whole text
    // unreadable.
    const auto fraction = point == std::string_view::npos ? 0 : ReadFraction(parts[2].substr(point + 1));
    if (!seconds || !fraction) return std::nullopt;
    return time + *seconds * SECOND + *fraction;
}

}  // namespace

TimeManager::TimeManager() : localization(scene.System<LumoLocalization>()) {}

std::int64_t TimeManager::UtcNow() const {
    return scene.clock.UtcMilliseconds();
}

int TimeManager::UtcNowDays() const {
    return static_cast<int>(UtcNow() / DAY);
}

std::int64_t TimeManager::UtcTommorow() const {
    // Exactly at midnight this gives the midnight a whole day later, not the present moment.
    return (UtcNow() / DAY + 1) * DAY;
}

bool TimeManager::IsToday(double date) const {
    // Rounding down, not toward zero, keeps moments before 1970 in their own day: -1 belongs to
    // day -1, not to day 0.
    return std::floor(date / DAY) == std::floor(static_cast<double>(UtcNow()) / DAY);
}

int TimeManager::MillisecondsToWholeDays(double milliseconds) {
    return static_cast<int>(std::floor(milliseconds / DAY));
}

std::string TimeManager::ToUIString(std::int64_t span, TimeSpanUIFormatType format) const {
    switch (format) {
        case TimeSpanUIFormatType::SHORT:
            return ToShortUIString(span);
        case TimeSpanUIFormatType::FULL:
            return ToFullUIString(span);
        default:
            // Without a format for the player, the span is written in its stored form.
            return ToTimeSpanText(span);
    }
}

std::string TimeManager::ToShortUIString(std::int64_t span) const {
    // Takes the largest unit that fits at least once and drops the rest: 5,400,000 milliseconds
    // are an hour and a half and give 1 with the unit of hours. A negative span is counted in
    // seconds.
    const Unit& unit = span < MINUTE ? SECONDS : span < HOUR ? MINUTES : span < DAY ? HOURS : DAYS;
    return std::to_string(span / unit.length) + localization.GetTranslationText(unit.abbreviation);
}

std::string TimeManager::ToFullUIString(std::int64_t span) const {
    std::string text;
    const auto add = [&](std::int64_t number, const Unit& unit) {
        if (!text.empty()) text += ' ';
        text += std::to_string(number) + localization.GetTranslationText(unit.abbreviation);
    };
    if (span >= DAY) add(span / DAY, DAYS);
    if (span % DAY >= HOUR) add(span % DAY / HOUR, HOURS);
    if (span % HOUR >= MINUTE) add(span % HOUR / MINUTE, MINUTES);
    // Tests the whole span, not a remainder, so seconds vanish from an hour on. A span of zero
    // still gets its 0 seconds, so the text is not empty.
    if (span < HOUR) add(span % MINUTE / SECOND, SECONDS);
    return text;
}

std::string TimeManager::ToAgeString(std::int64_t date) const {
    const std::int64_t span = TimeSpanFromUnixTimeToNow(date);
    // A date in the future gives a negative span and so reads as less than a minute ago.
    const std::string length =
        span < MINUTE ? localization.GetTranslationText("Generic/Time/LessThan1Minute") : ToShortUIString(span);
    return localization.GetTranslationText("Generic/Time/Ago", {{"timeSpan", length}});
}

std::string TimeManager::ToDateText(std::optional<std::int64_t> date) {
    return date ? zandrel::ToDateText(*date) : std::string();
}

std::optional<std::int64_t> TimeManager::FromDateText(std::string_view text) {
    return zandrel::FromDateText(Trim(text));
}

std::string TimeManager::ToTimeSpanText(std::optional<std::int64_t> span) {
    if (!span) return {};
    // The parts are taken from the length without its sign, or each of them would carry a minus of
    // its own.
    const std::int64_t length = std::abs(*span);
    std::string text = *span < 0 ? "-" : "";
    if (length >= DAY) text += Format("{0}.", length / DAY);
    text += Format("{0:02}:{1:02}:{2:02}", length % DAY / HOUR, length % HOUR / MINUTE, length % MINUTE / SECOND);
    // Four zeros fill the milliseconds up to seven digits. A span of 93,784,500 is one day, 2
    // hours, 3 minutes and 4.5 seconds, and becomes "1.02:03:04.5000000".
    if (length % SECOND != 0) text += Format(".{0:03}0000", length % SECOND);
    return text;
}

std::optional<std::int64_t> TimeManager::FromTimeSpanText(std::string_view text) {
    text = Trim(text);
    // The sign holds for days and time together: "-1.02:00:00" is minus 26 hours.
    const bool isNegative = text.starts_with('-');
    if (isNegative) text.remove_prefix(1);

    std::int64_t length = 0;
    const std::size_t point = text.find('.');
    const bool hasTime = text.find(':') != std::string_view::npos;
    // A point before the first colon ends the days, while one behind it begins the fraction of the
    // seconds. Without a colon the whole text is a number of days, so "7" is a week.
    const bool hasDays = !hasTime || point < text.find(':');
    if (hasDays) {
        const auto days = ReadPart(text.substr(0, hasTime ? point : std::string_view::npos), 0, MOST_DAYS);
        if (!days) return std::nullopt;
        length = *days * DAY;
        if (hasTime) text.remove_prefix(point + 1);
    }
    if (hasTime) {
        const auto time = ReadTimeOfDay(text);
        if (!time) return std::nullopt;
        length += *time;
    }
    return isNegative ? -length : length;
}

void TimeManager::StartDetectDayChange() {
    dayChange = UtcTommorow() + DELAY_AFTER_DAY_CHANGE;
}

void TimeManager::OnFrame() {
    if (!dayChange) return;
    // The kept moment can lie beyond the coming one only if the clock was set back over a
    // midnight. That counts as a change of day, too; otherwise the event would wait until the old
    // moment came round.
    const bool wasSetBack = *dayChange > UtcTommorow() + DELAY_AFTER_DAY_CHANGE;
    if (UtcNow() < *dayChange && !wasSetBack) return;
    // The next moment is set before the event is raised, so a listener that stops the detection is
    // not overruled. After several nights asleep the event comes once, not once for each night.
    StartDetectDayChange();
    DayChanged.Raise();
}

}  // namespace zandrel
