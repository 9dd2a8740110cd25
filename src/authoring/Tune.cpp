#include "authoring/Tune.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <iterator>
#include <numbers>
#include <optional>
#include <sstream>
#include <string_view>

#include "authoring/SourceText.h"
#include "core/Random.h"
#include "core/Text.h"

namespace zandrel {
namespace {

constexpr int SAMPLES_PER_SECOND = 44100;
constexpr double MOST_BEATS = 64;
// A note that began or ended at once would click.
constexpr double ATTACK_SECONDS = 0.004;
constexpr double RELEASE_SECONDS = 0.02;

std::vector<std::string> WordsOf(const std::string& line) {
    std::istringstream stream(line);
    return {std::istream_iterator<std::string>(stream), {}};
}

/// None unless it is a number above 0 and not above `most`.
std::optional<double> ReadNumber(const std::string& word, double most) {
    const auto number = ParseNumber<double>(word);
    return number && *number > 0 && *number <= most ? number : std::nullopt;
}

/// Of a name such as "A4" or "F#3"; none when there is no such note.
std::optional<double> FrequencyOf(const std::string& name) {
    constexpr std::array<int, 7> FROM_C{9, 11, 0, 2, 4, 5, 7};  // in half tones, from A to G
    const std::size_t letters = name.find('#') == 1 ? 2 : 1;
    if (name.size() != letters + 1 || name[0] < 'A' || name[0] > 'G' || name[letters] < '0' || name[letters] > '8') {
        return std::nullopt;
    }
    const int octave = name[letters] - '0';
    const int halfTone = FROM_C[static_cast<std::size_t>(name[0] - 'A')] + (letters == 2 ? 1 : 0) + 12 * octave;
    constexpr int A4 = 57;
    return 440 * std::exp2((halfTone - A4) / 12.0);
}

std::string Bytes(std::uint32_t number, int count) {
    std::string bytes;
    for (int byte = 0; byte < count; ++byte)
        bytes += static_cast<char>(number >> 8 * byte & 0xFFU);
    return bytes;
}

}  // namespace

Tune Tune::Read(const std::string& file, const std::string& text, Problems& problems) {
    Tune tune;
    for (const SourceLine& line : ReadLines(text)) {
        if (!tune.ReadLine(WordsOf(line.text))) {
            problems.Add({file, line.number}, "this is no tempo, no voice and no notes that follow a voice");
        }
    }
    return tune;
}

bool Tune::ReadLine(const std::vector<std::string>& words) {
    if (words[0] == "tempo") {
        const auto tempo = words.size() == 2 ? ReadNumber(words[1], 1000) : std::nullopt;
        beatsPerMinute = tempo.value_or(beatsPerMinute);
        return tempo.has_value();
    }
    if (words[0] == "voice") return ReadVoice(words);
    return !voices.empty() &&
           std::all_of(words.begin(), words.end(), [this](const std::string& word) { return ReadNote(word); });
}

bool Tune::ReadVoice(const std::vector<std::string>& words) {
    constexpr std::array<std::string_view, 4> WAVES{"sine", "triangle", "square", "noise"};
    if (words.size() != 4) return false;
    const auto wave = std::find(WAVES.begin(), WAVES.end(), words[1]);
    const auto volume = ReadNumber(words[2], 1);
    const auto fading = ReadNumber(words[3], 60);
    if (wave == WAVES.end() || !volume || !fading) return false;
    voices.push_back({static_cast<Wave>(wave - WAVES.begin()), *volume, *fading, {}});
    return true;
}

bool Tune::ReadNote(const std::string& word) {
    const std::size_t star = std::min(word.find('*'), word.size());
    const std::string name = word.substr(0, star);
    const auto beats = star < word.size() ? ReadNumber(word.substr(star + 1), MOST_BEATS) : 1;
    const auto frequency = name == "-" ? 0 : FrequencyOf(name);
    if (!beats || !frequency) return false;
    voices.back().notes.push_back({*frequency, *beats});
    return true;
}

void Tune::Play(const Voice& voice, std::vector<double>& samples) const {
    Random random(1);
    const auto swing = [&](double turn) {
        switch (voice.wave) {
            case Wave::SINE:
                return std::sin(2 * std::numbers::pi * turn);
            case Wave::TRIANGLE:
                return 4 * std::abs(turn - std::floor(turn + 0.5)) - 1;
            case Wave::SQUARE:
                return turn - std::floor(turn) < 0.5 ? 1.0 : -1.0;
            default:
                return 2 * random.Double() - 1;
        }
    };
    double start = 0;
    for (const Note& note : voice.notes) {
        const double seconds = note.beats * 60 / beatsPerMinute;
        const auto first = static_cast<std::size_t>(std::lround(start * SAMPLES_PER_SECOND));
        start += seconds;
        const auto end = static_cast<std::size_t>(std::lround(start * SAMPLES_PER_SECOND));
        samples.resize(std::max(samples.size(), end));
        for (std::size_t place = first; place < end && note.frequency > 0; ++place) {
            const double time = static_cast<double>(place - first) / SAMPLES_PER_SECOND;
            const double edges = std::min({time / ATTACK_SECONDS, (seconds - time) / RELEASE_SECONDS, 1.0});
            samples[place] += swing(note.frequency * time) * voice.volume * edges * std::exp(-time / voice.fading);
        }
    }
}

std::string Tune::ToWav() const {
    std::vector<double> samples;
    for (const Voice& voice : voices)
        Play(voice, samples);
    std::string sound;
    for (const double sample : samples) {
        const long value = std::lround(std::clamp(sample, -1.0, 1.0) * 32767);
        sound += Bytes(static_cast<std::uint32_t>(value), 2);
    }
    const auto size = static_cast<std::uint32_t>(sound.size());
    constexpr std::uint32_t SAMPLE_BYTES = 2;
    return "RIFF" + Bytes(36 + size, 4) + "WAVEfmt " + Bytes(16, 4) + Bytes(1, 2) + Bytes(1, 2) +
           Bytes(SAMPLES_PER_SECOND, 4) + Bytes(SAMPLES_PER_SECOND * SAMPLE_BYTES, 4) + Bytes(SAMPLE_BYTES, 2) +
           Bytes(8 * SAMPLE_BYTES, 2) + "data" + Bytes(size, 4) + sound;
}

}  // namespace zandrel
