#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/Pending.h"

namespace zandrel {

enum class HttpMethod { GET, HEAD, POST };

struct HttpRequest {
    HttpMethod method = HttpMethod::GET;
    std::string url;  // http or https
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;                        // of a POST
    double timeLimitSeconds = 0;             // for the whole exchange; 0: as long as the connection stands
    std::size_t maxReplyBytes = 64U << 20U;  // unpacked; of a reply without an end, within a frame
    /// For replies without an end, such as event streams: gets what has come since the last frame, in place of `body`.
    std::function<void(std::string_view)> onPart;
};

struct HttpReply {
    int status = 0;     // 0: no whole reply came
    std::string error;  // why not
    std::string body;

    bool Succeeded() const { return status != 0 && status < 400; }
};

/// Whether nobody on the way there can read what is sent.
bool KeepsSecrets(const std::string& url);

/// Sends requests, any number at once, and hands out their replies with the frame's arrivals. Nothing is repeated, the
/// certificates of servers are checked, and redirections are followed.
class HttpClient {
public:
    explicit HttpClient(Arrivals& arrivals);
    ~HttpClient();
    HttpClient(const HttpClient&) = delete;
    HttpClient& operator=(const HttpClient&) = delete;

    /// A reply always comes, also after a failure. Releasing it breaks the request off.
    Pending<HttpReply> Send(HttpRequest request);
    /// The same for callers that keep nothing. The callback is called once, unless this client goes before.
    void Send(HttpRequest request, std::function<void(const HttpReply&)> callback);

private:
    struct Transfer;

    void Poll();
    void Finish(Transfer& transfer, int result);

    Arrivals& arrivals;
    void* multi;
    std::vector<std::unique_ptr<Transfer>> transfers;
    std::vector<std::unique_ptr<Pending<HttpReply>>> kept;  // those that only a callback waits for
    Subscription polling;
};

}  // namespace zandrel
