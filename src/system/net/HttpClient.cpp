/*
 * Runs HTTP exchanges side by side through libcurl without blocking. Send wraps a request and its
 * promise in a Transfer, whose handle joins `multi`; Poll, called through the subscription to the
 * arrivals, moves them forward, passes on partial data and lets Finish answer those that have
 * ended. Redirections are followed in Poll instead of by the library, so that each goal can first
 * be compared with the server that was asked. A transfer whose reply nobody wants any more is
 * broken off at the next poll.
 */
#include "system/net/HttpClient.h"

#include <algorithm>
#include <cmath>
#include <csignal>
#include <curl/curl.h>

#include "system/net/OwnAddresses.h"

namespace zandrel {

namespace {

constexpr long CONNECT_SECONDS = 30;
constexpr int MAX_REDIRECTIONS = 10;
/// To one server. A backend takes 200 from one address, behind which twenty friends may be.
constexpr long MAX_CONNECTIONS = 8;

/// Empty for what has no such part.
std::string PartOf(const std::string& url, CURLUPart part) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parsed(curl_url(), &curl_url_cleanup);
    char* found = nullptr;
    curl_url_set(parsed.get(), CURLUPART_URL, url.c_str(), 0);
    // The flag fills in the usual port of the scheme, so that an https address without a port
    // equals one that names 443.
    if (curl_url_get(parsed.get(), part, &found, CURLU_DEFAULT_PORT) != CURLUE_OK) return {};
    std::string text = found;
    curl_free(found);
    return text;
}

// A game on its own machine needs no way around a proxy that the player's network asks for.
bool LeadsToThisMachine(const std::string& url) {
    const std::string host = PartOf(url, CURLUPART_HOST);
    return host == "localhost" || IsThisMachine(host);
}

bool AreOfOneServer(const std::string& one, const std::string& other) {
    constexpr CURLUPart PARTS[] = {CURLUPART_SCHEME, CURLUPART_HOST, CURLUPART_PORT};
    return std::ranges::all_of(PARTS, [&](CURLUPart part) { return PartOf(one, part) == PartOf(other, part); });
}

}  // namespace

bool KeepsSecrets(const std::string& url) {
    return PartOf(url, CURLUPART_SCHEME) == "https" || LeadsToThisMachine(url);
}

// The library keeps pointers into this struct: to the error buffer, to the body and to the struct
// itself. It must therefore stay at one place, which is why it cannot be copied and lives behind a
// unique_ptr.
struct HttpClient::Transfer {
    Transfer(HttpRequest asked, Promise<HttpReply> answer)
        : request(std::move(asked)), promise(std::move(answer)), easy(curl_easy_init()) {}
    ~Transfer() {
        // The handle goes first, as it still refers to the list of headers.
        curl_easy_cleanup(easy);
        curl_slist_free_all(headers);
    }
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;

    template <class Value>
    void Set(CURLoption option, Value value) {
        curl_easy_setopt(easy, option, value);
    }
    bool AddHeader(const std::string& name, const std::string& value);
    void Prepare();
    long Status() const;
    /// False for a final reply, and for one that leads elsewhere.
    bool FollowsRedirection();
    static std::size_t Take(const char* bytes, std::size_t one, std::size_t count, void* transfer);

    HttpRequest request;
    Promise<HttpReply> promise;
    CURL* easy;
    curl_slist* headers = nullptr;
    char error[CURL_ERROR_SIZE] = "";
    std::string received;
    // Grows over all redirections of a transfer and is held against the same limit as the reply.
    std::size_t numSkipped = 0;
    bool isTooLong = false;
    bool leadsElsewhere = false;
    int numRedirections = 0;
};

bool HttpClient::Transfer::AddHeader(const std::string& name, const std::string& value) {
    // A line break would begin a header of somebody else's choice.
    if ((name + value).find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos) return false;
    // For an empty value the library wants a semicolon; with a colon and nothing behind it, it
    // would leave the header out.
    const std::string line = value.empty() ? name + ";" : name + ": " + value;
    headers = curl_slist_append(headers, line.c_str());
    return true;
}

void HttpClient::Transfer::Prepare() {
    Set(CURLOPT_URL, request.url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_CONNECTTIMEOUT, CONNECT_SECONDS);
    // Rounded up, since 0 means no limit: 0.0004 seconds become 1 ms.
    Set(CURLOPT_TIMEOUT_MS, static_cast<long>(std::ceil(request.timeLimitSeconds * 1000)));
    Set(CURLOPT_TCP_KEEPALIVE, 1L);
    Set(CURLOPT_ACCEPT_ENCODING, "");  // all that the library can unpack
    Set(CURLOPT_ERRORBUFFER, error);
    Set(CURLOPT_WRITEFUNCTION, &Transfer::Take);
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_PRIVATE, this);
    if (LeadsToThisMachine(request.url)) Set(CURLOPT_PROXY, "");
    if (request.method == HttpMethod::HEAD) Set(CURLOPT_NOBODY, 1L);
    if (request.method == HttpMethod::POST) {
        Set(CURLOPT_POST, 1L);
        Set(CURLOPT_FRESH_CONNECT, 1L);  // what a kept line loses the library repeats by itself, be it a purchase
        // The size is given because a body may hold zero bytes. The body is not copied, so
        // `request` must outlive the exchange unchanged.
        Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
        Set(CURLOPT_POSTFIELDS, request.body.data());
        headers = curl_slist_append(headers, "Expect:");  // otherwise long bodies wait a second for a permission
    }
    Set(CURLOPT_HTTPHEADER, headers);
}

long HttpClient::Transfer::Status() const {
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    return status;
}

// Another server could be one in the player's own network, whose pages are nobody's business.
bool HttpClient::Transfer::FollowsRedirection() {
    char* place = nullptr;
    curl_easy_getinfo(easy, CURLINFO_REDIRECT_URL, &place);
    if (!place) return false;
    const std::string url = place;
    // No redirection of a POST is followed, and of others the tenth still is but the eleventh is
    // not. Each goal is compared with the address first asked for, not with the last one.
    leadsElsewhere =
        request.method == HttpMethod::POST || ++numRedirections > MAX_REDIRECTIONS || !AreOfOneServer(url, request.url);
    if (!leadsElsewhere) Set(CURLOPT_URL, url.c_str());
    return !leadsElsewhere;
}

std::size_t HttpClient::Transfer::Take(const char* bytes, std::size_t one, std::size_t count, void* owner) {
    auto& transfer = *static_cast<Transfer*>(owner);
    const std::size_t size = one * count;
    const long status = transfer.Status();
    const bool isSkipped = status >= 300 && status < 400;  // only where it leads counts
    if (isSkipped) transfer.numSkipped += size;
    const std::size_t numBytes = isSkipped ? transfer.numSkipped : transfer.received.size() + size;
    // Returning less than was offered makes the library break off, and Finish then names the
    // length as the cause. With `onPart` each poll empties `received`, so that the limit holds for
    // what comes in between.
    if (numBytes > transfer.request.maxReplyBytes) {
        transfer.isTooLong = true;
        return 0;
    }
    if (!isSkipped) transfer.received.append(bytes, size);
    return size;
}

HttpClient::HttpClient(Arrivals& handedOutBy)
    : arrivals(handedOutBy), multi(curl_multi_init()), polling(arrivals.Poll("HttpClient", [this] { Poll(); })) {
    std::signal(SIGPIPE, SIG_IGN);  // a server that hangs up must not end the game
    curl_multi_setopt(multi, CURLMOPT_MAX_HOST_CONNECTIONS, MAX_CONNECTIONS);
}

HttpClient::~HttpClient() {
    // Handles have to leave `multi` before they are cleaned up, and `multi` goes last.
    for (const auto& transfer : transfers) {
        curl_multi_remove_handle(multi, transfer->easy);
    }
    transfers.clear();
    curl_multi_cleanup(multi);
}

Pending<HttpReply> HttpClient::Send(HttpRequest request) {
    auto transfer = std::make_unique<Transfer>(std::move(request), Promise<HttpReply>(arrivals));
    Pending<HttpReply> reply = transfer->promise.Ask();
    for (const auto& [name, value] : transfer->request.headers) {
        if (transfer->AddHeader(name, value)) continue;
        transfer->promise.Succeed({.error = "A header holds a line break"});
        return reply;
    }
    transfer->Prepare();
    curl_multi_add_handle(multi, transfer->easy);
    transfers.push_back(std::move(transfer));
    return reply;
}

void HttpClient::Send(HttpRequest request, std::function<void(const HttpReply&)> callback) {
    // Behind a pointer, because the callback refers to this Pending, which must not move when
    // `kept` grows.
    auto& reply = *kept.emplace_back(std::make_unique<Pending<HttpReply>>(Send(std::move(request))));
    reply.OnDone([&reply, callback = std::move(callback)] { callback(reply.Result()); });
}

void HttpClient::Poll() {
    std::erase_if(kept, [](const auto& reply) { return reply->Done(); });
    std::erase_if(transfers, [this](const auto& transfer) {
        if (transfer->promise.Wanted()) return false;
        curl_multi_remove_handle(multi, transfer->easy);
        return true;
    });
    int running = 0;
    curl_multi_perform(multi, &running);
    // Parts are taken out before the ended transfers are looked at, so that the last one is queued
    // ahead of the reply and the reply's `body` stays empty. Whether a part is wanted is asked
    // again on delivery, as the caller may have let go since.
    for (const auto& transfer : transfers) {
        if (!transfer->request.onPart || transfer->received.empty()) continue;
        arrivals.Add([part = std::exchange(transfer->received, {}), promise = transfer->promise,
                      onPart = transfer->request.onPart] {
            if (promise.Wanted()) onPart(part);
        });
    }
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        // Copied now, as the message is no longer valid once its handle is removed.
        const CURLcode result = message->data.result;
        Transfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        curl_multi_remove_handle(multi, transfer->easy);
        if (result == CURLE_OK && transfer->FollowsRedirection()) {
            curl_multi_add_handle(multi, transfer->easy);
            continue;
        }
        Finish(*transfer, result);
        std::erase_if(transfers, [&](const auto& entry) { return entry.get() == transfer; });
    }
}

void HttpClient::Finish(Transfer& transfer, int result) {
    HttpReply reply;
    // This comes first, as such a transfer has ended with CURLE_OK.
    if (transfer.leadsElsewhere) {
        reply.error = "The server leads elsewhere";
    } else if (result == CURLE_OK) {
        reply.status = static_cast<int>(transfer.Status());
        reply.body = std::move(transfer.received);
    } else if (transfer.isTooLong) {
        reply.error = "The reply is too long";
    } else {
        // The buffer may stay empty; then the general text for the code serves.
        reply.error = *transfer.error ? transfer.error : curl_easy_strerror(static_cast<CURLcode>(result));
    }
    transfer.promise.Succeed(std::move(reply));
}

}  // namespace zandrel
