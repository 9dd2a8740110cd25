/*
 * Converts between date texts and milliseconds since 1970, in UTC both ways. Reading runs through
 * a Reader that consumes the text from the front and remembers any failure, so FromDateText can
 * read all parts in order and check once at the end. Writing always gives the full form down to
 * the second.
 */
#include "schema/DateText.h"

#include <charconv>
#include <chrono>

#include "core/Format.h"

namespace zandrel {

namespace {

using namespace std::chrono;

class Reader {
public:
    explicit Reader(std::string_view text) : rest(text) {}

    /// A number of so many digits, up to the largest one.
    int Number(std::size_t digits, int largest) {
        // Stays -1 if no number can be parsed, which the check below then refuses.
        int number = -1;
        const char* end = rest.data() + std::min(digits, rest.size());
        const auto result = std::from_chars(rest.data(), end, number);
        // A failure sticks, as later successes can't set the flag again. The pointer check refuses
        // a number with fewer digits than asked, such as "5-" for two.
        isValid &= rest.size() >= digits && result.ptr == end && number >= 0 && number <= largest;
        rest.remove_prefix(std::min(digits, rest.size()));
        return number;
    }
    bool Skip(char letter) {
        if (!rest.starts_with(letter)) return false;
        rest.remove_prefix(1);
        return true;
    }
    void Expect(char letter) { isValid &= Skip(letter); }
    bool IsDone() const { return isValid && rest.empty(); }

private:
    std::string_view rest;
    bool isValid = true;
};

}  // namespace

std::optional<std::int64_t> FromDateText(std::string_view text) {
    Reader reader(text);
    const year inYear{reader.Number(4, 9999)};
    reader.Expect('-');
    const month inMonth{static_cast<unsigned>(reader.Number(2, 12))};
    reader.Expect('-');
    const year_month_day date = inYear / inMonth / reader.Number(2, 31);

    seconds time{0};
    // The time may be missing, which means midnight, and so may its seconds.
    if (reader.Skip(' ') || reader.Skip('T')) {
        time += hours(reader.Number(2, 23));
        reader.Expect(':');
        time += minutes(reader.Number(2, 59));
        if (reader.Skip(':')) time += seconds(reader.Number(2, 59));
    }
    // Number only bounds each part; ok() refuses days that the calendar lacks, such as 2023-02-30,
    // and month or day 0. Text left over also fails.
    if (!reader.IsDone() || !date.ok()) return std::nullopt;
    // "1970-01-02 00:00:01" gives 86,400,000 + 1,000 = 86,401,000.
    return milliseconds(sys_days(date).time_since_epoch() + time).count();
}

std::string ToDateText(std::int64_t utcMilliseconds) {
    const sys_time<milliseconds> moment{milliseconds(utcMilliseconds)};
    // Rounds down also before 1970, so the time of day is never negative: -1 gives 1969-12-31
    // 23:59:59.
    const auto day = floor<days>(moment);
    const year_month_day date(day);
    const hh_mm_ss time(floor<seconds>(moment - day));
    return Format("{0:04}-{1:02}-{2:02} {3:02}:{4:02}:{5:02}", static_cast<int>(date.year()),
                  static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()), time.hours().count(),
                  time.minutes().count(), time.seconds().count());
}

}  // namespace zandrel
