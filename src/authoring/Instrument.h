#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

namespace zandrel {

/// How a voice sounds, whatever it plays.
struct Instrument {
    static constexpr int SAMPLES_PER_SECOND = 44100;

    /// One of the tones that sound together in each note.
    struct Partial {
        double ratio;  // to the note's own pitch
        double share;
        double fading = 1;  // of the time in which the note itself fades
    };
    struct Wave {
        std::string_view name;
        std::vector<Partial> partials;  // none in a wave of noise
        bool isBand = false;            // noise around the note; else all noise below it
    };
    /// Null when there is no such wave.
    static const Wave* FindWave(std::string_view name);

    /// Adds a note that begins at this sample.
    void Play(double frequency, double seconds, std::size_t first, std::vector<double>& samples) const;

    const Wave* wave = nullptr;
    double volume = 1;
    double fading = 1;          // seconds until a note has faded to a third
    double attack = 0.004;      // seconds until it is there; at once would click
    double ring = 0;            // seconds for which it is still heard after its end
    double slideHalfTones = 0;  // how far its pitch moves,
    double slideSeconds = 1;    // and when it has come two thirds of the way
    double vibratoHalfTones = 0;
    double vibratoPerSecond = 6;

private:
    std::size_t LengthOf(double seconds) const;
    double PitchAt(double time) const;
    void PlayTone(double frequency, double seconds, std::size_t first, std::vector<double>& samples) const;
    void PlayNoise(double frequency, double seconds, std::size_t first, std::vector<double>& samples) const;
    double EnvelopeAt(double time, double seconds) const;
};

}  // namespace zandrel
