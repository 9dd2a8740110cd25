#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace zandrel {

/// Under which others in the network reach this machine, in numbers.
std::vector<std::string> OwnAddresses();

/// The one of them, also in numbers, from which the system sends to that machine; empty when it knows no way there.
std::string AddressTowards(const std::string& machine);

/// Whether the address in numbers is the one by which programs on one machine speak with each other.
bool IsThisMachine(std::string_view address);

}  // namespace zandrel
