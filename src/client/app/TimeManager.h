#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "core/Signal.h"
#include "engine/scene/Component.h"

namespace zandrel {

class LumoLocalization;

enum class TimeSpanUIFormatType { NONE = 0, SHORT = 1, FULL = 2 };

/// The clock of all that turns over at midnight UTC: deals, quests, rewards. Dates are milliseconds since 1970-01-01
/// 00:00 UTC, and spans are milliseconds, too.
class TimeManager final : public Component {
public:
    /// So late after midnight the day changes, that the server's has changed before.
    static constexpr std::int64_t DELAY_AFTER_DAY_CHANGE = 1000;

    TimeManager();

    std::int64_t UtcNow() const;
    std::int64_t UnixMillisecondsNow() const { return UtcNow(); }
    std::int64_t UnixSecondsNow() const { return UtcNow() / 1000; }
    /// Whole days since 1970.
    int UtcNowDays() const;
    /// The next midnight.
    std::int64_t UtcTommorow() const;
    std::int64_t TimeSpanFromUnixTimeToNow(std::int64_t date) const { return UtcNow() - date; }
    bool IsToday(double date) const;
    static int MillisecondsToWholeDays(double milliseconds);

    std::string ToUIString(std::int64_t span, TimeSpanUIFormatType format) const;
    /// One number and its unit: "3h".
    std::string ToShortUIString(std::int64_t span) const;
    /// All units that count: "2d 5m"; seconds only below an hour.
    std::string ToFullUIString(std::int64_t span) const;
    /// How long ago it was: "3h ago".
    std::string ToAgeString(std::int64_t date) const;

    // Texts to be stored and read again, the same in every language. Nothing is written as an empty text.

    /// "yyyy-MM-dd HH:mm:ss"
    static std::string ToDateText(std::optional<std::int64_t> date);
    static std::optional<std::int64_t> FromDateText(std::string_view text);
    /// "[-][d.]hh:mm:ss[.fffffff]"
    static std::string ToTimeSpanText(std::optional<std::int64_t> span);
    /// Reads the same, also without seconds, and a number of days alone.
    static std::optional<std::int64_t> FromTimeSpanText(std::string_view text);

    /// Goes by the clock on the wall, so that it also comes after a night in which the machine slept.
    Signal<> DayChanged;
    void StartDetectDayChange();
    void StopDetectDayChange() { dayChange.reset(); }

    void OnEnabled() override { StartDetectDayChange(); }
    void OnDisabled() override { StopDetectDayChange(); }
    void OnFrame() override;

private:
    LumoLocalization& localization;
    std::optional<std::int64_t> dayChange;
};

}  // namespace zandrel
