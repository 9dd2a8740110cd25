#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "backend/Request.h"

namespace zandrel {

/// So many may one asker take at a time. From any thread.
class Places {
public:
    explicit Places(int mostOfOne) : most(mostOfOne) {}

    /// Taken for as long as somebody holds it, but not longer than this lives. Throws a `RequestError` when none is
    /// left.
    [[nodiscard]] std::shared_ptr<void> Take(const std::string& asker) {
        const std::lock_guard alone(mutex);
        int& count = taken[asker];
        if (count >= most) throw RequestError(429, "Backend/TooOften");
        ++count;
        return {this, [asker](Places* places) { places->GiveBack(asker); }};
    }

private:
    void GiveBack(const std::string& asker) {
        const std::lock_guard alone(mutex);
        if (--taken[asker] == 0) taken.erase(asker);
    }

    const int most;
    std::mutex mutex;
    std::map<std::string, int> taken;
};

}  // namespace zandrel
