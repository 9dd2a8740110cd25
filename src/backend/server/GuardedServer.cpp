#include "backend/server/GuardedServer.h"

#include <sys/socket.h>
#include <unistd.h>
#include <utility>

#include "backend/server/CallerStream.h"

namespace zandrel {

namespace {

constexpr std::size_t MOST_BODY_BYTES = 256U << 10U;
/// Newer versions of the library want to know whether a task was taken.
using IsTaken = decltype(std::declval<httplib::TaskQueue>().enqueue({}));

/// The library hands out its callers by this. They find their threads by themselves.
class AtOnce final : public httplib::TaskQueue {
public:
    explicit AtOnce(Callers& ownersCallers) : callers(ownersCallers) {}
    IsTaken enqueue(std::function<void()> task) override {
        task();
        return IsTaken(true);
    }
    void shutdown() override { callers.End(); }

private:
    Callers& callers;
};

}  // namespace

GuardedServer::GuardedServer() : callers([this](Callers::Call& call) { Answer(call); }) {
    new_task_queue = [this] { return new AtOnce(callers); };
    set_payload_max_length(MOST_BODY_BYTES);
}

bool GuardedServer::IsPlain(const httplib::Request& request) {
    const auto has = [&](const char* name) { return request.has_header(name); };
    const bool isLarger = has("Transfer-Encoding") || has("Content-Encoding") || has("Range");
    return !isLarger && (request.method != "POST" || has("Content-Length"));
}

bool GuardedServer::process_and_close_socket(int socket) {
    callers.Add(socket, AddressOf(socket));
    return true;
}

void GuardedServer::Answer(Callers::Call& call) {
    CallerStream stream(callers, call);
    bool isClosed = false;
    const auto expectBody = [&](httplib::Request&) { stream.ExpectBody(MOST_BODY_BYTES); };
    // Newer versions of the library do not ask the stream where it leads.
    const auto process = [&](auto& server) {
        if constexpr (requires { server.process_request(stream, true, isClosed, expectBody); }) {
            server.process_request(stream, true, isClosed, expectBody);
        } else {
            server.process_request(stream, call.address, 0, "", 0, true, isClosed, expectBody);
        }
    };
    process(*this);
    shutdown(call.line, SHUT_RDWR);
    close(call.line);
}

}  // namespace zandrel
