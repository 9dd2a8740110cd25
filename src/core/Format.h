#pragma once

#include <fmt/format.h>
#include <string>
#include <utility>

namespace zandrel {

/// Fills the tokens "{0}", "{1}" … of a text that the compiler knows.
template <class... Args>
[[nodiscard]] std::string Format(fmt::format_string<Args...> text, Args&&... args) {
    return fmt::format(text, std::forward<Args>(args)...);
}

}  // namespace zandrel
