#pragma once

#include <memory>
#include <string>
#include <vector>

namespace zandrel {

/// Finds the addresses of a named host without holding up the frame that asks.
class HostLookup {
public:
    enum class Family { IPV4, ANY };

    HostLookup() = default;
    HostLookup(const std::string& host, Family family);

    bool Done() const;
    /// In numbers, and in the order in which the system would try them; none when nobody knows the host.
    std::vector<std::string> Addresses() const;

private:
    struct Answer;
    std::shared_ptr<Answer> answer;
};

}  // namespace zandrel
