#pragma once

#include "Configuration.pb.h"

#include "schema/Types.h"

namespace zandrel {

/// A shooting, a striking and a dashing guardian, others like the first for bots, some creatures, and the things they
/// build, break, gather and pick up: enough to play every mode. A test changes its copy before a match begins.
::Configuration::Configuration SmallConfiguration();

/// The definitions in a configuration, to be changed; throw when there is none.
::ObjectData::ObjectData& DefinitionOf(::Configuration::Configuration& configuration, ObjectType type);
::AbilityData::AbilityData& DefinitionOf(::Configuration::Configuration& configuration, AbilityType type);
/// Throws when the object has no such start statistic.
void SetStartStatistic(::ObjectData::ObjectData& definition, StatisticType statistic, float value);

/// Adds further kinds; the JSON is that of an `ObjectData` or `AbilityData`.
void AddObject(::Configuration::Configuration& configuration, const char* json);
void AddAbility(::Configuration::Configuration& configuration, const char* json);
/// A further kind that is like the model, to be changed.
::ObjectData::ObjectData& AddLike(::Configuration::Configuration& configuration, ObjectType model, ObjectType type);

}  // namespace zandrel
