#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "schema/Types.h"

namespace zandrel {

class Animator;
class FigureImage;

/// A guardian on a screen of the lobby, who stands still when the player has switched such movements off.
class AddressableCharacterAnimation final : public ClientManagerBehaviour {
public:
    void Show(ObjectType character, int skinId);
    void SetAnimationPaused(bool paused);

    void OnCreated() override;

private:
    void MoveOrStand();

    FigureImage* figure = nullptr;
    Animator* animator = nullptr;
    bool isPaused = false;
    Subscription features;
};

}  // namespace zandrel
