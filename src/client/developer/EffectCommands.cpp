// What is seen to happen without having happened.

#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/developer/CommandTable.h"
#include "client/developer/DebugCommands.h"
#include "client/effects/PolishManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/player/PlayerHandler.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

// The player is looked up when the command runs, since there may be none by then; the effect is
// drawn at their place and nobody is hurt by this call.
void ShowDeath(const GameManager& hub) {
    const PlayerHandler* player = hub.localPlayer;
    if (!player) return;
    const MetaID tombstone = hub.metagameManager->GetSelectedTombstoneForPlayer(player->ServerObjectID());
    hub.polishManager->SpawnDeathEffect(player->transform.Position(), tombstone, true, true);
}

/// A crystal of the defense falls to dust, somewhere in the middle of the map.
void BreakCrystal(const GameManager& hub) {
    constexpr float RADIUS = 5;
    Vector2 place;
    // Draws from the square around the origin until the point lies within the circle, which
    // spreads the places evenly over it. (4, 4) has a length of about 5.66 and is drawn again, (3,
    // 4) has exactly 5 and stays. Nearly four draws in five succeed.
    do {
        place.x = hub.scene.random.Float(-RADIUS, RADIUS);
        place.y = hub.scene.random.Float(-RADIUS, RADIUS);
    } while (place.Length() > RADIUS);
    hub.polishManager->SpawnBuildingDust(place);
}

}  // namespace

void DebugCommands::AddEffectCommands(CommandTable& commands) {
    // The actions keep references to these two, not copies, so both must outlive the table. The
    // camera manager must exist before this method is called.
    GameManager& hub = gameManager;
    ClientCameraManager& camera = *hub.cameraManager;
    commands.Add("SpawnDeathEffectForLocalPlayer", {}, "Your end, with your tombstone.", [&hub] { ShowDeath(hub); });
    commands.Add("TriggerWinAnimation", {}, "Your triumph.", [&hub] {
        if (hub.localPlayer) hub.localPlayer->PlayWinAnimation();
    });
    commands.Add("StopCameraShaking", {}, "Holds the camera still.", [&camera] { camera.StopShaking(); });
    commands.Add("ShakeCamera", {"strength", "duration", "vibrato", "randomness", "fadeOut"}, "Shakes the camera.",
                 [&camera](float strength, float seconds, int vibrato, float randomness, bool fadesOut) {
                     // The values fill the fields by position, so their order here has to follow
                     // the order of the declaration.
                     camera.Shake({strength, seconds, vibrato, randomness, fadesOut});
                 });
    // Settings not named in the braces keep the defaults of their type.
    commands.Add("ShakeCameraDelayed", {}, "Shakes the camera after three seconds.",
                 [&camera] { camera.Shake({.strength = 0.1F, .seconds = 0.5F, .vibrato = 30, .delay = 3}); });
    commands.Add("SetKickbackParams", {"strength", "duration", "vibrato"}, "How blows throw the camera back.",
                 [&camera](float strength, float seconds, int vibrato) {
                     camera.kickback = {strength, seconds, vibrato};
                 });
    commands.Add("TestCrystal", {}, "A crystal breaks.", [&hub] { BreakCrystal(hub); });
    // The flag is copied into the action, because the names of the loop are gone by the time
    // somebody runs the command.
    for (const auto& [name, isJoining] : {std::pair("TestJoinMsg", true), std::pair("TestLeftMsg", false)}) {
        commands.Add(name, {}, "Somebody comes into the match, or leaves it.", [&hub, isJoining = isJoining] {
            constexpr int NOBODY = 100;
            hub.PlayerConnectionEvent.Raise(NOBODY, "Somebody", isJoining);
        });
    }
}

}  // namespace zandrel
