#pragma once

#include <condition_variable>
#include <memory>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <vector>

#include "engine/draw/Color.h"

namespace zandrel {

class Texture;

/// Unpacks the pictures that will be drawn soon on other threads: a large page takes a tenth of a second. Behind the
/// pixels of a texture with mipmaps lie those of its smaller copies, down to a single one.
class PictureReader {
public:
    using TexturePtr = std::shared_ptr<const Texture>;

    PictureReader();
    ~PictureReader();
    PictureReader(const PictureReader&) = delete;
    PictureReader& operator=(const PictureReader&) = delete;

    /// The largest first, in place of what was asked before.
    void ReadAhead(std::vector<TexturePtr> textures);
    /// After those, for a frame that does not wait for it.
    void ReadSoon(TexturePtr texture);
    /// Before all others: a frame that is being drawn waits for them.
    void ReadNow(const std::vector<TexturePtr>& textures);
    /// One of them whose pixels are there; none as long as there is none.
    TexturePtr FindRead();
    /// Whatever was asked for has been taken.
    bool IsDone();
    /// The pixels of a stored texture, which are then forgotten here. Waits for them, or reads them, if need be.
    std::vector<Pigment> Take(const Texture& texture);

private:
    enum class State { WAITING, BEING_READ, READ };
    struct Entry {
        TexturePtr texture;
        State state = State::WAITING;
        bool isWanted = true;         // otherwise it is forgotten as soon as it was read
        bool isWaitedFor = false;     // by a frame
        std::vector<Pigment> pixels;  // empty when they could not be read
    };

    void StartThreads();
    void Work();
    Entry* Find(const Texture& texture);
    void Forget(const Entry& entry);
    /// What is to be read next; none when there is nothing, or no room for it.
    Entry* NextWaiting();
    bool IsFull() const;

    const unsigned numThreads;
    std::mutex mutex;  // guards all below but the threads
    std::condition_variable changed;
    std::vector<std::unique_ptr<Entry>> entries;
    bool isEnding = false;
    std::vector<std::thread> threads;
};

}  // namespace zandrel
