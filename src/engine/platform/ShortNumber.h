#pragma once

#include <cstdint>
#include <string>

namespace zandrel {

/// The first three digits of a number and how large it is, as a culture such as "en-US" writes it: 1.23M. Never more
/// than the number.
std::string ShortNumber(const std::string& culture, std::int64_t number);

}  // namespace zandrel
