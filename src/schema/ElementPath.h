#pragma once

#include <string>

namespace zandrel {

/// Where an element of a list stands, by the path from the root of the configuration: "configDatas[3]".
inline std::string ElementPath(const std::string& list, int index) {
    return list + "[" + std::to_string(index) + "]";
}

}  // namespace zandrel
