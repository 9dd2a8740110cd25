#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "client/app/TokenParameters.h"
#include "core/Signal.h"
#include "engine/scene/Component.h"

namespace zandrel {

class LumoLocalization;

/// Shows on its object what stands under an id, now and after each change of the language.
class LumoLocalizedBehaviour : public Component {
public:
    LumoLocalizedBehaviour();

    void OnEnabled() override;
    void OnDisabled() override { changes.End(); }

protected:
    virtual void UpdateTranslation() = 0;
    /// Shows what was set meanwhile.
    void Refresh() {
        if (IsActive()) UpdateTranslation();
    }

    LumoLocalization& localization;

private:
    Subscription changes;
};

/// The text of a label.
///
///     AddLabel(panel, "").object.Add<LumoLocalizedText>("Lobby/KeysLeft", TokenParameters{{"count", "3"}});
class LumoLocalizedText final : public LumoLocalizedBehaviour {
public:
    explicit LumoLocalizedText(std::string name, TokenParameters values = {}, std::string fallback = {});

    /// Whatever the values hold, a player's name included, is shown as it stands.
    void SetTranslation(std::string name, TokenParameters values = {});

private:
    void UpdateTranslation() override;

    std::string translationName;
    TokenParameters tokens;
    std::string fallbackText;
};

/// The options of a dropdown, each by an id of its own.
class LumoLocalizedDropdown final : public LumoLocalizedBehaviour {
public:
    explicit LumoLocalizedDropdown(std::vector<std::string> names) : translationNames(std::move(names)) {}

private:
    void UpdateTranslation() override;

    std::vector<std::string> translationNames;
};

/// The picture of an image or of a sprite in the world.
class LumoLocalizedSprite final : public LumoLocalizedBehaviour {
public:
    explicit LumoLocalizedSprite(std::string name) : translationName(std::move(name)) {}

private:
    void UpdateTranslation() override;

    std::string translationName;
};

}  // namespace zandrel
