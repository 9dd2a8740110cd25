#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>

namespace zandrel {

class DataWrapper;
class DrovanBackendService;

/// When the player has last looked at each channel, as Unix seconds and on whichever machine. What is newer is unread.
class ChatViewTimes {
public:
    /// From the account. What was looked at before it came counts.
    void Read(const DataWrapper& account);
    /// Before, nobody can say what is unread.
    bool IsLoaded() const { return isLoaded; }

    std::optional<std::int64_t> Of(const std::string& path) const;
    void Note(const std::string& path, std::int64_t time);

    bool HaveChanged() const { return !changed.empty(); }
    void DropChanges() { changed.clear(); }
    /// Tells the backend what has changed, and of channels that are gone.
    void Save(DrovanBackendService& backend, const std::function<bool(const std::string& path)>& isGone,
              std::function<void(const DataWrapper& reply)> answered);
    /// The backend knows better what time it is.
    void Correct(const DataWrapper& reply);

private:
    std::map<std::string, std::int64_t> times;
    std::set<std::string> changed;
    bool isLoaded = false;
};

}  // namespace zandrel
