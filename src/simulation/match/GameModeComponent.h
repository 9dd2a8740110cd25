#pragma once

#include <memory>

#include "schema/Messages.h"
#include "simulation/match/IRoomMode.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

/// A mode whose phases are configured. For each phase an object stands in the scene, whose components run the phase
/// and ask for the next one.
class GameModeComponent : public IOComponent, public IRoomMode {
public:
    void UseComponentData(const ::ComponentData::ComponentData& data) override;
    void OnAddedToScene() override;
    void OnRemovedFromScene() override;

    zandrel::NetworkGameMode NetworkGameMode() const override;
    void SetGameModeState(NetworkGameState state, int numPlayersForStateChange) override;
    ZandrelObject* GetStateObject() const override { return stateObject; }

private:
    void CreateGameMode(ObjectType type, std::shared_ptr<const ::ObjectData::ObjectData> definition);
    void DestroyGameMode();

    /// Part of the configuration, which outlives the match.
    const ::ComponentData::GameModeComponentData* configured = nullptr;
    /// Kept while its object lives, since components refer to their definitions.
    std::shared_ptr<const ::ObjectData::ObjectData> stateDefinition;
    ZandrelObject* stateObject = nullptr;
};

}  // namespace zandrel
