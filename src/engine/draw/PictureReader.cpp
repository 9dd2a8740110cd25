/*
 * Unpacks stored textures on a few threads and keeps their pixels until they are taken. A request
 * becomes an entry that goes from waiting to being read to read, and `Take` removes it. Entries
 * change only under the mutex, while the unpacking runs without it. One condition serves both
 * sides: it wakes threads when there may be work or room, and `Take` when pixels are there.
 */
#include "engine/draw/PictureReader.h"

#include <SDL_cpuinfo.h>
#include <SDL_thread.h>
#include <algorithm>
#include <bit>
#include <cstdint>
#include <exception>
#include <functional>
#include <utility>

#include "engine/draw/PixelMemory.h"
#include "engine/draw/Texture.h"

namespace zandrel {

namespace {

std::size_t MemoryOf(const Texture& texture) {
    return sizeof(Pigment) * static_cast<std::size_t>(texture.Width()) * static_cast<std::size_t>(texture.Height());
}

/// It is read in less time than another thread needs to begin.
bool IsSmall(const Texture& texture) {
    constexpr std::size_t LARGEST = 1 << 16;
    return MemoryOf(texture) <= LARGEST;
}

/// Two of the four channels at a time have room to be added.
Pigment AverageOf(const Pigment (&four)[4]) {
    constexpr std::uint32_t EVERY_OTHER = 0x00FF00FF;
    constexpr std::uint32_t ROUNDING = 0x00020002;
    // Each channel has 16 bits to itself, so the sums never carry into the next one: four times
    // 255 and the rounding of 2 make 1022, and a quarter of that is 255 again.
    std::uint32_t some = ROUNDING;
    std::uint32_t others = ROUNDING;
    for (const Pigment& each : four) {
        const auto channels = std::bit_cast<std::uint32_t>(each);
        some += channels & EVERY_OTHER;
        others += channels >> 8U & EVERY_OTHER;
    }
    return std::bit_cast<Pigment>((some >> 2U & EVERY_OTHER) | (others >> 2U & EVERY_OTHER) << 8U);
}

/// Half as wide and half as high, from pixels that lie at `from`.
void AddHalved(std::vector<Pigment>& pixels, std::size_t from, std::size_t width, std::size_t height) {
    const std::size_t right = width > 1 ? 1 : 0;
    const std::size_t below = height > 1 ? width : 0;
    const std::size_t to = pixels.size();
    pixels.resize(to + std::max<std::size_t>(1, width / 2) * std::max<std::size_t>(1, height / 2));
    // Only now, as resizing may have moved the pixels; for the same reason `from` is a number and
    // no pointer.
    Pigment* halved = pixels.data() + to;
    for (std::size_t y = 0; y < height; y += 2) {
        const Pigment* corner = pixels.data() + from + y * width;
        for (std::size_t x = 0; x < width; x += 2, corner += 2)
            *halved++ = AverageOf({corner[0], corner[right], corner[below], corner[right + below]});
    }
}

std::vector<Pigment> Read(const Texture& texture) {
    std::vector<Pigment> pixels = texture.ReadStored();
    if (!texture.GetOptions().mipmaps) return pixels;
    auto width = static_cast<std::size_t>(texture.Width());
    auto height = static_cast<std::size_t>(texture.Height());
    pixels.reserve(SizeWithCopies(width, height));
    // For 4 × 2 pixels the copy of 2 × 1 begins at 8 and that of 1 × 1 at 10, each made from the
    // one before it.
    for (std::size_t from = 0; width > 1 || height > 1;) {
        AddHalved(pixels, from, width, height);
        from += width * height;
        width = std::max<std::size_t>(1, width / 2);
        height = std::max<std::size_t>(1, height / 2);
    }
    return pixels;
}

}  // namespace

// Two are left for the frames and for what is loaded beside them.
PictureReader::PictureReader() : numThreads(std::clamp(std::thread::hardware_concurrency(), 3U, 8U) - 2) {
    SDL_HasSSE2();  // SDL looks at the processor without a lock: once, before several threads and the sound ask
}

PictureReader::~PictureReader() {
    {
        // Set under the lock, so that no thread can check it, miss the change and then fall
        // asleep. A picture that is being read is still finished before its thread ends.
        const std::lock_guard lock(mutex);
        isEnding = true;
    }
    changed.notify_all();
    for (std::thread& thread : threads)
        thread.join();
}

void PictureReader::ReadAhead(std::vector<TexturePtr> textures) {
    std::ranges::stable_sort(textures, std::greater(), [](const TexturePtr& each) { return MemoryOf(*each); });
    {
        const std::lock_guard lock(mutex);
        // All that still wait are dropped and queued anew below, in the new order. One that is
        // being read has to stay, since a thread holds a reference to it; it only learns whether
        // it is still wanted.
        std::erase_if(entries, [&](const auto& entry) {
            entry->isWanted = std::find(textures.begin(), textures.end(), entry->texture) != textures.end();
            return entry->state == State::WAITING || (entry->state == State::READ && !entry->isWanted);
        });
        for (const TexturePtr& texture : textures) {
            if (texture->IsStored() && !Find(*texture)) entries.push_back(std::make_unique<Entry>(Entry{texture}));
        }
    }
    StartThreads();
}

void PictureReader::ReadSoon(TexturePtr texture) {
    {
        const std::lock_guard lock(mutex);
        if (Find(*texture)) return;
        entries.push_back(std::make_unique<Entry>(Entry{std::move(texture)}));
    }
    StartThreads();
}

void PictureReader::ReadNow(const std::vector<TexturePtr>& textures) {
    {
        const std::lock_guard lock(mutex);
        for (const TexturePtr& texture : textures) {
            if (IsSmall(*texture)) continue;
            Entry* entry = Find(*texture);
            if (!entry) entry = entries.emplace_back(std::make_unique<Entry>(Entry{texture})).get();
            entry->isWaitedFor = true;
        }
    }
    StartThreads();
}

// The threads, one to six, begin with the first request. `threads` is touched without the lock, so
// requests must not come from several threads at once.
void PictureReader::StartThreads() {
    while (threads.size() < numThreads)
        threads.emplace_back([this] {
            Work();
            SDL_TLSCleanup();  // what it has kept of the last picture that could not be read
        });
    changed.notify_all();
}

// Compares addresses and needs the lock. The entry found stays where it is when others come or go,
// because the list holds pointers.
PictureReader::Entry* PictureReader::Find(const Texture& texture) {
    const auto place = std::find_if(entries.begin(), entries.end(),
                                    [&](const auto& entry) { return entry->texture.get() == &texture; });
    return place == entries.end() ? nullptr : place->get();
}

void PictureReader::Forget(const Entry& entry) {
    std::erase_if(entries, [&entry](const auto& each) { return each.get() == &entry; });
}

// Half of the threads are kept free for what a frame waits for.
PictureReader::Entry* PictureReader::NextWaiting() {
    Entry* next = nullptr;
    unsigned numReadAhead = 0;
    for (const auto& entry : entries) {
        if (entry->state == State::BEING_READ && !entry->isWaitedFor) ++numReadAhead;
        if (entry->state != State::WAITING) continue;
        if (entry->isWaitedFor) return entry.get();
        if (!next) next = entry.get();
    }
    // With six threads three may read ahead, with one thread that one. What is waited for was
    // returned above and heeds neither limit.
    return IsFull() || numReadAhead >= (numThreads + 1) / 2 ? nullptr : next;
}

// Two pictures of 4096 × 4096 reach the limit. It is checked before a picture is begun, so the sum
// can end up above it.
bool PictureReader::IsFull() const {
    constexpr std::size_t MOST = 128 << 20;
    std::size_t sum = 0;
    for (const auto& entry : entries)
        sum += entry->state == State::WAITING ? 0 : MemoryOf(*entry->texture);
    return sum >= MOST;
}

void PictureReader::Work() {
    std::unique_lock lock(mutex);
    while (true) {
        changed.wait(lock, [this] { return isEnding || NextWaiting(); });
        if (isEnding) return;
        Entry& entry = *NextWaiting();
        // From here on no other thread picks it and `ReadAhead` leaves it in place, which keeps
        // the reference valid without the lock.
        entry.state = State::BEING_READ;
        lock.unlock();
        std::vector<Pigment> pixels;
        try {
            pixels = Read(*entry.texture);
        } catch (const std::exception&) {  // whoever draws it tries again and reports that
        }
        lock.lock();
        entry.pixels = std::move(pixels);
        entry.state = State::READ;
        if (!entry.isWanted && !entry.isWaitedFor) Forget(entry);
        changed.notify_all();
    }
}

// The entry stays, so the same texture can come back until `Take` has fetched it.
PictureReader::TexturePtr PictureReader::FindRead() {
    const std::lock_guard lock(mutex);
    const auto place =
        std::find_if(entries.begin(), entries.end(), [](const auto& entry) { return entry->state == State::READ; });
    return place == entries.end() ? nullptr : (*place)->texture;
}

bool PictureReader::IsDone() {
    const std::lock_guard lock(mutex);
    return entries.empty();
}

std::vector<Pigment> PictureReader::Take(const Texture& texture) {
    std::vector<Pigment> pixels;
    {
        std::unique_lock lock(mutex);
        if (Entry* entry = Find(texture)) {
            // Moves it ahead of all that is read in advance, and keeps `Work` from forgetting it
            // during the wait.
            entry->isWaitedFor = true;
            // A small one that no thread has begun is read here: its entry goes, its pixels are
            // still empty, and the reading below happens without the lock.
            const bool isReadHere = entry->state == State::WAITING && IsSmall(texture);
            changed.notify_all();  // there may have been no room for it until now
            if (!isReadHere) changed.wait(lock, [entry] { return entry->state == State::READ; });
            pixels = std::move(entry->pixels);
            Forget(*entry);
        }
    }
    changed.notify_all();
    // Also reached when a thread failed to read it; a second failure then throws to the caller.
    if (pixels.empty()) return Read(texture);
    return pixels;
}

}  // namespace zandrel
