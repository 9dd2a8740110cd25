/*
 * Decodes a file block by block into 16-bit samples and lets an SDL audio stream convert their
 * rate and channels. Read draws on that stream and calls ReadAhead until it holds enough for the
 * mixer.
 */
#include "engine/audio/SoundStream.h"

#include <SDL_audio.h>
#include <algorithm>
#include <cstring>
#include <sndfile.h>
#include <stdexcept>

#include "engine/audio/AudioClip.h"

namespace zandrel {

namespace {

constexpr std::size_t FRAMES_AT_ONCE = 4096;

}  // namespace

SoundStream::SoundStream(const AudioClip& clip, int rate, bool loop)
    : file(nullptr, &sf_close), converter(nullptr, &SDL_FreeAudioStream), loops(loop) {
    SF_INFO info{};
    file.reset(sf_open(clip.path.c_str(), SFM_READ, &info));
    if (!file) throw std::runtime_error(sf_strerror(nullptr));
    channels = static_cast<std::size_t>(info.channels);
    converter.reset(
        SDL_NewAudioStream(AUDIO_S16SYS, static_cast<Uint8>(channels), info.samplerate, AUDIO_S16SYS, 2, rate));
    if (!converter) throw std::runtime_error(SDL_GetError());
    samples.resize(FRAMES_AT_ONCE * channels);
}

SoundStream::~SoundStream() = default;

bool SoundStream::ReadAhead() {
    sf_count_t frames = sf_readf_short(file.get(), samples.data(), FRAMES_AT_ONCE);
    // At the end a loop goes back to the first frame without flushing the converter, so the passes
    // join without a gap. A file that gives nothing even then ends the stream instead of being
    // read forever.
    if (frames == 0 && loops && sf_seek(file.get(), 0, SEEK_SET) == 0)
        frames = sf_readf_short(file.get(), samples.data(), FRAMES_AT_ONCE);
    if (frames <= 0) return false;
    const auto size = static_cast<std::size_t>(frames) * channels * sizeof(std::int16_t);
    return SDL_AudioStreamPut(converter.get(), samples.data(), static_cast<int>(size)) == 0;
}

void SoundStream::Read(std::uint8_t* bytes, int size) {
    while (SDL_AudioStreamAvailable(converter.get()) < size) {
        if (ReadAhead()) continue;
        // The converter may hold back samples while it waits for more input; flushing lets the
        // last ones out.
        SDL_AudioStreamFlush(converter.get());
        break;
    }
    // An error is answered with -1, which becomes 0 here, so the whole buffer turns silent.
    const int given = std::max(0, SDL_AudioStreamGet(converter.get(), bytes, size));
    std::memset(bytes + given, 0, static_cast<std::size_t>(size - given));
}

}  // namespace zandrel
