#pragma once

#include <map>
#include <string>

#include "core/TextPattern.h"
#include "hosting/ResourceFolder.h"

namespace zandrel {

/// Tells names that nobody should have to read. They have no blanks, so words are looked for in their parts, too.
class RudeNames {
public:
    explicit RudeNames(const ResourceFolder& content) : resources(content) {}

    /// In the language of whoever wants the name.
    bool Contains(const std::string& name, const std::string& language);
    /// One line without such words.
    std::string Clean(const std::string& text, const std::string& language);

private:
    const TextPattern& WordsOf(const std::string& language);

    ResourceFolder resources;
    std::map<std::string, TextPattern> wordsByLanguage;  // those that were asked for
};

/// What a player wrote, as one line in which everything can be seen.
std::string OneLine(const std::string& text);

}  // namespace zandrel
