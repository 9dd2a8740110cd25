#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/CountedWords.h"

namespace zandrel {

/// Lets somebody who plays by English words play in another language.
class Phrasebook {
public:
    explicit Phrasebook(std::string spokenLanguage);

    const std::string& Language() const { return language; }
    /// Whether a text on the screen is what these words read as. Words that no text of the game has, such as names,
    /// stand for themselves.
    bool IsSaid(std::string_view shown, std::string_view english) const;

private:
    using Texts = std::map<std::string, std::string, std::less<>>;  // by id; values by the names of their tokens

    static Texts Read(std::string_view language);
    std::vector<std::string> Translate(const std::string& words) const;
    std::string Fill(const std::string& text, const Texts& values) const;

    std::string language;
    CountedForms countedForms{language};
    Texts english;
    Texts translated;
    mutable std::map<std::string, std::vector<std::string>, std::less<>> known;
};

}  // namespace zandrel
