/*
 * Reads the parameters out of the links that open the game, keeps the latest value of each key and
 * tells listeners about every one that is set.
 */
#include "accounts/DeepLinkManager.h"

#include "core/Text.h"

namespace zandrel {

// "game:?room=a?team=b&solo#top" sets room to a, team to b and solo to none: a further "?"
// separates like "&".
bool DeepLinkManager::OnDeepLinkActivated(const std::string& absoluteURL) {
    if (absoluteURL.find(':') == std::string::npos || absoluteURL.starts_with(':')) return false;
    const std::string withoutFragment = absoluteURL.substr(0, absoluteURL.find('#'));
    const std::size_t query = withoutFragment.find('?');
    if (query == std::string::npos) return true;
    for (const std::string_view part : Split(std::string_view(withoutFragment).substr(query + 1), '?')) {
        for (const std::string_view piece : Split(part, '&')) {
            const auto words = Split(piece, '=');  // what follows a second "=" is dropped
            if (words.empty() || words[0].empty()) continue;
            SetParameter(std::string(words[0]), words.size() > 1 ? Value(words[1]) : std::nullopt);
        }
    }
    return true;
}

void DeepLinkManager::SetParameter(const std::string& key, const Value& value) {
    // Stored first, so listeners already find it in `Parameters`.
    parameters[key] = value;
    ParameterChanged.Raise(key, value);
}

}  // namespace zandrel
