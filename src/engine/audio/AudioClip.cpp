/*
 * Turns a sound file into a clip by opening it for its frame count and rate alone, without
 * decoding a sample.
 */
#include "engine/audio/AudioClip.h"

#include <sndfile.h>
#include <stdexcept>

namespace zandrel {

std::shared_ptr<const AudioClip> AudioClip::Read(const ContentFile& file) {
    SF_INFO info{};
    const std::unique_ptr<SNDFILE, decltype(&sf_close)> sound(sf_open(file.path.c_str(), SFM_READ, &info), &sf_close);
    if (!sound) throw std::runtime_error(sf_strerror(nullptr));
    if (info.frames <= 0 || info.samplerate <= 0) throw std::runtime_error("it is empty");
    // A frame holds one sample of each channel, so 88200 frames at 44100 Hz are 2 seconds, in
    // stereo too.
    const double seconds = static_cast<double>(info.frames) / info.samplerate;
    return std::make_shared<const AudioClip>(AudioClip{file.name, seconds, file.path});
}

}  // namespace zandrel
