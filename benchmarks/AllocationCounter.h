#pragma once

#include <cstddef>

namespace zandrel {

/// Counts every `new` of the program.
class AllocationCounter {
public:
    /// Since this object was made.
    std::size_t Count() const { return total - start; }

    static std::size_t total;

private:
    std::size_t start = total;
};

}  // namespace zandrel
