#pragma once

#include <cstdint>
#include <stdexcept>

namespace zandrel {

/// Counts through a range of ids and starts again. It does not know which ones are in use.
class IDGenerator {
public:
    IDGenerator(std::uint16_t lowest, std::uint16_t highest) : min(lowest), max(highest), pointer(lowest) {
        if (max < min) throw std::invalid_argument("Min cannot be greater than max.");
    }

    /// The first id after a reset is the second of the range.
    std::uint16_t Generate() { return pointer = pointer == max ? min : static_cast<std::uint16_t>(pointer + 1); }
    void Reset() { pointer = min; }
    bool Contains(int id) const { return id >= min && id <= max; }

private:
    std::uint16_t min;
    std::uint16_t max;
    std::uint16_t pointer;
};

}  // namespace zandrel
