/*
 * Finishes samples in place and packs them as a WAV file. FoldOver wraps the tail of a loop onto
 * its beginning, AddRoom mixes in echoes, and EvenOut brings the result to one loudness, measuring
 * with LoudnessOf and rounding off the peaks. They belong in this order: a loop needs its final
 * length before it gets a room, and echoes change the loudness.
 */
#include "authoring/SoundMaster.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>

#include "authoring/Instrument.h"

namespace zandrel::sound_master {

namespace {

constexpr int RATE = Instrument::SAMPLES_PER_SECOND;
constexpr double LOUDNESS = 0.125;

std::string Bytes(std::uint32_t number, int count) {
    std::string bytes;
    for (int byte = 0; byte < count; ++byte)
        bytes += static_cast<char>(number >> 8 * byte & 0xFFU);
    return bytes;
}

/// One wall: what arrives comes back again and again, each time weaker and duller.
class Echo {
public:
    // After trips that last `seconds` together, a thousandth is left, however long one trip is. A
    // trip of a tenth of that time keeps 0.001^0.1, about half.
    Echo(std::size_t samplesAway, double seconds)
        : way(samplesAway), strength(std::pow(0.001, static_cast<double>(samplesAway) / (seconds * RATE))) {}

    double Next(double sample) {
        // The ring holds one trip, so this slot still has what was stored way.size() samples ago.
        // It must be read before it is overwritten.
        double& back = way[place];
        const double heard = back;
        dull += (heard - dull) * 0.6;
        back = sample + dull * strength;
        place = (place + 1) % way.size();
        return heard;
    }

private:
    std::vector<double> way;
    double strength;
    double dull = 0;
    std::size_t place = 0;
};

/// Leaves what is loud enough to be cut off just below the edge.
double Soften(double sample) {
    constexpr double KNEE = 0.6;
    const double size = std::abs(sample);
    // The curve meets the straight part at 0.6 and approaches 1 without passing it: 1.0 becomes
    // 0.6 + 0.4 * tanh(1), about 0.90.
    return size <= KNEE ? sample : std::copysign(KNEE + (1 - KNEE) * std::tanh((size - KNEE) / (1 - KNEE)), sample);
}

}  // namespace

void FoldOver(std::vector<double>& samples, std::size_t length) {
    // Length must be above 0 if there is anything to fold. Sums land below length, so the tail is
    // read unchanged.
    for (std::size_t place = length; place < samples.size(); ++place)
        samples[place % length] += samples[place];
    samples.resize(length);
}

void AddRoom(std::vector<double>& samples, double seconds, double share, bool loops) {
    // These are primes, so that echoes of different walls seldom fall on the same sample.
    constexpr std::array<std::size_t, 6> WAYS{1117, 1277, 1399, 1511, 1613, 1733};
    std::vector<Echo> walls;
    for (const std::size_t way : WAYS)
        walls.emplace_back(way, seconds);
    const std::size_t length = samples.size();
    // A loop must keep its length to stay seamless; other sounds get time for the echoes to fade.
    if (!loops) samples.resize(length + static_cast<std::size_t>(seconds * RATE));
    const std::vector<double> dry = samples;
    // The second time around, a sound that loops is heard in the room that its first time has filled.
    for (int round = loops ? 0 : 1; round < 2; ++round) {
        for (std::size_t place = 0; place < dry.size(); ++place) {
            double heard = 0;
            for (Echo& wall : walls)
                heard += wall.Next(dry[place]);
            // Unrelated sounds add up by the root of their number, so this keeps the echo's
            // strength independent of how many walls there are.
            samples[place] = dry[place] + heard * share / std::sqrt(static_cast<double>(WAYS.size()));
        }
    }
}

double LoudnessOf(const std::vector<double>& samples) {
    constexpr std::size_t WINDOW = RATE / 5;
    constexpr double DEAF_BELOW = 2 * 3.14159 * 200 / RATE;  // low tones are felt rather than heard
    double loudest = 0;
    double power = 0;
    double low = 0;
    std::vector<double> powers(samples.size());
    for (std::size_t place = 0; place < samples.size(); ++place) {
        low += (samples[place] - low) * DEAF_BELOW;
        const double heard = samples[place] - low * 0.8;
        powers[place] = heard * heard;
        // A running sum over the last fifth of a second: each new sample enters and the one that
        // leaves the window is taken off.
        power += powers[place] - (place >= WINDOW ? powers[place - WINDOW] : 0);
        loudest = std::max(loudest, power);
    }
    // Shorter sounds are also divided by the whole window and so count as quieter. Without samples
    // the result is 0.
    return std::sqrt(loudest / WINDOW);
}

void EvenOut(std::vector<double>& samples) {
    // What is softened loses some of its loudness, less in each round.
    for (int round = 0; round < 4; ++round) {
        const double loudness = LoudnessOf(samples);
        // Silence cannot be scaled and would divide by zero.
        if (loudness <= 0) return;
        for (double& sample : samples)
            sample = Soften(sample * LOUDNESS / loudness);
    }
}

std::string ToWav(const std::vector<double>& samples) {
    constexpr std::uint32_t SAMPLE_BYTES = 2;
    std::string sound;
    sound.reserve(samples.size() * SAMPLE_BYTES);
    // Negative values wrap, so their low two bytes are the two's complement: -1 becomes -32767,
    // written as 01 80.
    for (const double sample : samples)
        sound += Bytes(static_cast<std::uint32_t>(std::lround(std::clamp(sample, -1.0, 1.0) * 32767)), SAMPLE_BYTES);
    const auto size = static_cast<std::uint32_t>(sound.size());
    // The 36 counts what stands between this number and the samples: 4 bytes of WAVE, 24 of format
    // and 8 of the data header.
    return "RIFF" + Bytes(36 + size, 4) + "WAVEfmt " + Bytes(16, 4) + Bytes(1, 2) + Bytes(1, 2) + Bytes(RATE, 4) +
           Bytes(RATE * SAMPLE_BYTES, 4) + Bytes(SAMPLE_BYTES, 2) + Bytes(8 * SAMPLE_BYTES, 2) + "data" +
           Bytes(size, 4) + sound;
}

}  // namespace zandrel::sound_master
