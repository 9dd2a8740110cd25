#pragma once

#include <map>
#include <string>
#include <vector>

#include "authoring/Instrument.h"
#include "checks/Problems.h"

namespace zandrel {

/// A piece of music or a short noise, written as notes; docs/content.md says how. All voices begin together.
class Tune {
public:
    static Tune Read(const std::string& file, const std::string& text, Problems& problems);

    /// Samples from -1 to 1.
    std::vector<double> Play() const;

private:
    struct Note {
        std::vector<double> frequencies;  // none for a rest, several for a chord
        double beats = 1;
    };
    struct Voice {
        Instrument instrument;
        std::vector<Note> notes;
    };

    /// False when the words mean nothing.
    bool ReadLine(const std::vector<std::string>& words);
    bool ReadRoom(const std::vector<std::string>& words);
    bool ReadVoice(const std::vector<std::string>& words);
    bool ReadNotes(const std::vector<std::string>& words, std::size_t first, std::vector<Note>& notes) const;
    bool ReadNote(const std::string& word, std::vector<Note>& notes) const;
    bool ReadPhrase(const std::string& word, std::vector<Note>& notes) const;

    double beatsPerMinute = 120;
    bool loops = false;
    double roomSeconds = 0;
    double roomShare = 0;
    std::map<std::string, std::vector<Note>> phrases;
    std::vector<Voice> voices;
};

}  // namespace zandrel
