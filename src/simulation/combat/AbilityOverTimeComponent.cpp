/*
 * Uses one ability of its player again and again for as long as the CHARGING stopwatch stands at 1
 * or more. UseComponentData says which ability and makes a use due at once; FixedUpdate then
 * counts the frames between uses. When the charge ends, the player is gone or a use fails, the
 * component removes itself.
 */
#include "simulation/combat/AbilityOverTimeComponent.h"

#include "ComponentData.pb.h"

#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

// Also the start of a further charge, for which the component may still be there.
void AbilityOverTimeComponent::UseComponentData(const ::ComponentData::ComponentData& data) {
    abilityType = data.abilityovertimecomponent().abilitytype();
    framesTilActivation = 0;
}

void AbilityOverTimeComponent::FixedUpdate() {
    constexpr int FRAMES_BETWEEN_USES = 10;
    ZandrelObject& object = *gameObject;
    SharedAbilityHandler& numbers = *object.networkHandler->sharedAbilityHandler;
    // A missing stopwatch reads as -1 and ends the component like one below 1.
    if (numbers.GetStatisticValueIfExists(StatisticType::CHARGING, -1) < 1 || !object.player) {
        object.RemoveComponent<AbilityOverTimeComponent>();
        return;
    }
    // The count starts at 0, so the first call uses the ability; after that 10 calls are skipped
    // and the 11th uses it again.
    if (framesTilActivation-- > 0) return;
    framesTilActivation = FRAMES_BETWEEN_USES;
    if (abilityType == AbilityType::UNINITIALIZED) return;

    const KessVec2 position = object.transform.position;
    UseAbilityEvent event;
    event.serverObjectID = object.serverObjectID;
    event.abilityType = abilityType;
    event.action = AbilityAction::USE;
    event.metaLevel = static_cast<std::uint8_t>(object.networkHandler->GetMetaLevel());
    event.xStartPosition = position.x;
    event.yStartPosition = position.y;
    // A destination equal to the start would give no direction.
    event.xDestination = position.x + 0.1F;
    event.yDestination = position.y;
    constexpr auto SUCCESS = SharedAbilityHandler::UseAbilityReturnType::SUCCESS;
    const bool canGoOn =
        numbers.UseAbilityIfPossible(abilityType, false, false) == SUCCESS;  // as long as the mana lasts
    if (canGoOn && object.player->SpendAndUseAbility(event, false) == SUCCESS) {
        object.networkHandler->OverrideSendManaNextUpdate();
        return;
    }
    numbers.SetStatisticValue(StatisticType::CHARGING, 0);
    object.RemoveComponent<AbilityOverTimeComponent>();
}

}  // namespace zandrel
