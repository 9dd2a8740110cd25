/*
 * Checks that reading ahead stops when its room is full, and that a picture asked for directly is
 * delivered even then.
 */
#include <atomic>
#include <gtest/gtest.h>

#include "WaitUntil.h"
#include "engine/draw/PictureReader.h"
#include "engine/draw/Texture.h"

namespace zandrel {
namespace {

TEST(PictureReaderTest, WhatIsNeededNowFindsRoomWhereEarlierPicturesLeaveNone) {
    constexpr int SIZE = 2048;
    constexpr std::size_t PIXELS = std::size_t{SIZE} * SIZE;
    constexpr int ROOM = 8;  // for so many of that size
    // Atomic because the reader's threads count here. It is declared before the reader, as are the
    // pictures, and so outlives it.
    std::atomic<int> numRead = 0;
    std::vector<PictureReader::TexturePtr> pictures;
    for (int number = 0; number < ROOM + 2; ++number) {
        pictures.push_back(Texture::MakeStored(SIZE, SIZE, {}, [&numRead] {
            ++numRead;
            return std::vector<Pigment>(PIXELS);
        }));
    }
    PictureReader reader;
    reader.ReadAhead(pictures);
    ASSERT_TRUE(WaitUntil([&] { return numRead == ROOM; }, [] {}));
    usleep(200'000);  // until its threads rest
    EXPECT_EQ(numRead, ROOM);
    // The last picture was queued behind more than fit.
    EXPECT_GE(reader.Take(*pictures.back()).size(), PIXELS);
}

}  // namespace
}  // namespace zandrel
