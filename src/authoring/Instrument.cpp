/*
 * Computes notes and adds them to a buffer of samples, so that notes which overlap in time are
 * mixed by plain addition. Play makes the buffer long enough and hands the note to PlayTone or
 * PlayNoise, depending on whether its wave has partials. Both take the pitch from PitchAt and the
 * loudness from EnvelopeAt, and stay within the length that LengthOf gives. The waves sit in one
 * table that lasts until the program ends, so an instrument merely points to its own; that pointer
 * must be set before Play.
 */
#include "authoring/Instrument.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/Random.h"

namespace zandrel {

namespace {

constexpr double RATE = Instrument::SAMPLES_PER_SECOND;
// 19845 Hz, a little below the 22050 Hz at which this rate of samples can no longer carry a tone.
constexpr double HIGHEST = RATE * 0.45;
constexpr double LEAST_RELEASE = 0.02;  // a note that ended at once would click

const std::vector<Instrument::Wave>& Waves() {
    static const std::vector<Instrument::Wave> WAVES{
        {"sine", {{1, 1}}},
        {"triangle", {{1, 1}, {3, -1 / 9.0}, {5, 1 / 25.0}, {7, -1 / 49.0}}},
        {"square", {{1, 1}, {3, 1 / 3.0}, {5, 1 / 5.0}, {7, 1 / 7.0}, {9, 1 / 9.0}, {11, 1 / 11.0}}},
        {"flute", {{1, 1}, {2, 0.22}, {3, 0.1}, {4, 0.03}}},
        {"horn", {{1, 1}, {2, 0.7, 0.9}, {3, 0.45, 0.8}, {4, 0.3, 0.7}, {5, 0.18, 0.6}, {6, 0.1, 0.5}}},
        {"string", {{1, 1}, {2, 0.55, 0.7}, {3, 0.4, 0.5}, {4, 0.22, 0.4}, {5, 0.16, 0.3}, {6, 0.1, 0.25}}},
        {"bell", {{1, 1}, {2, 0.3, 0.7}, {2.76, 0.4, 0.4}, {5.4, 0.2, 0.2}}},
        {"wood", {{1, 1}, {3.93, 0.35, 0.3}, {9.2, 0.12, 0.15}}},
        {"drum", {{1, 1}, {1.59, 0.6, 0.7}, {2.14, 0.4, 0.5}, {2.65, 0.25, 0.4}}},
        {"metal", {{1, 1}, {1.41, 0.7, 0.8}, {2.03, 0.6, 0.7}, {2.77, 0.5, 0.6}, {3.52, 0.4, 0.5}, {4.6, 0.3, 0.4}}},
        {"noise", {}},
        {"wind", {}, true},
    };
    return WAVES;
}

}  // namespace

// The pointer leads into the static table, so it may be kept, and nobody has to free it.
const Instrument::Wave* Instrument::FindWave(std::string_view name) {
    const auto& waves = Waves();
    const auto found = std::find_if(waves.begin(), waves.end(), [&](const Wave& wave) { return wave.name == name; });
    return found == waves.end() ? nullptr : &*found;
}

void Instrument::Play(double frequency, double seconds, std::size_t first, std::vector<double>& samples) const {
    const std::size_t length = LengthOf(seconds);
    // Grows the buffer but never shortens it: what other notes left there stays, and new samples
    // start at zero, ready to be added to.
    samples.resize(std::max(samples.size(), first + length));
    wave->partials.empty() ? PlayNoise(frequency, seconds, first, samples)
                           : PlayTone(frequency, seconds, first, samples);
}

std::size_t Instrument::LengthOf(double seconds) const {
    return static_cast<std::size_t>(std::lround((seconds + ring) * RATE));
}

/// As a factor of the note's own.
double Instrument::PitchAt(double time) const {
    // Spares the exponentials for a steady note, and leaves slideSeconds without effect when
    // nothing slides.
    if (slideHalfTones == 0 && vibratoHalfTones == 0) return 1;
    const double slide = slideHalfTones * (1 - std::exp(-time / slideSeconds));
    const double vibrato = vibratoHalfTones * std::sin(2 * std::numbers::pi * vibratoPerSecond * time);
    // Twelve half tones double the frequency: a sum of 12 gives 2, one of -12 gives 0.5.
    return std::exp2((slide + vibrato) / 12);
}

double Instrument::EnvelopeAt(double time, double seconds) const {
    const double release = std::max(ring, LEAST_RELEASE);
    return volume * std::clamp(std::min(time / attack, (seconds + ring - time) / release), 0.0, 1.0);
}

void Instrument::PlayTone(double frequency, double seconds, std::size_t first, std::vector<double>& samples) const {
    constexpr std::size_t BLOCK = 32;  // samples in which the pitch stays as it is
    constexpr double UNHEARD = 1e-5;
    const std::size_t length = LengthOf(seconds);
    // Dividing by the root of this sum makes the squares of the starting strengths add up to 1, so
    // that a wave with many partials is not louder just for having them.
    double power = 0;
    for (const Partial& partial : wave->partials)
        power += partial.share * partial.share;
    for (const Partial& partial : wave->partials) {
        // The factor for one sample. Multiplied up over fading * partial.fading seconds it comes
        // to 1/e, about 0.37.
        const double fade = std::exp(-1 / (fading * partial.fading * RATE));
        // Sine and cosine, which turn on with each sample and fade.
        double sine = 0;
        double cosine = partial.share / std::sqrt(power);
        // The length of the pair (sine, cosine) is the partial's present strength, wherever it is
        // in its turn, so the loop can stop early once that is too faint.
        for (std::size_t start = 0; start < length && std::hypot(sine, cosine) > UNHEARD; start += BLOCK) {
            const double pitch = frequency * partial.ratio * PitchAt(static_cast<double>(start) / RATE);
            const double turn = 2 * std::numbers::pi * pitch / RATE;
            const double along = std::cos(turn) * fade;
            const double across = std::sin(turn) * fade;
            // A partial that is too high is silenced, yet goes on turning and fading, so that it
            // comes back in step if a slide brings the pitch down.
            const double heard = pitch < HIGHEST ? 1 : 0;
            for (std::size_t place = start; place < std::min(start + BLOCK, length); ++place) {
                samples[first + place] += sine * heard * EnvelopeAt(static_cast<double>(place) / RATE, seconds);
                // Kept aside because the next line still needs the old sine.
                const double nextSine = sine * along + cosine * across;
                cosine = cosine * along - sine * across;
                sine = nextSine;
            }
        }
    }
}

// A filter that follows the pitch cuts the noise to size. What is cut away makes the rest louder.
void Instrument::PlayNoise(double frequency, double seconds, std::size_t first, std::vector<double>& samples) const {
    constexpr double DAMPING = 0.7;
    // The seed comes from the note's first sample, so notes that begin at different places do not
    // start from the same seed.
    Random random(first + 1);
    double band = 0;
    double low = 0;
    const std::size_t length = LengthOf(seconds);
    for (std::size_t place = 0; place < length; ++place) {
        const double time = static_cast<double>(place) / RATE;
        // The limit also keeps the angle of the tangent below at 0.45 pi or less; towards half of
        // pi it would grow without bound.
        const double pitch = std::min(frequency * PitchAt(time), HIGHEST);
        const double step = std::tan(std::numbers::pi * pitch / RATE);
        // The new band and low values depend on this one and it on them; the division solves that
        // loop at once, from the state that the last sample left.
        const double high = (2 * random.Double() - 1 - low - (DAMPING + step) * band) / (1 + step * (DAMPING + step));
        const double newBand = band + step * high;
        const double newLow = low + step * newBand;
        band = newBand + step * high;
        low = newLow + step * newBand;
        // A quarter of the pitch lets through about a quarter of the noise's power, and the root
        // then doubles the factor.
        const double heard = (wave->isBand ? newBand : newLow) * std::sqrt(HIGHEST / pitch);
        samples[first + place] += heard * EnvelopeAt(time, seconds) * std::exp(-time / fading);
    }
}

}  // namespace zandrel
