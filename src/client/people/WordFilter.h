#pragma once

#include <string>
#include <string_view>

#include "core/Signal.h"
#include "core/TextPattern.h"

namespace zandrel {

class LumoLocalization;
class ResourceFolder;

/// Keeps rude words of the player's language out of names and talk.
class WordFilter {
public:
    WordFilter(const ResourceFolder& content, LumoLocalization& texts);

    /// `maxLength` counts letters as text fields do; 0 does not shorten. A word is replaced before letters are taken
    /// out, so that nothing hides behind them.
    std::string FilterText(std::string_view text, bool removeNonAlphaNumeric, bool removeWhiteSpace,
                           std::size_t maxLength, const std::string& replaceText) const;
    std::string FilterBadWords(std::string_view text, const std::string& replacementText) const;
    bool ContainsSwears(std::string_view text) const { return badWords.IsIn(WithoutHiddenSigns(text)); }

    /// Leaves letters, digits, full stops and white space.
    static std::string RemoveNonAlphaNumeric(std::string_view text);
    static std::string RemoveWhitespace(std::string_view text);

    void LoadBadWordsFile(std::string_view langName);

private:
    const ResourceFolder& resources;
    TextPattern badWords;
    Subscription languages;
};

}  // namespace zandrel
