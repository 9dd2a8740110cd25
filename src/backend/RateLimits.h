#pragma once

#include <string>
#include <unordered_map>

namespace zandrel {

class Clock;

/// So often may something be done, and a few times more at once.
struct Rate {
    double perSecond;
    double atOnce;
};

/// Of functions, by one player.
inline constexpr Rate CALLS{20, 60};
/// By which others let somebody in, so that nobody finds one by trying.
inline constexpr Rate CODES{20.0 / 60, 20};

/// Keeps one asker from taking the backend for itself.
class RateLimits {
public:
    explicit RateLimits(const Clock& time) : clock(time) {}

    /// Counts one more time. Throws a `RequestError` when that is too often. `who` tells askers and deeds apart.
    void Count(const std::string& who, Rate rate);
    /// Takes the last time back, which did not matter.
    void Uncount(const std::string& who);
    /// Forgets who has been quiet for an hour.
    void Tidy();

private:
    struct Bucket {
        double left;
        double lastUse;
    };

    const Clock& clock;
    std::unordered_map<std::string, Bucket> buckets;
};

}  // namespace zandrel
