#pragma once

#include <string>
#include <vector>

namespace zandrel {

// Letters of different scripts, or of different widths, that nobody can tell apart.

/// What a name looks like, whatever case it is written in. Two that could pass for each other share one of these.
struct Look {
    explicit Look(const std::string& name);
    bool IsLike(const Look& other) const;

    std::string inSmallLetters;
    std::string inCapitals;
    std::string asWritten;  // to be compared with the capitals of others
    std::string asRead;     // by somebody who takes letters for others, and does not mind their case
};

/// The name itself, how it would be written in the scripts whose letters it may have borrowed, and how it reads when
/// digits stand for letters and nobody minds marks on them: words are looked for in all of these.
std::vector<std::string> NamesThatLookLike(const std::string& name);

}  // namespace zandrel
