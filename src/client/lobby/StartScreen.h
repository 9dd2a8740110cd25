#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class Text;
enum class UIState;

/// What the player sees outside of a match: a button to play, the way into a match, and how the last one ended. Who is
/// out of a match finds the way back here.
class StartScreen final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

private:
    void Play();
    void Show(UIState state);
    const char* Hint(UIState state) const;

    SceneObject* panel = nullptr;
    SceneObject* playButton = nullptr;
    Text* title = nullptr;
    Text* line = nullptr;
    Subscription stateChanges;
};

}  // namespace zandrel
