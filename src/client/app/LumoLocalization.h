#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "client/app/LumoLanguage.h"
#include "client/app/LumoTranslation.h"
#include "client/app/TokenParameters.h"
#include "core/CountedWords.h"
#include "core/Signal.h"
#include "engine/platform/Culture.h"

namespace zandrel {

class Device;
class LoggerBase;
class ResourceFolder;
class Scene;
class SceneObject;

/// What players read, by id and in their language: `hub.lumoLocalization`. It outlives a restart of the
/// client. Screens that use the `LumoLocalized…` components change their language by themselves.
///
///     localization.GetTranslationText("Lobby/Play");
///     localization.GetTranslationText("Lobby/KeysLeft", {{"count", "3"}});
///
/// A text that is missing is logged and reads as its id between two "#", or as the fallback.
class LumoLocalization {
public:
    static constexpr std::string_view DEFAULT_LANGUAGE = "English";

    explicit LumoLocalization(Scene& scene);

    /// Takes the texts that came with the game, which outlive this, and the language of the device.
    void Open(const ResourceFolder& resources, const Device& device);

    /// All that there are texts for.
    const std::vector<const LumoLanguage*>& Languages() const { return languages; }
    const std::string& CurrentLanguage() const { return currentLanguage; }
    /// Changes everything that is shown at once. An unknown language changes nothing.
    void SetCurrentLanguage(std::string_view language);
    /// How numbers and dates are written: as in the player's country when it speaks the language.
    const Culture& CurrentCulture() const { return currentCulture; }

    /// Where the tokens of `SetToken` are filled in; they hold for one look-up.
    std::string GetTranslationText(std::string_view name, const char* fallback = nullptr);
    std::string GetTranslationText(std::string_view name, const TokenParameters& tokens,
                                   const char* fallback = nullptr);
    void SetToken(const std::string& name, std::string value);

    /// None for an unknown id.
    const LumoTranslation* GetTranslation(std::string_view name) const;
    /// A picture that differs from language to language.
    void AddSprite(const std::string& name, std::string_view language, SpritePtr sprite);

    /// Shows ids in place of all texts.
    bool ShowMissingLocIDs() const { return showsIds; }
    void SetShowMissingLocIDs(bool show);

    /// After all texts may have changed.
    Signal<> OnLocalizationChanged;

    /// The account should know which language was chosen.
    Signal<const std::string&> LanguageSent;
    void TrySendLanguageToBackend() const;

    /// The text with each "\u0021" replaced by the sign of that number. Where one is a space without width, the lines
    /// break at such places only.
    static std::string ReplaceUnicodeCharacters(std::string_view text);

private:
    struct Phrase {
        std::string name;
        std::string_view language;
        SpritePtr sprite;
    };

    const LumoLanguage* FindLanguage(std::string_view name) const;
    std::string_view DetectLanguage() const;
    void UpdateTranslations();
    void ReadTexts(std::string_view language);
    void AdjustCulture();
    const std::string& FindText(std::string_view name) const;
    std::string Missing(std::string_view name) const;

    LoggerBase& logger;
    const ResourceFolder* resources = nullptr;
    std::string deviceCulture;
    std::vector<const LumoLanguage*> languages;
    std::string currentLanguage{DEFAULT_LANGUAGE};
    Culture currentCulture;
    CountedForms countedForms{DEFAULT_LANGUAGE};
    std::map<std::string, LumoTranslation, std::less<>> translations;
    std::vector<Phrase> phrases;
    TokenParameters::Dictionary formatTokens;  // for the next look-up
    bool showsIds = false;
};

/// For a screen, whose objects all know the same texts.
std::string Translate(const SceneObject& object, std::string_view id, const TokenParameters& tokens = {},
                      const char* fallback = nullptr);

}  // namespace zandrel
