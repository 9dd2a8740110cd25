#pragma once

#include <string>
#include <vector>

namespace zandrel {

/// Under which others in the network reach this machine, in numbers.
std::vector<std::string> OwnAddresses();

}  // namespace zandrel
