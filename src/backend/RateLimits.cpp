/*
 * Keeps a token bucket for each `who`: `Count` refills it for the time that has passed and takes
 * one token, and `Tidy` drops buckets unused for an hour.
 */
#include "backend/RateLimits.h"

#include <algorithm>

#include "backend/Request.h"
#include "core/Clock.h"

namespace zandrel {

void RateLimits::Count(const std::string& who, Rate rate) {
    const double now = clock.Seconds();
    Bucket& bucket = buckets.try_emplace(who, Bucket{rate.atOnce, now}).first->second;
    bucket.left = std::min(bucket.left + (now - bucket.lastUse) * rate.perSecond, rate.atOnce);
    bucket.lastUse = now;
    // Being refused costs nothing: with `CODES`, an empty bucket lets one through after about 3
    // seconds.
    if (bucket.left < 1) throw RequestError(429, "Backend/TooOften");
    bucket.left -= 1;
}

void RateLimits::Uncount(const std::string& who) {
    buckets.at(who).left += 1;
}

void RateLimits::Tidy() {
    std::erase_if(buckets, [now = clock.Seconds()](const auto& entry) { return now - entry.second.lastUse > 3600; });
}

}  // namespace zandrel
