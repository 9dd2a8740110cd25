#pragma once

// The enumerations that everybody uses, by short names: ObjectType::WALL. They are open: a number without a name can
// come from a file or the network, so no array is indexed by one without a check, and every switch has a default.

#include "AbilityType.pb.h"
#include "AttackMode.pb.h"
#include "MetaID.pb.h"
#include "NetworkGameMode.pb.h"
#include "NetworkGameState.pb.h"
#include "ObjectType.pb.h"
#include "RarityType.pb.h"
#include "Statistics.pb.h"
#include "StatusEffectType.pb.h"

namespace zandrel {

using AbilityType = ::AbilityType::AbilityType;
using AttackMode = ::AttackMode::AttackMode;
using MetaID = ::MetaID::MetaID;
using NetworkGameMode = ::NetworkGameMode::NetworkGameMode;
using NetworkGameState = ::NetworkGameState::NetworkGameState;
using ObjectType = ::ObjectType::ObjectType;
using RarityType = ::RarityType::RarityType;
using StatisticType = ::Statistics::StatisticType;
using StatusEffectType = ::StatusEffectType::StatusEffectType;

}  // namespace zandrel
