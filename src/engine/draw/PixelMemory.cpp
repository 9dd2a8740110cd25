#include "engine/draw/PixelMemory.h"

#include <cerrno>
#include <cstdint>
#include <malloc.h>
#include <sys/mman.h>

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

/// In place of the C library's, for all that the program loads: drivers that draw with the processor keep textures in
/// memory from here, and clear each before it is used.
extern "C" int posix_memalign(void** place, std::size_t alignment, std::size_t size) noexcept {
    void* memory = memalign(alignment, size);
    if (!memory) return ENOMEM;
    AskForLargePages(memory, size);
    *place = memory;
    return 0;
}

namespace zandrel {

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
