#pragma once

#include <string>
#include <vector>

#include "backend/Request.h"

namespace zandrel {

class Store;

/// Values by path, as clients see them: "a/b/c". An object is the sum of what was written below its path. Who is online
/// is forgotten with the program; everything else is kept.
class Nodes {
public:
    explicit Nodes(Store& keptTables);

    /// Null where nothing is.
    Json Read(const std::string& path) const;
    /// In place of what is there, and of everything below. Null removes.
    void Write(const std::string& path, const Json& value);

    /// The values below a place whose own names come before this one.
    std::vector<std::string> FindOlder(const std::string& place, const std::string& name) const;

private:
    Store& store;
};

}  // namespace zandrel
