/*
 * Starts a client with a match of its own over a line of chosen quality, and gives tests short
 * ways to press keys, run frames and read what is shown. Keys are only queued as input events, so
 * they need a frame to take effect.
 */
#pragma once

#include "client/TestClient.h"
#include "client/connection/LocalServerManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/player/MovementPrediction.h"
#include "client/player/PlayerHandler.h"
#include "hosting/HostedMatch.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

/// Somebody who plays a match on this machine, in the waiting area, where everybody fights everybody.
struct PlayingClient : TestClient {
    static constexpr double FRAME = 1.0 / 60;

    struct Line {
        double delay = 0;  // one way
        double jitter = 0;
        float loss = 0;
    };
    PlayingClient(ObjectType guardian, const Line& quality) {
        hub->desiredPlayerType = guardian;
        // The wait, the guardian and the line are set before Play, so that they hold from the
        // start of the match.
        hub->localServerManager->Match().SetLongestWait(60);
        SimulatedLine& line = hub->localServerManager->line;
        line.delay = quality.delay;
        line.jitter = quality.jitter;
        line.loss = quality.loss;
        // An exception, because the fatal assertions of GoogleTest cannot be used in a
        // constructor.
        if (!Play(NetworkRoomMode::RVB)) throw std::runtime_error("No match: " + logger.Text());
        player = hub->localPlayer;
        Run(1);
    }

    void Press(Key key) { scene.input.Add({.kind = InputEvent::Kind::KEY_DOWN, .key = key}); }
    void LetGo(Key key) { scene.input.Add({.kind = InputEvent::Kind::KEY_UP, .key = key}); }
    void Frame() { Frames(1, FRAME); }

    bool IsAlive() const { return player->sharedPlayerComponent->playerState == PlayerState::ALIVE; }
    Vector2 Seen() const { return player->PositionHandler().ShownPosition(); }
    const MovementPrediction& Prediction() const { return *player->PositionHandler().Prediction(); }

    // Belongs to the match: a test that leaves it and joins another has to set this again.
    PlayerHandler* player = nullptr;
};

}  // namespace zandrel
