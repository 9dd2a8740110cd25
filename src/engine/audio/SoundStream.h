#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

typedef struct sf_private_tag SNDFILE;
typedef struct _SDL_AudioStream SDL_AudioStream;

namespace zandrel {

struct AudioClip;

/// A long sound that is read while it plays, in the form that the mixer wants: 16 bits, two channels.
class SoundStream {
public:
    /// Throws when the file holds no sound.
    SoundStream(const AudioClip& clip, int rate, bool loop);
    ~SoundStream();
    SoundStream(const SoundStream&) = delete;
    SoundStream& operator=(const SoundStream&) = delete;

    /// Fills all of it, after the end with silence. Called by the mixer's own thread.
    void Read(std::uint8_t* bytes, int size);

private:
    /// False when nothing more comes.
    bool ReadAhead();

    std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file;
    std::unique_ptr<SDL_AudioStream, void (*)(SDL_AudioStream*)> converter;
    std::vector<std::int16_t> samples;
    std::size_t channels = 1;
    bool loops;
};

}  // namespace zandrel
