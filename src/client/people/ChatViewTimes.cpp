/*
 * Keeps the time of the last look at each channel and brings it in line with the account. Note
 * collects changes, Save sends them in one call, and Correct takes the reply.
 */
#include "client/people/ChatViewTimes.h"

#include <algorithm>
#include <utility>

#include "accounts/DrovanBackendService.h"

namespace zandrel {

void ChatViewTimes::Read(const DataWrapper& account) {
    const auto saved = account.GetChildData("chatViewTimes");
    if (!saved) return;
    for (const std::string& path : saved->GetKeys())
        times.emplace(path, saved->GetNumber(path));
    isLoaded = true;
}

std::optional<std::int64_t> ChatViewTimes::Of(const std::string& path) const {
    const auto time = times.find(path);
    return time == times.end() ? std::nullopt : std::optional(time->second);
}

void ChatViewTimes::Note(const std::string& path, std::int64_t time) {
    times[path] = time;
    changed.insert(path);
}

void ChatViewTimes::Save(DrovanBackendService& backend, const std::function<bool(const std::string&)>& isGone,
                         std::function<void(const DataWrapper&)> answered) {
    using Json = DrovanBackendService::Json;
    Json newTimes = Json::object();
    for (const std::string& path : changed)
        newTimes[path] = times[path];
    changed.clear();
    Json removed = Json::array();
    // Before the account is read nothing is removed. A channel that is gone leaves newTimes too,
    // or one call would both set and remove it.
    if (isLoaded) {
        std::erase_if(times, [&](const auto& time) {
            if (!isGone(time.first)) return false;
            newTimes.erase(time.first);
            removed.push_back(time.first);
            return true;
        });
    }
    if (newTimes.empty() && removed.empty()) return;
    backend.CallFunction("UpdateChatViewTimes",
                         {{"newChatViewTimes", newTimes}, {"chatViewTimePathsToRemove", removed}}, std::move(answered));
}

void ChatViewTimes::Correct(const DataWrapper& reply) {
    const auto kept = reply.GetChildData("newChatViewTimes");
    for (const std::string& path : kept ? kept->GetKeys() : std::vector<std::string>()) {
        const auto time = times.find(path);
        // Times are just lowered: 1005 here and 1000 in the reply give 1000. A path noted again
        // since Save is skipped, because its newer time has yet to be sent.
        if (time != times.end() && !changed.contains(path))
            time->second = std::min(time->second, kept->GetNumber(path));
    }
}

}  // namespace zandrel
