#pragma once

#include <string>
#include <vector>

namespace zandrel {

// Letters of different scripts, or of different widths, that nobody can tell apart.

/// Tells whether one name could pass for another, whatever case they are written in. It is made once for all that the
/// name is compared with.
class Look {
public:
    explicit Look(const std::string& name);
    /// `other` as its owner writes it.
    bool IsLike(const std::string& other) const;

private:
    std::string inSmallLetters;
    std::string asWritten;
    std::string asRead;  // by somebody who takes letters for others, and does not mind their case
};

/// The name itself, and how it would be written in the scripts whose letters it may have borrowed: words are looked for
/// in all of them.
std::vector<std::string> NamesThatLookLike(const std::string& name);

}  // namespace zandrel
