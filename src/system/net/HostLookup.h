#pragma once

#include <memory>
#include <string>

namespace zandrel {

/// Finds the address of a named host without holding up the frame that asks.
class HostLookup {
public:
    enum class Family { IPV4, ANY };

    HostLookup() = default;
    HostLookup(const std::string& host, Family family);

    bool Done() const;
    /// The address in numbers; empty when nobody knows the host.
    std::string Address() const;

private:
    struct Answer;
    std::shared_ptr<Answer> answer;
};

}  // namespace zandrel
