/*
 * Keeps the texts and pictures of the current language in one map and hands them out by id. Open
 * must come first: it finds which languages have a file and picks one by the culture of the
 * device. A new language or an added picture rebuilds the whole map, English first and the current
 * language over it, and then tells the listeners. Look-ups read the map, turn to a fallback or a
 * marked id where a text is empty, and fill in tokens last.
 */
#include "client/app/LumoLocalization.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "core/Format.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/text/Utf16.h"
#include "hosting/ResourceFolder.h"

namespace zandrel {

namespace {

// The name is part of the file name, as in "Texts/German.txt". The list of available languages
// points into this array and stored phrases view its names, so it must last as long as they do.
const LumoLanguage LANGUAGES[] = {
    {"English", {"en-US", "en"}}, {"German", {"de-DE", "de"}},   {"Spanish", {"es-ES", "es"}},
    {"Russian", {"ru-RU", "ru"}}, {"Japanese", {"ja-JP", "ja"}},
};

std::string FileOf(std::string_view language) {
    return Format("Texts/{0}.txt", language);
}

/// Puts a value in the place of each {name}, and the word that fits the value in that of {name:one|many}. Braces that
/// do not pair are dropped with what they hold.
template <class Missing>
std::string FillTokens(std::string_view text, const TokenParameters::Dictionary& tokens, const CountedForms& language,
                       Missing missing) {
    // An opening brace starts collecting and a closing one ends it. For "{count} left" with count
    // 3, "count" is collected, looked up and replaced, giving "3 left". Values are not scanned
    // again, so braces inside them stay.
    std::string filled;
    std::string inBraces;
    bool isInside = false;
    for (const char letter : text) {
        if (letter == '{') {
            isInside = !isInside;
            inBraces.clear();
        } else if (letter != '}') {
            (isInside ? inBraces : filled) += letter;
        } else if (std::exchange(isInside, false) && !inBraces.empty()) {
            const TextToken token(inBraces);
            const auto value = tokens.find(token.name);
            if (value == tokens.end()) {
                missing(token.name);
                filled += '{' + inBraces + '}';
            } else {
                filled += token.forms.empty() ? value->second : token.FormFor(value->second, language);
            }
        }
    }
    return filled;
}

constexpr std::string_view ESCAPE = "\\u";
constexpr std::size_t ESCAPE_BYTES = 6;

/// The UTF-16 unit of an escape such as "\u0021" at the beginning of the text; none for anything else.
std::optional<char16_t> ReadEscape(std::string_view text) {
    if (!text.starts_with(ESCAPE) || text.size() < ESCAPE_BYTES) return std::nullopt;
    unsigned unit = 0;
    const char* end = text.data() + ESCAPE_BYTES;
    const auto [last, error] = std::from_chars(text.data() + ESCAPE.size(), end, unit, 16);
    if (error != std::errc() || last != end) return std::nullopt;
    return static_cast<char16_t>(unit);
}

}  // namespace

bool LumoLanguage::Covers(std::string_view culture) const {
    return std::any_of(cultures.begin(), cultures.end(), [&](std::string_view own) {
        // The dash test keeps to whole parts of the name: "en" covers "en" and "en-GB" but not
        // "eng". The index is in range, as the culture is certain to be longer by then.
        return culture.starts_with(own) && (culture.size() == own.size() || culture[own.size()] == '-');
    });
}

LumoLocalization::LumoLocalization(Scene& scene) : logger(scene.logger) {}

void LumoLocalization::Open(const ResourceFolder& texts, const Device& device) {
    resources = &texts;
    deviceCulture = device.CultureName();
    languages.clear();
    for (const LumoLanguage& language : LANGUAGES) {
        if (resources->Read(FileOf(language.name))) languages.push_back(&language);
    }
    currentLanguage = DetectLanguage();
    AdjustCulture();
    UpdateTranslations();
}

const LumoLanguage* LumoLocalization::FindLanguage(std::string_view name) const {
    const auto found =
        std::find_if(languages.begin(), languages.end(), [&](const auto* language) { return language->name == name; });
    return found == languages.end() ? nullptr : *found;
}

std::string_view LumoLocalization::DetectLanguage() const {
    const auto found = std::find_if(languages.begin(), languages.end(),
                                    [&](const auto* language) { return language->Covers(deviceCulture); });
    return found == languages.end() ? DEFAULT_LANGUAGE : (*found)->name;
}

void LumoLocalization::SetCurrentLanguage(std::string_view language) {
    if (!FindLanguage(language)) {
        logger.Warn("LumoLocalization there are no texts in the language {0}", language);
        return;
    }
    // Compared before the assignment, so that choosing the current language again sends it without
    // reading the files a second time.
    const bool isNew = currentLanguage != language;
    currentLanguage = language;
    AdjustCulture();
    if (isNew) UpdateTranslations();
    TrySendLanguageToBackend();
}

void LumoLocalization::AdjustCulture() {
    const LumoLanguage* language = FindLanguage(currentLanguage);
    if (!language) return;
    // With German chosen, a device set to "de-AT" keeps that culture for numbers and dates, while
    // one set to "fr-FR" gets "de-DE", the first in the list.
    const std::string wanted =
        language->Covers(deviceCulture) ? deviceCulture : std::string(language->cultures.front());
    if (currentCulture.Name() != wanted) currentCulture = Culture(wanted);
}

void LumoLocalization::TrySendLanguageToBackend() const {
    LanguageSent.Raise(currentLanguage);
}

void LumoLocalization::UpdateTranslations() {
    countedForms = CountedForms(currentLanguage);
    translations.clear();
    // English goes in first, so an id or picture that the current language lacks keeps the English
    // one. Pointers from GetTranslation end with the clearing above.
    for (const std::string_view language : {DEFAULT_LANGUAGE, std::string_view(currentLanguage)}) {
        ReadTexts(language);
        for (const Phrase& phrase : phrases) {
            if (phrase.language == language) translations[phrase.name].sprite = phrase.sprite;
        }
    }
    OnLocalizationChanged.Raise();
}

// Each line is "id = text // remark".
void LumoLocalization::ReadTexts(std::string_view language) {
    constexpr std::string_view SEPARATOR = " = ";
    constexpr std::string_view REMARK = " // ";
    constexpr std::string_view NEW_LINE = "\\n";
    const std::optional<std::string> file = resources ? resources->Read(FileOf(language)) : std::nullopt;
    if (!file) return;
    for (const std::string_view line : Split(*file, '\n')) {
        // The first separator splits the line, so the text may contain another one. "Lobby/Play =
        // Play // button" gives the id "Lobby/Play" and the text "Play".
        const std::size_t separator = line.find(SEPARATOR);
        const std::string_view name = Trim(line.substr(0, separator));
        if (separator == std::string_view::npos || name.empty()) continue;
        std::string_view whole = line.substr(separator + SEPARATOR.size());
        whole = whole.substr(0, whole.rfind(REMARK));
        std::string text(Trim(whole));
        // Done after Trim, so that line breaks written at either end of the text are kept.
        for (std::size_t at = text.find(NEW_LINE); at != std::string::npos; at = text.find(NEW_LINE, at))
            text.replace(at, NEW_LINE.size(), "\n");
        translations[std::string(name)].text = ReplaceUnicodeCharacters(text);
    }
}

const std::string& LumoLocalization::FindText(std::string_view name) const {
    static const std::string NONE;
    const LumoTranslation* translation = GetTranslation(name);
    return translation ? translation->text : NONE;
}

std::string LumoLocalization::Missing(std::string_view name) const {
    logger.Warn("Missing locID: {0}", name);
    return Format("#{0}#", name);
}

std::string LumoLocalization::GetTranslationText(std::string_view name, const char* fallback) {
    // Emptied before anything can return, so tokens do not leak into a later look-up, even when
    // this one finds nothing.
    const TokenParameters::Dictionary tokens = std::exchange(formatTokens, {});
    const std::string& text = FindText(name);
    if (showsIds || (text.empty() && !fallback)) return Missing(name);
    const std::string shown = text.empty() ? ReplaceUnicodeCharacters(fallback) : text;
    return tokens.empty() ? shown : FillTokens(shown, tokens, countedForms, [](std::string_view) {});
}

std::string LumoLocalization::GetTranslationText(std::string_view name, const TokenParameters& tokens,
                                                 const char* fallback) {
    std::string text = FindText(name);
    if (text.empty() && fallback) text = ReplaceUnicodeCharacters(fallback);
    // Tested after the fallback is in, so an empty fallback also ends as the marked id here, while
    // the other overload returns it empty.
    if (showsIds || text.empty()) {
        logger.Info("LumoLocalization translated text: {0}", text);
        return Missing(name);
    }
    if (tokens.GetDictionary().empty()) return text;
    return FillTokens(text, tokens.GetDictionary(), countedForms, [&](std::string_view token) {
        logger.Error("Localization name: {0} missing token: {1}", name, token);
    });
}

void LumoLocalization::SetToken(const std::string& name, std::string value) {
    formatTokens.insert_or_assign(name, std::move(value));
}

const LumoTranslation* LumoLocalization::GetTranslation(std::string_view name) const {
    const auto found = translations.find(name);
    return found == translations.end() ? nullptr : &found->second;
}

void LumoLocalization::AddSprite(const std::string& name, std::string_view language, SpritePtr sprite) {
    const LumoLanguage* known = FindLanguage(language);
    if (!known) return;
    // Stores the name from the language table, since the view passed in may not outlive the call.
    // Each added picture rebuilds all texts.
    phrases.push_back({name, known->name, std::move(sprite)});
    UpdateTranslations();
}

void LumoLocalization::SetShowMissingLocIDs(bool show) {
    showsIds = show;
    OnLocalizationChanged.Raise();
}

std::string LumoLocalization::ReplaceUnicodeCharacters(std::string_view text) {
    constexpr char16_t SPACE_WITHOUT_WIDTH = 0x200B;
    std::string replaced;
    bool breaksOnlyThere = false;
    while (!text.empty()) {
        std::u16string units;  // two of them may make one sign
        // A run of escapes is gathered before the conversion, because a sign beyond 16 bits comes
        // as two units that cannot be converted singly.
        while (const auto unit = ReadEscape(text)) {
            const bool isBreak = *unit == SPACE_WITHOUT_WIDTH;
            breaksOnlyThere |= isBreak;
            units += isBreak ? u"</nobr>\u200B<nobr>" : std::u16string(1, *unit);
            text.remove_prefix(ESCAPE_BYTES);
        }
        replaced += ToUtf8(units);
        // The search starts after the first character, so a malformed escape at the front is
        // copied as it stands and the loop still moves on.
        const std::size_t next = std::min(text.find(ESCAPE, ReadEscape(text) ? 0 : 1), text.size());
        replaced += text.substr(0, next);
        text.remove_prefix(next);
    }
    return breaksOnlyThere ? "<nobr>" + replaced + "</nobr>" : replaced;
}

std::string Translate(const SceneObject& object, std::string_view id, const TokenParameters& tokens,
                      const char* fallback) {
    return object.scene.System<LumoLocalization>().GetTranslationText(id, tokens, fallback);
}

}  // namespace zandrel
