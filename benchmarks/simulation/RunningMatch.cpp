/*
 * Starts a simulated match, plays it into the fighting and keeps that one match for all callers of
 * Get.
 */
#include "RunningMatch.h"

#include "rules/match/SharedGameManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

namespace {

ZandrelManager& PlayUntilAllFight(SimulatedMatch& host) {
    constexpr int SECONDS_OF_PLAY = 20;
    host.Start();
    // Only seconds that end in PLAYING count towards the twenty; the loop also ends once
    // PlaySecond returns false.
    for (int seconds = 0; seconds < SECONDS_OF_PLAY && host.PlaySecond();)
        seconds += host.Match().sharedGameManager->currentGameState == NetworkGameState::PLAYING ? 1 : 0;
    return host.Match();
}

}  // namespace

RunningMatch::RunningMatch(const ResourceFolder& resources)
    : host(resources, {.numPlayers = 50, .seed = 3}), match(PlayUntilAllFight(host)) {}

RunningMatch& RunningMatch::Get() {
    static const ResourceFolder resources(ResourceFolder::BesideProgram());
    // Made after resources, and therefore destroyed before them.
    static RunningMatch running(resources);
    return running;
}

}  // namespace zandrel
