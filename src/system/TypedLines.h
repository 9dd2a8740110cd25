#pragma once

#include <functional>
#include <string>
#include <thread>

namespace zandrel {

class Arrivals;

/// The lines that somebody types into the terminal of the program, or that another program writes there.
class TypedLines {
public:
    /// Each is handed over at the next delivery. `file` is the number of an open file.
    TypedLines(Arrivals& arrivals, std::function<void(const std::string&)> take, int file = 0);

private:
    std::jthread thread;  // ends with this object
};

}  // namespace zandrel
