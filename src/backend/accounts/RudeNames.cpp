/*
 * Looks for rude words in a name both as written and with blanks put where capitals or digits part
 * its words, and replaces them in longer texts.
 */
#include "backend/accounts/RudeNames.h"

#include "core/Text.h"

namespace zandrel {

namespace {

/// "BigWord99" as "Big Word ".
std::string WithBlanks(const std::string& name) {
    // Case must count within this group, or a seam would be found between any two letters.
    static const TextPattern seam("(?-i:(?<=\\p{Ll})(?=\\p{Lu}))|\\p{Nd}+");
    return seam.Replace(name, " ");
}

}  // namespace

bool RudeNames::Contains(const std::string& name) const {
    return words.IsIn(name) || words.IsIn(WithBlanks(name));
}

std::string RudeNames::Clean(const std::string& text) const {
    return words.Replace(OneLine(text), "***");
}

std::string OneLine(const std::string& text) {
    static const TextPattern breaks("[\\p{Cc}\\p{Zl}\\p{Zp}]");
    return std::string(Trim(WithoutHiddenSigns(breaks.Replace(text, " "))));
}

}  // namespace zandrel
