#pragma once

#include <string>

#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

class ConfigurationView;

/// The rules of one match state of a room mode. Its object is looked at as the mode will have it, with the changes that
/// the mode makes.
class StateCheck {
public:
    /// The path is that of the state's entry in the mode.
    StateCheck(const ConfigurationView& configuration, std::string entryPath, NetworkGameMode mode,
               NetworkGameState state, const ::ObjectData::ObjectData& stateObject)
        : view(configuration), path(std::move(entryPath)), gameMode(mode), gameState(state), object(stateObject) {}

    void Check() const;

private:
    void CheckWaiting() const;
    void CheckPlaying() const;
    void CheckTimer(NetworkGameState next, float seconds) const;

    /// Reports the rule, with the state's name in front, unless it is kept.
    void Need(bool isKept, const std::string& rule) const;

    const ConfigurationView& view;
    std::string path;
    NetworkGameMode gameMode;
    NetworkGameState gameState;
    const ::ObjectData::ObjectData& object;
};

}  // namespace zandrel
