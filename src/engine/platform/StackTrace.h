#pragma once

#include <string>

namespace zandrel {

/// The calls that led here, the latest first, one in each line: with their names where the program exports them, and
/// otherwise as `addr2line` reads them. The latest `skipped` ones are left out.
std::string StackTrace(int skipped = 0);

}  // namespace zandrel
