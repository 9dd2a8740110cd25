#include "engine/draw/PictureReader.h"

#include <algorithm>
#include <exception>
#include <functional>
#include <utility>

#include "engine/draw/Texture.h"

namespace zandrel {

namespace {

std::size_t MemoryOf(const Texture& texture) {
    return sizeof(Pigment) * static_cast<std::size_t>(texture.Width()) * static_cast<std::size_t>(texture.Height());
}

/// Half as wide and half as high, from pixels that lie at `from`.
void AddHalved(std::vector<Pigment>& pixels, std::size_t from, std::size_t width, std::size_t height) {
    const std::size_t right = width > 1 ? 1 : 0;
    const std::size_t below = height > 1 ? width : 0;
    for (std::size_t y = 0; y < height; y += 2) {
        for (std::size_t x = 0; x < width; x += 2) {
            const std::size_t corner = from + y * width + x;
            const Pigment four[] = {pixels[corner], pixels[corner + right], pixels[corner + below],
                                    pixels[corner + right + below]};
            const auto average = [&four](std::uint8_t Pigment::*channel) {
                constexpr int ROUNDING = 2;
                int sum = ROUNDING;
                for (const Pigment& each : four)
                    sum += each.*channel;
                return static_cast<std::uint8_t>(sum / 4);
            };
            Pigment mixed;
            mixed.r = average(&Pigment::r);
            mixed.g = average(&Pigment::g);
            mixed.b = average(&Pigment::b);
            mixed.a = average(&Pigment::a);
            pixels.push_back(mixed);
        }
    }
}

std::vector<Pigment> Read(const Texture& texture) {
    std::vector<Pigment> pixels = texture.ReadStored();
    if (!texture.GetOptions().mipmaps) return pixels;
    auto width = static_cast<std::size_t>(texture.Width());
    auto height = static_cast<std::size_t>(texture.Height());
    pixels.reserve(pixels.size() + pixels.size() / 3 + width + height);
    for (std::size_t from = 0; width > 1 || height > 1;) {
        AddHalved(pixels, from, width, height);
        from += width * height;
        width = std::max<std::size_t>(1, width / 2);
        height = std::max<std::size_t>(1, height / 2);
    }
    return pixels;
}

}  // namespace

PictureReader::~PictureReader() {
    {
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
        std::erase_if(entries, [&](const auto& entry) {
            const bool isWanted = std::find(textures.begin(), textures.end(), entry->texture) != textures.end();
            return entry->state == State::WAITING || (entry->state == State::READ && !isWanted);
        });
        for (const TexturePtr& texture : textures) {
            if (texture->IsStored() && !Find(*texture)) entries.push_back(std::make_unique<Entry>(Entry{texture}));
        }
    }
    // Two are left for the frames and for what is loaded beside them.
    const unsigned numThreads = std::clamp(std::thread::hardware_concurrency(), 3U, 8U) - 2;
    while (threads.size() < numThreads)
        threads.emplace_back([this] { Work(); });
    changed.notify_all();
}

PictureReader::Entry* PictureReader::Find(const Texture& texture) {
    const auto place = std::find_if(entries.begin(), entries.end(),
                                    [&](const auto& entry) { return entry->texture.get() == &texture; });
    return place == entries.end() ? nullptr : place->get();
}

PictureReader::Entry* PictureReader::NextWaiting() {
    const auto place =
        std::find_if(entries.begin(), entries.end(), [](const auto& entry) { return entry->state == State::WAITING; });
    return place == entries.end() ? nullptr : place->get();
}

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
        changed.wait(lock, [this] { return isEnding || (!IsFull() && NextWaiting()); });
        if (isEnding) return;
        Entry& entry = *NextWaiting();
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
        changed.notify_all();
    }
}

PictureReader::TexturePtr PictureReader::FindRead() {
    const std::lock_guard lock(mutex);
    const auto place =
        std::find_if(entries.begin(), entries.end(), [](const auto& entry) { return entry->state == State::READ; });
    return place == entries.end() ? nullptr : (*place)->texture;
}

std::vector<Pigment> PictureReader::Take(const Texture& texture) {
    std::vector<Pigment> pixels;
    {
        std::unique_lock lock(mutex);
        if (Entry* entry = Find(texture)) {
            changed.wait(lock, [entry] { return entry->state != State::BEING_READ; });
            pixels = std::move(entry->pixels);
            std::erase_if(entries, [entry](const auto& each) { return each.get() == entry; });
        }
    }
    changed.notify_all();
    if (pixels.empty()) return Read(texture);
    return pixels;
}

}  // namespace zandrel
