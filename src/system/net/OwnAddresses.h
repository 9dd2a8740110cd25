#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace zandrel {

/// Under which others in the network reach this machine, in numbers.
std::vector<std::string> OwnAddresses();

/// Whether the address in numbers is the one by which programs on one machine speak with each other.
bool IsThisMachine(std::string_view address);

}  // namespace zandrel
