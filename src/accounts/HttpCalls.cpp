#include "accounts/HttpCalls.h"

#include <iterator>
#include <utility>

namespace zandrel {

void HttpCalls::Send(HttpRequest request, Answered answered) {
    const auto place = pending.insert(pending.end(), http.Send(std::move(request)));
    place->OnDone([this, place, answered = std::move(answered)] {
        const Pending<HttpReply> reply = std::move(*place);
        pending.erase(place);
        if (answered) answered(reply.Result());
    });
}

void HttpCalls::PostJson(const std::string& url, std::string body, const std::string& token, Answered answered) {
    HttpRequest request{.method = HttpMethod::POST,
                        .url = url,
                        .headers = {{"Content-Type", "application/json"}},
                        .body = std::move(body),
                        .timeLimitSeconds = LONGEST_SECONDS};
    if (!token.empty()) request.headers.emplace_back("Authorization", "Bearer " + token);
    Send(std::move(request), std::move(answered));
}

nlohmann::ordered_json ReadJson(const std::string& body) {
    constexpr int DEEPEST = 100;  // one without end would end the program that walks through it
    bool isTooDeep = false;
    const auto watchDepth = [&](int depth, auto, const auto&) {
        isTooDeep |= depth > DEEPEST;
        return !isTooDeep;
    };
    auto json = nlohmann::ordered_json::parse(body, watchDepth, false);
    if (json.is_discarded() || isTooDeep) return {};
    return json;
}

}  // namespace zandrel
