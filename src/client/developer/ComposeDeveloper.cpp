/*
 * Gives the hub its ClientDebugManager, starts the count of server updates, and in developer mode
 * adds a screen with sign, overlay and console. The manager has to be made first, because
 * ComposeDeveloperTools dereferences it and stores the pointers to the tools in it. Without
 * developer mode those pointers are not set here.
 */
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/connection/LocalServerDebugTools.h"
#include "client/developer/AdminCommands.h"
#include "client/developer/ClientDebugManager.h"
#include "client/developer/DebugCommands.h"
#include "client/developer/DeveloperConsole.h"
#include "client/developer/DeveloperOverlay.h"
#include "client/developer/RTTDisplay.h"
#include "client/developer/ReadingColor.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr int IN_FRONT = 100;

/// Nobody shall take this game for one of a player's.
void AddSign(SceneObject& screen) {
    Text& sign = AddLabel(screen, "DEVELOPER", style::SMALL_SIZE);
    sign.color = POOR_READING;
    // The sign must not take the pointer from what lies under it.
    sign.catchesPointer = false;
    sign.rect.SetCorner({0, 0}, {26, 2});
}

void ComposeDeveloperTools(GameManager& hub, DeveloperMode& mode) {
    ClientDebugManager& debug = *hub.clientDebugManager;
    SceneObject& screen = hub.object.Child("Developer");
    auto& canvas = screen.Add<Canvas>();
    canvas.SetLayer("Interface");
    canvas.SetOrder(IN_FRONT);
    AddSign(screen);
    debug.localServerTools = &hub.object.Add<LocalServerDebugTools>();
    debug.overlay = &screen.Add<DeveloperOverlay>();
    auto& console = screen.Add<DeveloperConsole>(mode);
    // The console has to exist by now, since its table receives the commands. Both groups of
    // commands go into that one table, where adding a name twice throws.
    debug.debugCommands = hub.Make<DebugCommands>(hub, console.commands);
    hub.Make<AdminCommands>(hub, console.commands);
    // Stands after both groups, so that the number covers them all.
    hub.Log().Info("{0} commands. Type a part of a name, Tab completes it.", console.commands.Commands().size());
}

}  // namespace

void ComposeDeveloper(GameManager& hub) {
    hub.clientDebugManager = hub.Make<ClientDebugManager>(hub, hub.object.Child("RoundTrip").Add<RTTDisplay>());
    hub.clientDebugManager->StartDebugServerUpdatesRoutine();
    auto& mode = hub.developerMode;
    if (mode.isOn) ComposeDeveloperTools(hub, mode);
}

}  // namespace zandrel
