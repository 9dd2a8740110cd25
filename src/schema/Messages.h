#pragma once

// Names of the configuration's messages for headers that only refer to them. The full headers take long to compile.

namespace AbilityData {
class AbilityData;
}
namespace AbilityEffectData {
class AbilityEffectData;
class ApplyStatusEffectData;
class ChainLightningData;
class ChangeStatisticData;
class CompanionAttackData;
class CreateObjectData;
class DashAttackData;
class DealDamageData;
class MeleeAttackData;
class PhaseData;
class SetStatisticData;
class TriggerOnHitData;
}  // namespace AbilityEffectData
namespace AbilityTargetData {
class AbilityTargetData;
}
namespace ComponentData {
class BulletComponent;
class ComponentData;
class GameModeComponentData;
class GameModeComponentData_GameModeState;
class PhysicsComponentData;
}  // namespace ComponentData
namespace ConfigData {
class ConfigData;
class GameModeData;
}  // namespace ConfigData
namespace Configuration {
class Configuration;
}
namespace EventData {
class EventData;
}
namespace FlagData {
class FlagData;
}
namespace GameStateData {
class GameStateData;
}
namespace GlobalData {
class RewardedAdValues;
}
namespace MapSetData {
class MapSetData;
}
namespace ObjectData {
class ObjectData;
}
namespace ProgressionEvents {
class ProgressionEventData;
class ProgressionNode;
}  // namespace ProgressionEvents
namespace QuestData {
class QuestData;
class QuestGroup;
}  // namespace QuestData
namespace ServerResponses {
class ServerResponses;
}
namespace Shop {
class ShopCategoryData;
class ShopItemData;
class TradeItem;
}  // namespace Shop
namespace UserState {
class UserState;
}
