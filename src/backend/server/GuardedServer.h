#pragma once

#include <httplib.h>

#include "backend/server/Callers.h"

namespace zandrel {

/// The library's server for callers whom nobody knows: none of them can fill the memory, or keep others waiting. A
/// request has to be here within seconds, and whatever makes it larger than it looks is refused.
class GuardedServer final : public httplib::Server {
public:
    GuardedServer();

    /// Whether a request is one that the server reads on. Asked before its body is taken.
    static bool IsPlain(const httplib::Request& request);

private:
    bool process_and_close_socket(int socket) override;
    void Answer(Callers::Call& call);

    Callers callers;
};

}  // namespace zandrel
