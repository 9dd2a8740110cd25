#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "backend/Request.h"

namespace zandrel {

class Store;

/// Values by path, as clients see them: "a/b/c". An object is the sum of what was written below its path. Who is online
/// is forgotten with the program, but not when they were; everything else is kept.
class Nodes {
public:
    explicit Nodes(Store& keptTables);

    /// Null where nothing is.
    Json Read(const std::string& path) const;
    /// In place of what is there, and of everything below. Null removes.
    void Write(const std::string& path, const Json& value);

    struct Written {
        std::string path;
        std::size_t size;  // of the value as text
    };
    /// What was written below this place, in order.
    std::vector<Written> ListBelow(const std::string& place) const;
    /// What was said in any chat before the first or after the last of these keys, the oldest first.
    std::vector<std::string> ListChatOutside(const std::string& first, const std::string& last,
                                             std::int64_t most) const;

private:
    Store& store;
};

}  // namespace zandrel
