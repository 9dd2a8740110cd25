/*
 * Replaces the global operator new and delete, so that each allocation made through them raises a
 * total from which counters subtract their starting value.
 */
#include "AllocationCounter.h"

#include <cstdlib>
#include <new>

namespace zandrel {

std::size_t AllocationCounter::total = 0;

}  // namespace zandrel

void* operator new(std::size_t size) {
    ++zandrel::AllocationCounter::total;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}
