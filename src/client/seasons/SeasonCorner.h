#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

class AddressableImage;

/// At home: how far the player is in the season and on the medal road. Both lead there.
class SeasonCorner final : public ClientManagerBehaviour {
public:
    SeasonCorner();
    void OnCreated() override;

private:
    SceneObject& AddWayIn(const char* name, bool isUpper);
    /// A host may have one for the button of each season.
    void ShowGround() const;

    AddressableImage* ground = nullptr;
    Subscription days;
};

}  // namespace zandrel
