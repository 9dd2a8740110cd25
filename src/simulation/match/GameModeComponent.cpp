/*
 * Runs a configured mode as a series of states, each of which is represented by an object in the
 * scene. Entering the scene registers the component as the room's mode and starts the first
 * configured state. After that SetGameModeState exchanges the state object and then switches the
 * whole room to the new state. Leaving the scene takes the current state object out as well.
 */
#include "simulation/match/GameModeComponent.h"

#include <algorithm>
#include <stdexcept>

#include "ComponentData.pb.h"
#include "ObjectData.pb.h"

#include "core/Format.h"
#include "protocol/events/CreateObjectEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void GameModeComponent::UseComponentData(const ::ComponentData::ComponentData& data) {
    // Points into data instead of copying it, so data must outlive this component.
    configured = &data.gamemodecomponent();
}

void GameModeComponent::OnAddedToScene() {
    IOComponent::OnAddedToScene();
    // A mode without states stays passive: it is not registered as the room's mode and gets no
    // state object.
    if (configured->gamemodestates().empty()) return;
    // The states ask their game manager for the mode, which learns of it only after the object is in the scene.
    Zandrel().roomMode = this;
    SetGameModeState(configured->gamemodestates(0).gamestate(), static_cast<int>(Zandrel().playerComponents.Size()));
}

void GameModeComponent::OnRemovedFromScene() {
    DestroyGameMode();
}

NetworkGameMode GameModeComponent::NetworkGameMode() const {
    return configured->gamemode();
}

void GameModeComponent::SetGameModeState(NetworkGameState state, int numPlayersForStateChange) {
    const auto& states = configured->gamemodestates();
    const auto entry =
        std::find_if(states.begin(), states.end(), [&](const auto& known) { return known.gamestate() == state; });
    if (entry == states.end()) {
        // Thrown before anything is changed, so an unknown state leaves the current state object
        // in place.
        throw std::invalid_argument(Format("Unknown GameModeState with gameMode: {0} gameState: {1}",
                                           NameOf(configured->gamemode()), NameOf(state)));
    }
    // The new object is in place before the room changes state, so code that runs during the
    // change already gets it from GetStateObject.
    CreateGameMode(entry->objecttype(), Shared().configurationManager->GetGameModeStateObjectData(*entry));
    Zandrel().ChangeGameModeAndGameStateImmediately(configured->gamemode(), state, numPlayersForStateChange, false);
}

void GameModeComponent::CreateGameMode(ObjectType type, std::shared_ptr<const ::ObjectData::ObjectData> definition) {
    DestroyGameMode();
    CreateObjectEvent event;
    event.serverObjectID = Zandrel().GetNewGameModeServerObjectID();
    event.objectType = type;
    event.teamID = SharedGameManager::NO_TEAM_ID;
    stateObject = Zandrel().objectManager->CreateGameObjectFromData(event.serverObjectID, type, event.teamID, {}, 0,
                                                                    event, nullptr, definition.get());
    if (!stateObject) throw std::runtime_error(Format("Could not create the state object {0}", NameOf(type)));
    // Replaces the old definition only now, after the old object has left the scene. Assigning it
    // earlier could free data that the old object's components still refer to.
    stateDefinition = std::move(definition);
    Zandrel().worldScene.Add(*stateObject);
}

void GameModeComponent::DestroyGameMode() {
    // The test allows a call without a state object, as happens before the first state.
    if (stateObject) Zandrel().worldScene.Remove(*stateObject);
    stateObject = nullptr;
}

}  // namespace zandrel
