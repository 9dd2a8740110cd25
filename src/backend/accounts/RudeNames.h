#pragma once

#include <string>

#include "core/TextPattern.h"
#include "hosting/RudeWords.h"

namespace zandrel {

/// Tells names that nobody should have to read, whatever language they know. Names have no blanks, so words are looked
/// for in their parts, too.
class RudeNames {
public:
    explicit RudeNames(const ResourceFolder& content) : words(ReadAllRudeWords(content)) {}

    bool Contains(const std::string& name) const;
    /// One line without such words.
    std::string Clean(const std::string& text) const;

private:
    TextPattern words;
};

/// What a player wrote, as one line in which everything can be seen.
std::string OneLine(const std::string& text);

}  // namespace zandrel
