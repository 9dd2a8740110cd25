#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "engine/animation/Tween.h"

namespace zandrel {

class BasicButton;
class Image;
class LumoLocalizedText;

/// The button that begins a match, or tells the team that the player is ready for one. Made beside a `BasicButton`.
class PlayReadyButton final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

private:
    void UpdatePlayButton();
    /// It glows while it should be pressed.
    void JuiceReady(bool glows);

    LumoLocalizedText* text = nullptr;
    Image* highlight = nullptr;
    Tween glow;
    double lastClick = -1;  // the second one of a double click would take the first back
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
