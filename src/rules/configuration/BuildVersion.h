#pragma once

#include <string>

namespace zandrel {

/// Which build is running.
struct BuildVersion {
    std::string Branch;
    std::string GitHash;
    std::string DateTime;

    std::string ToString() const { return Branch + " " + GitHash + " " + DateTime; }
};

}  // namespace zandrel
