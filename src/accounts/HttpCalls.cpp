#include "accounts/HttpCalls.h"

#include <iterator>
#include <utility>

#include "core/Text.h"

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
    using Json = nlohmann::ordered_json;
    constexpr int DEEPEST = 100;                 // one without end would end the program that walks through it
    constexpr std::size_t LONGEST_TEXT = 16384;  // laying out a name of many megabytes would hold up the game
    bool isTooDeep = false;
    const auto limit = [&](int depth, Json::parse_event_t event, Json& value) {
        isTooDeep |= depth > DEEPEST;
        if (event == Json::parse_event_t::value && value.is_string()) {
            auto& text = value.get_ref<std::string&>();
            const bool isDocument = text.starts_with('{') || text.starts_with('[');
            if (!isDocument && text.size() > LONGEST_TEXT) text = CutText(text, LONGEST_TEXT);
        }
        return !isTooDeep;
    };
    auto json = Json::parse(body, limit, false);
    if (json.is_discarded() || isTooDeep) return {};
    return json;
}

}  // namespace zandrel
