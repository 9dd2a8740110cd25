#include "backend/server/GuardedServer.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <sys/socket.h>
#include <system_error>
#include <thread>
#include <unistd.h>
#include <utility>
#include <vector>

#include "backend/server/CallerStream.h"
#include "system/net/OwnAddresses.h"

namespace zandrel {

namespace {

constexpr std::size_t MOST_BODY_BYTES = 256U << 10U;
constexpr std::size_t MOST_THREADS = 600;  // each listener to events has one
constexpr int MOST_CALLS = 50;             // at a time, of one address in the network

/// Newer versions of the library want to know whether a task was taken.
using IsTaken = decltype(std::declval<httplib::TaskQueue>().enqueue({}));

/// Makes threads when they are needed, and keeps them.
class Threads final : public httplib::TaskQueue {
public:
    IsTaken enqueue(std::function<void()> task) override {
        const std::lock_guard alone(mutex);
        tasks.push_back(std::move(task));
        if (tasks.size() > numIdle && threads.size() < MOST_THREADS) AddThread();
        changed.notify_one();
        return IsTaken(true);
    }
    void shutdown() override {
        {
            const std::lock_guard alone(mutex);
            isEnding = true;
            changed.notify_all();
        }
        for (std::thread& thread : threads)
            thread.join();
    }

private:
    void AddThread() {
        try {
            threads.emplace_back([this] { Work(); });
        } catch (const std::system_error&) {  // the system has no more: the others do it
        }
    }
    void Work() {
        std::unique_lock lock(mutex);
        while (true) {
            ++numIdle;
            changed.wait(lock, [this] { return isEnding || !tasks.empty(); });
            --numIdle;
            if (tasks.empty()) return;
            const std::function<void()> task = std::move(tasks.front());
            tasks.pop_front();
            lock.unlock();
            task();
            lock.lock();
        }
    }

    std::mutex mutex;  // guards the rest
    std::condition_variable changed;
    std::deque<std::function<void()>> tasks;
    std::vector<std::thread> threads;
    std::size_t numIdle = 0;
    bool isEnding = false;
};

}  // namespace

GuardedServer::GuardedServer() {
    new_task_queue = [] { return new Threads; };
    set_payload_max_length(MOST_BODY_BYTES);
}

bool GuardedServer::IsPlain(const httplib::Request& request) {
    const auto has = [&](const char* name) { return request.has_header(name); };
    const bool isLarger = has("Transfer-Encoding") || has("Content-Encoding") || has("Range");
    return !isLarger && (request.method != "POST" || has("Content-Length"));
}

bool GuardedServer::process_and_close_socket(int socket) {
    CallerStream stream(socket);
    std::string address;
    int port = 0;
    stream.get_remote_ip_and_port(address, port);
    const int most = IsThisMachine(address) ? static_cast<int>(MOST_THREADS) : MOST_CALLS;
    if (const auto place = callers.Take(address, most)) {
        bool isClosed = false;
        const auto expectBody = [&](httplib::Request&) { stream.ExpectBody(MOST_BODY_BYTES); };
        // Newer versions of the library do not ask the stream where it leads.
        const auto process = [&](auto& server) {
            if constexpr (requires { server.process_request(stream, true, isClosed, expectBody); }) {
                server.process_request(stream, true, isClosed, expectBody);
            } else {
                server.process_request(stream, address, port, "", 0, true, isClosed, expectBody);
            }
        };
        process(*this);
    }
    shutdown(socket, SHUT_RDWR);
    close(socket);
    return true;
}

}  // namespace zandrel
