#pragma once

#include <cstddef>
#include <vector>

#include "engine/draw/Color.h"

namespace zandrel {

/// Transparent pixels. Their smaller copies, down to a single pixel, can be added behind them.
std::vector<Pigment> MakePixels(std::size_t width, std::size_t height);
/// How many there are with these copies.
std::size_t SizeWithCopies(std::size_t width, std::size_t height);

}  // namespace zandrel
