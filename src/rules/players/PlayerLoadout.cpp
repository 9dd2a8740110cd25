#include "rules/players/PlayerLoadout.h"

#include <fmt/format.h>

#include "protocol/PlayerProperties.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

/// 0 for a key that is absent.
int Get(const std::map<std::string, int>& values, const char* key) {
    const auto found = values.find(key);
    return found == values.end() ? 0 : found->second;
}

}  // namespace

PlayerLoadout PlayerLoadout::FromPlayerProperties(const PlayerProperties& properties) {
    return {properties.desiredPlayerType, properties.desiredAbilityType, properties.desiredPlayerSkin,
            properties.selectedTombstone};
}

PlayerLoadout PlayerLoadout::FromGSMemberInformation(const std::map<std::string, int>& memberInformation) {
    return {static_cast<ObjectType>(Get(memberInformation, "selectedCharacter")),
            static_cast<AbilityType>(Get(memberInformation, "selectedAbility")),
            Get(memberInformation, "characterSkin"), MetaID::UNINITIALIZED};
}

void PlayerLoadout::ExportToPlayerProperties(PlayerProperties& properties) const {
    properties.desiredAbilityType = selectedAbility;
    properties.desiredPlayerType = selectedCharacter;
    properties.desiredPlayerSkin = static_cast<std::uint8_t>(skinId);
    properties.selectedTombstone = selectedTombstone;
}

std::string PlayerLoadout::ToString() const {
    return fmt::format("(PlayerLoadout selectedCharacter={0} skinId={1} selectedAbility={2})",
                       NameOf(selectedCharacter), skinId, NameOf(selectedAbility));
}

}  // namespace zandrel
