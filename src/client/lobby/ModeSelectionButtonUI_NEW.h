#pragma once

#include <array>
#include <functional>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class Image;
class QuestsButton;
class Text;

/// What is played next: the mode with the size of a team, or the stage of a defense.
class ModeSelectionButtonUI_NEW final : public ClientManagerBehaviour {
public:
    explicit ModeSelectionButtonUI_NEW(std::function<void()> onClicked);

    void OnCreated() override;
    void OnEnabled() override { Refresh(); }

private:
    void Refresh();

    Image* modeIcon;
    Text* modeText;
    Text* stageNameText;
    std::array<SceneObject*, 5> teammates{};  // one is seen for each member of a team
    QuestsButton* questButton;
    Subscription choices;
    Subscription languages;
    Subscription sizes;
};

}  // namespace zandrel
