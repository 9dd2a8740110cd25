#include "engine/draw/PixelMemory.h"

#include <cstdint>
#include <sys/mman.h>

namespace zandrel {
namespace {

/// For memory that nobody has touched yet. The system gives large pages only to who asks for them, and several hundred
/// small ones take ten times as long.
void AskForLargePages(void* memory, std::size_t size) {
    constexpr std::uintptr_t LARGE_PAGE = 2 << 20;
    const auto start = reinterpret_cast<std::uintptr_t>(memory);
    const std::uintptr_t first = (start + LARGE_PAGE - 1) / LARGE_PAGE * LARGE_PAGE;
    const std::uintptr_t end = (start + size) / LARGE_PAGE * LARGE_PAGE;
    if (first < end) madvise(reinterpret_cast<void*>(first), end - first, MADV_HUGEPAGE);
}

}  // namespace

std::size_t SizeWithCopies(std::size_t width, std::size_t height) {
    return width * height + width * height / 3 + width + height;
}

std::vector<Pigment> MakePixels(std::size_t width, std::size_t height) {
    std::vector<Pigment> pixels;
    pixels.reserve(SizeWithCopies(width, height));
    AskForLargePages(pixels.data(), pixels.capacity() * sizeof(Pigment));
    pixels.resize(width * height);
    return pixels;
}

}  // namespace zandrel
