#include "client/connection/MatchMemory.h"

namespace zandrel {

void MatchMemory::TakePart() {
    constexpr std::size_t BLOCK_BYTES = 64 << 10;  // larger ones would go back to the system at once
    constexpr std::size_t BLOCKS_IN_FRAME = 8;
    constexpr std::size_t ALL_BLOCKS = 512;
    for (std::size_t block = 0; block < BLOCKS_IN_FRAME && blocks.size() < ALL_BLOCKS; ++block)
        blocks.push_back(std::make_unique<std::byte[]>(BLOCK_BYTES));
}

// The last one lies at the end of the program's memory: as long as it does, those before it stay, too.
void MatchMemory::Release() {
    if (blocks.size() > 1) blocks.erase(blocks.begin(), blocks.end() - 1);
}

}  // namespace zandrel
