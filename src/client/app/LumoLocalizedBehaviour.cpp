/*
 * Gives objects on a screen their text, options or picture in the current language. Enabling a
 * component subscribes it to changes of the texts and translates it at once, since the signal
 * tells only of later changes.
 */
#include "client/app/LumoLocalizedBehaviour.h"

#include <utility>

#include "client/app/LumoLocalization.h"
#include "core/LoggerBase.h"
#include "engine/draw/SpriteHolder.h"
#include "engine/scene/Scene.h"
#include "engine/text/MarkedText.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Text.h"

namespace zandrel {

LumoLocalizedBehaviour::LumoLocalizedBehaviour() : localization(scene.System<LumoLocalization>()) {}

void LumoLocalizedBehaviour::OnEnabled() {
    changes = localization.OnLocalizationChanged.Subscribe([this] { UpdateTranslation(); });
    UpdateTranslation();
}

LumoLocalizedText::LumoLocalizedText(std::string name, TokenParameters values, std::string fallback)
    : translationName(std::move(name)), tokens(std::move(values)), fallbackText(std::move(fallback)) {}

void LumoLocalizedText::SetTranslation(std::string name, TokenParameters values) {
    translationName = std::move(name);
    tokens = std::move(values);
    Refresh();
}

void LumoLocalizedText::UpdateTranslation() {
    const LumoTranslation* translation = localization.GetTranslation(translationName);
    const bool isThere = translation && !translation->text.empty();
    const bool isEmpty = !isThere && fallbackText.empty() && !localization.ShowMissingLocIDs();
    if (isEmpty && !translationName.empty()) scene.logger.Warn("LumoLocalizedText Missing LocID: {0}", translationName);
    // An empty id blanks the object even when there is a fallback, and without a warning.
    if (isEmpty || translationName.empty()) return object.Get<Text>().SetText("");
    // The result is read as marked text, so values are quoted to show their characters as they
    // are, while marks in the translation still work.
    TokenParameters quoted;
    for (const auto& [name, value] : tokens.GetDictionary())
        quoted.Add(name, MarkedText::Quote(value));
    const char* fallback = fallbackText.empty() ? nullptr : fallbackText.c_str();
    object.Get<Text>().SetMarkedText(localization.GetTranslationText(translationName, quoted, fallback));
}

void LumoLocalizedDropdown::UpdateTranslation() {
    std::vector<std::string> options;
    // Options keep the order of the ids, so an index means the same choice in every language.
    for (const std::string& name : translationNames)
        options.push_back(localization.GetTranslationText(name));
    object.Get<Dropdown>().SetOptions(std::move(options));
}

void LumoLocalizedSprite::UpdateTranslation() {
    const LumoTranslation* translation = localization.GetTranslation(translationName);
    // Without a picture for this id, the one already shown stays.
    if (translation && translation->sprite) object.Get<SpriteHolder>().ShowSprite(translation->sprite);
}

}  // namespace zandrel
