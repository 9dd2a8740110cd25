/*
 * Replaces rude words and, where asked, strips signs and white space and shortens the result. The
 * pattern is read for the current language at construction and again whenever the language
 * changes, so one filter serves throughout.
 */
#include "client/people/WordFilter.h"

#include "client/app/LumoLocalization.h"
#include "hosting/RudeWords.h"

namespace zandrel {

namespace {

/// The first letters, as many as there are UTF-16 units allowed.
std::string CutLetters(const std::string& text, std::size_t maxLength) {
    std::size_t units = 0;
    for (std::size_t at = 0; at < text.size(); ++at) {
        const auto byte = static_cast<unsigned char>(text[at]);
        if ((byte & 0xC0U) == 0x80U) continue;  // inside of a letter
        // Bytes from 0xF0 begin letters that take two units in UTF-16. With 3 allowed, "ab" and an
        // emoji make 4, so "ab" is left. The cut falls on a first byte and splits no letter.
        units += byte >= 0xF0U ? 2 : 1;
        if (units > maxLength) return text.substr(0, at);
    }
    return text;
}

}  // namespace

WordFilter::WordFilter(const ResourceFolder& content, LumoLocalization& texts)
    : resources(content),
      badWords(ReadRudeWords(content, texts.CurrentLanguage())),
      languages(texts.OnLocalizationChanged.Subscribe([this, &texts] { LoadBadWordsFile(texts.CurrentLanguage()); })) {}

void WordFilter::LoadBadWordsFile(std::string_view langName) {
    badWords = ReadRudeWords(resources, langName);
}

std::string WordFilter::FilterText(std::string_view text, bool removeNonAlphaNumeric, bool removeWhiteSpace,
                                   std::size_t maxLength, const std::string& replaceText) const {
    std::string result = FilterBadWords(text, replaceText);
    if (removeNonAlphaNumeric) result = RemoveNonAlphaNumeric(result);
    if (removeWhiteSpace) result = RemoveWhitespace(result);
    // Comes last, so the limit also covers the replacements.
    return maxLength > 0 ? CutLetters(result, maxLength) : result;
}

std::string WordFilter::FilterBadWords(std::string_view text, const std::string& replacementText) const {
    // Hidden signs go first, as they could split a word.
    return badWords.Replace(WithoutHiddenSigns(text), replacementText);
}

std::string WordFilter::RemoveNonAlphaNumeric(std::string_view text) {
    // Marks stay with their letters, and connectors such as the underscore stay too.
    static const TextPattern others("[^\\p{L}\\p{M}\\p{Nd}\\p{Pc}.\\s]");
    return others.Replace(text, "");
}

std::string WordFilter::RemoveWhitespace(std::string_view text) {
    static const TextPattern space("\\s");
    return space.Replace(text, "");
}

}  // namespace zandrel
