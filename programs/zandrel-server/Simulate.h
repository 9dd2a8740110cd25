#pragma once

#include <string>
#include <vector>

namespace zandrel {

/// Plays matches of bots and prints how they went. Throws `std::invalid_argument` for a word that it does not know.
int Simulate(const std::vector<std::string>& arguments);

}  // namespace zandrel
