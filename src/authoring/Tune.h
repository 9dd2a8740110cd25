#pragma once

#include <string>
#include <vector>

#include "authoring/Problems.h"

namespace zandrel {

/// A piece of music or a short noise, written as notes:
///
///     tempo 120                    // beats a minute
///     voice triangle 0.4 0.5       // wave, volume, seconds until a note has faded to a third
///     A4 C5 E5*2 - F#4*0.5         // notes with their beats, and a rest
///
/// All voices begin together.
class Tune {
public:
    static Tune Read(const std::string& file, const std::string& text, Problems& problems);

    /// As a sound file.
    std::string ToWav() const;

private:
    enum class Wave { SINE, TRIANGLE, SQUARE, NOISE };
    struct Note {
        double frequency;  // 0 for a rest
        double beats;
    };
    struct Voice {
        Wave wave;
        double volume;
        double fading;
        std::vector<Note> notes;
    };

    /// False when the words mean nothing.
    bool ReadLine(const std::vector<std::string>& words);
    bool ReadVoice(const std::vector<std::string>& words);
    bool ReadNote(const std::string& word);
    void Play(const Voice& voice, std::vector<double>& samples) const;

    double beatsPerMinute = 120;
    std::vector<Voice> voices;
};

}  // namespace zandrel
