/*
 * Reads a tune from lines of words and plays it into samples. Read hands each line to ReadLine,
 * which sets the tempo, loop or room, stores a phrase, opens a voice, or adds notes to the latest
 * voice. The order of lines matters: a voice comes before its notes and a phrase before its use,
 * because phrases are copied in while reading. Play lays all voices over each other from beat 0
 * and passes the sum through sound_master.
 */
#include "authoring/Tune.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
#include <optional>
#include <sstream>
#include <string_view>

#include "authoring/SoundMaster.h"
#include "authoring/SourceText.h"
#include "core/Text.h"

namespace zandrel {
namespace {

constexpr double MOST_BEATS = 64;

std::vector<std::string> WordsOf(const std::string& line) {
    std::istringstream stream(line);
    return {std::istream_iterator<std::string>(stream), {}};
}

/// None unless it is a number above 0 and not above `most`.
std::optional<double> ReadNumber(std::string_view word, double most) {
    const auto number = ParseNumber<double>(word);
    // Zero, negative and too large numbers give none, so callers may divide by the result.
    return number && *number > 0 && *number <= most ? number : std::nullopt;
}

double Transposed(double frequency, double halfTones) {
    // Twelve half tones up double the frequency.
    return frequency * std::exp2(halfTones / 12);
}

/// Takes a name such as "A4" or "F#3" from the beginning of the text; none when there is no such note.
std::optional<double> TakeFrequency(std::string_view& text) {
    constexpr std::array<int, 7> FROM_C{9, 11, 0, 2, 4, 5, 7};  // in half tones, from A to G
    // Counted in half tones from C0: 9 for A and 12 for each of 4 octaves.
    constexpr int A4 = 57;
    const std::size_t letters = text.find('#') == 1 ? 2 : 1;
    // The length is checked first, so that the digit may be looked at. The octave is a single
    // digit from 0 to 8.
    if (text.size() <= letters || text[0] < 'A' || text[0] > 'G' || text[letters] < '0' || text[letters] > '8') {
        return std::nullopt;
    }
    const int octave = text[letters] - '0';
    // "F#3" gives 5 + 1 + 36 = 42, which is 15 below A4 and so about 185 Hz.
    const int halfTone = FROM_C[static_cast<std::size_t>(text[0] - 'A')] + (letters == 2 ? 1 : 0) + 12 * octave;
    // What remains may be the next note of a chord, as in "C4E4G4".
    text.remove_prefix(letters + 1);
    return Transposed(440, halfTone - A4);
}

/// A word that may follow the three things that each voice has, with the numbers after it.
struct Option {
    std::string_view name;
    // Pointers to members tell where the numbers go; without a second one the option takes a
    // single number.
    double Instrument::*first;
    double Instrument::*second = nullptr;
};
constexpr std::array<Option, 4> OPTIONS{{
    {"attack", &Instrument::attack},
    {"ring", &Instrument::ring},
    {"slide", &Instrument::slideHalfTones, &Instrument::slideSeconds},
    {"vibrato", &Instrument::vibratoHalfTones, &Instrument::vibratoPerSecond},
}};

/// Reads one at this word and moves on to the next.
bool ReadOption(const std::vector<std::string>& words, std::size_t& at, Instrument& instrument) {
    constexpr double MOST = 96;
    const auto option = std::find_if(OPTIONS.begin(), OPTIONS.end(), [&](auto& row) { return row.name == words[at]; });
    const std::size_t numbers = option != OPTIONS.end() && option->second ? 2 : 1;
    // Unknown words and missing numbers end here: "slide" at 4 needs words 5 and 6, so at least 7
    // words.
    if (option == OPTIONS.end() || at + numbers >= words.size()) return false;
    const auto first = ParseNumber<double>(words[at + 1]);
    // The first of two numbers may be 0 or negative, such as a slide downwards; a number on its
    // own must be above 0.
    if (!first || std::abs(*first) > MOST || (numbers == 1 && *first <= 0)) return false;
    // A failure further down leaves this set, which does no harm as ReadVoice then drops the
    // instrument.
    instrument.*option->first = *first;
    if (numbers == 2) {
        const auto second = ReadNumber(words[at + 2], MOST);
        if (!second) return false;
        instrument.*option->second = *second;
    }
    at += 1 + numbers;
    return true;
}

}  // namespace

Tune Tune::Read(const std::string& file, const std::string& text, Problems& problems) {
    Tune tune;
    for (const SourceLine& line : ReadLines(text)) {
        // A line that fails is reported and reading goes on, so one run shows all such lines.
        if (!tune.ReadLine(WordsOf(line.text))) {
            problems.Add({file, line.number}, "this is no tempo, room or voice, and no notes that follow a voice");
        }
    }
    return tune;
}

bool Tune::ReadLine(const std::vector<std::string>& words) {
    // There is a first word, since ReadLines leaves out empty lines.
    if (words[0] == "tempo") {
        const auto tempo = words.size() == 2 ? ReadNumber(words[1], 6000) : std::nullopt;
        // A faulty tempo leaves the former one in force.
        beatsPerMinute = tempo.value_or(beatsPerMinute);
        return tempo.has_value();
    }
    if (words[0] == "loop") return loops = words.size() == 1;
    if (words[0] == "room") return ReadRoom(words);
    if (words[0] == "voice") return ReadVoice(words);
    // Lines with the same name add to one phrase. The name must begin with a small letter, or
    // ReadNotes will take it for a note.
    if (words[0] == "phrase") return words.size() > 2 && ReadNotes(words, 2, phrases[words[1]]);
    return !voices.empty() && ReadNotes(words, 0, voices.back().notes);
}

bool Tune::ReadRoom(const std::vector<std::string>& words) {
    if (words.size() != 3) return false;
    roomSeconds = ReadNumber(words[1], 10).value_or(0);
    roomShare = ReadNumber(words[2], 1).value_or(0);
    return roomSeconds > 0 && roomShare > 0;
}

bool Tune::ReadVoice(const std::vector<std::string>& words) {
    if (words.size() < 4) return false;
    Instrument instrument;
    instrument.wave = Instrument::FindWave(words[1]);
    const auto volume = ReadNumber(words[2], 1);
    const auto fading = ReadNumber(words[3], 60);
    if (!instrument.wave || !volume || !fading) return false;
    instrument.volume = *volume;
    instrument.fading = *fading;
    for (std::size_t at = 4; at < words.size();) {
        if (!ReadOption(words, at, instrument)) return false;
    }
    // Added only when the whole line is understood, so no half-read voice gets notes.
    voices.push_back({instrument, {}});
    return true;
}

bool Tune::ReadNotes(const std::vector<std::string>& words, std::size_t first, std::vector<Note>& notes) const {
    // Stops at the first word that fails; notes before it stay in the list.
    return std::all_of(words.begin() + static_cast<std::ptrdiff_t>(first), words.end(), [&](const std::string& word) {
        return std::islower(static_cast<unsigned char>(word[0])) ? ReadPhrase(word, notes) : ReadNote(word, notes);
    });
}

bool Tune::ReadNote(const std::string& word, std::vector<Note>& notes) const {
    // Without a star the whole word is names and lasts one beat; "C4E4*0.5" is a chord of half a
    // beat.
    const std::size_t star = std::min(word.find('*'), word.size());
    std::string_view names = std::string_view(word).substr(0, star);
    const auto beats = star < word.size() ? ReadNumber(word.substr(star + 1), MOST_BEATS) : 1;
    if (!beats || names.empty()) return false;
    Note note{{}, *beats};
    // A rest skips the loop and is stored without frequencies, so it only takes up time.
    while (names != "-" && !names.empty()) {
        const auto frequency = TakeFrequency(names);
        if (!frequency) return false;
        note.frequencies.push_back(*frequency);
    }
    notes.push_back(std::move(note));
    return true;
}

/// Its name, and how many half tones higher or lower it is played this time.
bool Tune::ReadPhrase(const std::string& word, std::vector<Note>& notes) const {
    const std::size_t sign = std::min(word.find_first_of("+-"), word.size());
    const auto phrase = phrases.find(word.substr(0, sign));
    // A plus is stepped over but a minus is left to be parsed: "theme+5" gives 5 and "theme-12"
    // gives -12.
    const std::size_t digits = sign < word.size() && word[sign] == '+' ? sign + 1 : sign;
    const auto halfTones = sign < word.size() ? ParseNumber<int>(std::string_view(word).substr(digits)) : 0;
    if (phrase == phrases.end() || !halfTones) return false;
    // Works on a copy of each note, so the phrase itself keeps its pitch for the next use.
    for (Note note : phrase->second) {
        for (double& frequency : note.frequencies)
            frequency = Transposed(frequency, *halfTones);
        notes.push_back(std::move(note));
    }
    return true;
}

std::vector<double> Tune::Play() const {
    const auto sampleAt = [this](double beat) {
        // Computed from the beat since the beginning, not by adding rounded lengths, so voices do
        // not drift apart. At 120 beats per minute, beat 3 is at 1.5 seconds.
        return static_cast<std::size_t>(std::lround(beat * 60 / beatsPerMinute * Instrument::SAMPLES_PER_SECOND));
    };
    std::vector<double> samples;
    double longest = 0;
    for (const Voice& voice : voices) {
        double beat = 0;
        for (const Note& note : voice.notes) {
            for (const double frequency : note.frequencies)
                voice.instrument.Play(frequency, note.beats * 60 / beatsPerMinute, sampleAt(beat), samples);
            beat += note.beats;
        }
        longest = std::max(longest, beat);
    }
    // Rests at the end add silence up to the longest voice; samples beyond that are kept.
    samples.resize(std::max(samples.size(), sampleAt(longest)));
    // Folding comes before the room, whose echoes run around the loop at its final length. Evening
    // out is last, so that it measures the echoes too.
    if (loops && longest > 0) sound_master::FoldOver(samples, sampleAt(longest));
    if (roomShare > 0) sound_master::AddRoom(samples, roomSeconds, roomShare, loops);
    sound_master::EvenOut(samples);
    return samples;
}

}  // namespace zandrel
