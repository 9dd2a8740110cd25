#pragma once

#include <functional>
#include <list>
#include <nlohmann/json.hpp>
#include <string>

#include "core/Pending.h"
#include "system/net/HttpClient.h"

namespace zandrel {

/// Requests that end with their owner: nobody is called back who is gone.
class HttpCalls {
public:
    using Answered = std::function<void(const HttpReply&)>;

    explicit HttpCalls(HttpClient& client) : http(client) {}

    void Send(HttpRequest request, Answered answered);
    /// With the token as proof of who asks, unless it is empty.
    void PostJson(const std::string& url, std::string body, const std::string& token, Answered answered);

    /// No exchange lasts longer, so that everybody who waits gets an answer.
    static constexpr double LONGEST_SECONDS = 30;

private:
    HttpClient& http;
    std::list<Pending<HttpReply>> pending;
};

/// What a reply holds; null when it is no JSON.
nlohmann::ordered_json ReadJson(const std::string& body);

/// Also `missing` for a member of another kind, and when it is no object.
template <class T>
T Member(const nlohmann::ordered_json& json, const char* name, T missing) {
    const auto member = json.find(name);
    try {
        return member == json.end() ? missing : member->get<T>();
    } catch (const nlohmann::ordered_json::exception&) {
        return missing;
    }
}

}  // namespace zandrel
