#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string>

namespace zandrel {

/// What many want and each can have only so much of at a time. From any thread.
class Places {
public:
    /// Taken for as long as somebody holds it, but not longer than this lives. None when the asker has the most
    /// already.
    [[nodiscard]] std::shared_ptr<void> Take(const std::string& asker, int most) {
        const std::lock_guard alone(mutex);
        int& count = taken[asker];
        if (count >= most) return nullptr;
        ++count;
        return {this, [asker](Places* places) { places->GiveBack(asker); }};
    }

private:
    void GiveBack(const std::string& asker) {
        const std::lock_guard alone(mutex);
        if (--taken[asker] == 0) taken.erase(asker);
    }

    std::mutex mutex;
    std::map<std::string, int> taken;
};

}  // namespace zandrel
