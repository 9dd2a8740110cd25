#include "accounts/HttpCalls.h"

#include <iterator>
#include <utility>

#include "system/net/ForeignJson.h"

namespace zandrel {

void HttpCalls::Send(HttpRequest request, Answered answered) {
    request.maxReplyBytes = 4U << 20U;  // enough for a few pictures, and read within a frame or two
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
    constexpr int MOST_VALUES = 20'000;  // the inbox of somebody with many friends has most of them
    return ReadOrderedForeignJson(body, MOST_VALUES);
}

}  // namespace zandrel
