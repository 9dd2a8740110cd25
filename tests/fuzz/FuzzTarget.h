#pragma once

#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

namespace zandrel {

using FuzzInput = std::vector<std::uint8_t>;

/// What a target holds to be impossible. Whoever drives the target reports it as a crash.
inline void Require(bool holds, const std::string& what) {
    if (!holds) throw std::logic_error(what);
}

/// Inputs to begin with, made by the program itself. Each target defines them.
std::vector<FuzzInput> MakeSeeds();

}  // namespace zandrel

/// The target itself, under the name that libFuzzer looks for.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size);
