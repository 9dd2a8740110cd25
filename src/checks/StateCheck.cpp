/*
 * Checks the object of one match state against the rules for that state. Check begins with what
 * holds for all of them, then picks the rules for waiting, playing or the ending screen; other
 * states get the common part alone. Conditions go through Need, which reports a failed one under
 * the path given at construction. The view and the object are kept as references, so both have to
 * outlive the check.
 */
#include "checks/StateCheck.h"

#include "ObjectData.pb.h"

#include "checks/ConfigurationView.h"
#include "core/Format.h"
#include "rules/match/ModeRules.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

using Component = ::ComponentData::ComponentData;

/// The first component of the kind; one without a kind when there is none.
const Component& Find(const ::ObjectData::ObjectData& object, int kind) {
    for (const auto& component : object.components()) {
        if (component.componentData_case() == kind) return component;
    }
    // The default instance lives as long as the program, so the reference stays valid and callers
    // can read on without a test for null.
    return Component::default_instance();
}

}  // namespace

// The rule is worded as what should be true, to follow the name of the state and the type of its
// object in the message.
void StateCheck::Need(bool isKept, const std::string& rule) const {
    if (!isKept) view.Broken(path, Declared(gameState) + " (" + Declared(object.objecttype()) + ") " + rule);
}

void StateCheck::Check() const {
    Need(object.isgamemode() && object.has_gamestatedata(), "has isGameMode and gameStateData");
    switch (gameState) {
        case NetworkGameState::WAITING_FOR_PLAYERS:
            return CheckWaiting();
        case NetworkGameState::PLAYING:
            return CheckPlaying();
        case NetworkGameState::ENDING_SCREEN:
            return CheckTimer(NetworkGameState::SHUTDOWN, 30);
        default:
            return;
    }
}

void StateCheck::CheckTimer(NetworkGameState next, float seconds) const {
    // A missing timer is read as a default message, so it is reported by its values and not as
    // missing.
    const auto& timer = Find(object, Component::kTimerEndConditionComponent).timerendconditioncomponent();
    Need(timer.nextgamestate() == next, "has a timerEndConditionComponent that leads to " + Declared(next));
    // Compared exactly: where 30 is asked for, 29.9 is reported as well.
    Need(timer.seconds() == seconds, Format("lasts {0} seconds, since the game tells players so", seconds));
}

void StateCheck::CheckWaiting() const {
    // The waiting time depends on the room mode, while the ending screen has a fixed length.
    CheckTimer(NetworkGameState::PLAYING, RulesOf(gameMode).waitingSeconds);
    const auto& timer = Find(object, Component::kTimerEndConditionComponent).timerendconditioncomponent();
    Need(timer.disableonprivategame(), "has a timer with disableOnPrivateGame: there the creator starts the match");
    const auto& start = Find(object, Component::kPlayerSetEndConditionComponent).playersetendconditioncomponent();
    Need(start.nextgamestate() == NetworkGameState::PLAYING, "has a playerSetEndConditionComponent for PLAYING");
    Need(Find(object, Component::kSpawnPlayersComponent).has_spawnplayerscomponent(), "has a spawnPlayersComponent");
    const auto& rules = object.gamestatedata();
    Need(!rules.iswaitinggame() || rules.serversidecontrolledrespawn(),
         "is a waiting game and has serverSideControlledRespawn, or the dead stay dead until the match starts");
}

void StateCheck::CheckPlaying() const {
    // When Find has no match it returns a component with no kind set, for which the has_ question
    // is false. That makes this a test for presence, as in the two below.
    Need(Find(object, Component::kRoyaleEndConditionComponent).has_royaleendconditioncomponent(),
         "has a royaleEndConditionComponent");
    Need(Find(object, Component::kSpawnPlayersComponent).has_spawnplayerscomponent(), "has a spawnPlayersComponent");
    Need(Find(object, Component::kPoisonCloudManagerComponent).has_poisoncloudmanagercomponent(),
         "has a poisonCloudManagerComponent, or its zone never shrinks");
    const auto& rules = object.gamestatedata();
    Need(rules.shouldplayersbekilled(), "has shouldPlayersBeKilled");
    Need(rules.shouldscoresbeplayerrankondeath(), "has shouldScoresBePlayerRankOnDeath");
    Need(rules.shouldsendplayermatchresult(), "has shouldSendPlayerMatchResult");
}

}  // namespace zandrel
