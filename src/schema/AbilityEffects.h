#pragma once

#include <optional>
#include <variant>

#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

/// What can be asked about an effect of an ability before it is carried out. What stands empty it doesn't have.
struct AbilityEffectFacts {
    /// A number of the effect itself, or the start statistic of the created object that tells it.
    using Number = std::variant<float, StatisticType>;

    std::optional<ObjectType> created;
    std::optional<Number> range;   // cells
    std::optional<Number> angle;   // degrees
    std::optional<Number> radius;  // cells
    std::optional<Number> damage;
    bool endsAtTarget = false;  // where its user points, be it nearer than its range
};

AbilityEffectFacts FactsOf(const ::AbilityEffectData::AbilityEffectData& effect);

/// The blow that an ability strikes, be it only to set off another ability with it; none for all others.
const ::AbilityEffectData::MeleeAttackData* FindBlow(const ::AbilityData::AbilityData& ability);

}  // namespace zandrel
