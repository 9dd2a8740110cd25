// What is drawn and written on the screen: for finding out what costs time, and for films.

#include <iterator>
#include <vector>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PerformanceManager.h"
#include "client/app/ScreenManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/arena/ClientLightingManager.h"
#include "client/arena/ClientMapPoisonManager.h"
#include "client/arena/TerrainManager.h"
#include "client/arena/TileMapManager.h"
#include "client/developer/ClientDebugManager.h"
#include "client/developer/CommandTable.h"
#include "client/developer/DebugCommands.h"
#include "client/developer/DeveloperOverlay.h"
#include "client/developer/DummyObject.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/MovingObjectUI.h"
#include "client/hud/OverheadPanels.h"
#include "client/hud/TactraInGameUI.h"
#include "client/map/MinimapManager.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ParentTransformType.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/UIManager.h"
#include "engine/draw/FrameRate.h"
#include "engine/scene/Scene.h"
#include "engine/text/Fonts.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ElementGroup.h"

namespace zandrel {

namespace {

enum class UIVisibilityMode { Default, HideAll, DpadsAndAbilitiesOnly, AbilitiesOnly };

/// Hides all pictures below some objects, and shows the same ones again.
class PictureSwitch {
public:
    // A call either shows or hides, and the list itself is the state: if it holds anything, the
    // pictures are hidden and this call brings them back. If nothing was found to hide, the list
    // stays empty and the next call searches again.
    void Toggle(const std::vector<SceneObject*>& roots) {
        // Objects may have been destroyed while they were hidden; their references are empty by
        // now and are skipped.
        for (const Ref<Drawable>& each : hidden) {
            if (each) each->SetEnabled(true);
        }
        // Clears even if none of the pictures is left, so that the next call hides again.
        if (!hidden.empty()) return hidden.clear();
        for (const SceneObject* root : roots) {
            root->ForEachBelow<Drawable>(SceneObject::Finding::ACTIVE, [this](Drawable& picture) {
                // Pictures that were already off are not remembered, or showing the rest would
                // switch them on as well.
                if (picture.IsEnabled()) hidden.emplace_back(&picture);
            });
        }
        for (const Ref<Drawable>& each : hidden)
            each->SetEnabled(false);
    }

private:
    std::vector<Ref<Drawable>> hidden;
};

std::vector<SceneObject*> ParentsOfObjects(GameManager& hub) {
    constexpr int NUM_KINDS = 12;
    std::vector<SceneObject*> parents;
    // Casts 0 to 11 to kinds, so NUM_KINDS has to keep step with the values of
    // ParentTransformType.
    for (int kind = 0; kind < NUM_KINDS; ++kind)
        parents.push_back(&hub.ParentOf(static_cast<ParentTransformType>(kind)));
    return parents;
}

void ToggleComponent(Component& component) {
    component.SetEnabled(!component.IsEnabled());
}

/// Unlike an inactive one, an unseen part goes on.
void ToggleSeen(SceneObject& part) {
    auto* group = part.Find<ElementGroup>();
    if (!group) group = &part.Add<ElementGroup>();
    // The earlier value is not kept: a part at 0.5 goes to 0 and comes back at 1.
    group->alpha = group->alpha > 0 ? 0 : 1;
}

void ToggleDummyObject(GameManager& hub) {
    auto* dummy = hub.object.FindBelow<DummyObject>();
    // Whether a dummy exists is the state, so no flag is needed. The cast gives both branches the
    // type void, which the conditional operator demands.
    dummy ? dummy->object.Destroy() : static_cast<void>(hub.object.Child(DummyObject::LOOK));
}

void ToggleAllFog(GameManager& hub) {
    ClientLightingManager& lighting = *hub.clientLightingManager;
    lighting.lightingEnabled = !lighting.lightingEnabled;
    // Clears what was drawn so far when lighting goes off. On the way back nothing is done here
    // beyond setting the flag.
    if (!lighting.lightingEnabled) lighting.ClearFog();
}

void ShowPoison(GameManager& hub, bool shown) {
    // ALL reaches inactive objects too, so their pictures have the right setting once they become
    // active. Pictures made after the command are not touched.
    hub.clientMapPoisonManager->object.ForEachBelow<Drawable>(
        SceneObject::Finding::ALL, [shown](Drawable& picture) { picture.SetEnabled(shown); });
}

void ToggleFrameRate(Scene& scene) {
    int& target = scene.System<FrameRate>().target;
    // Goes from 60 to 30, to unlimited and back to 60. Any other value also leads to 60.
    target = target == 60 ? 30 : target == 30 ? FrameRate::UNLIMITED : 60;
}

void TogglePlayerNames(GameManager& hub) {
    bool& isShown = hub.clientDebugManager->showPlayerNames;
    isShown = !isShown;
    for (const auto& [id, player] : hub.allPlayersObjectIds) {
        // Setting the same target again makes a panel take up the changed flag. Players without a
        // panel are passed over.
        if (MovingObjectUI* panel = hub.overheadPanels->FindPanel(id)) panel->SetTarget(*player);
    }
}

void SetUIVisibility(GameManager& hub, UIVisibilityMode mode) {
    const ClientDebugManager& debug = *hub.clientDebugManager;
    // Stands before the early return, so that HideAll hides the readings as well. Default brings
    // them back only where autoConnectDebug is set, the same condition as when the overlay is
    // created.
    debug.overlay->Show(mode == UIVisibilityMode::Default && debug.autoConnectDebug);
    hub.uiManager->object.Get<Canvas>().SetEnabled(mode != UIVisibilityMode::HideAll);
    // With the canvas off, the parts on it can stay as they are. Each of the other modes sets them
    // all anew, so it does not matter which mode came before.
    if (mode == UIVisibilityMode::HideAll) return;
    const bool isFilmed = mode != UIVisibilityMode::Default;
    hub.uiManager->inGameUIController->SetHiddenForRecording(isFilmed);
    isFilmed ? hub.minimapManager->HideMinimap() : hub.minimapManager->ShowMiniMap();
    // ALL finds the sticks even while they are inactive. Both filming modes hide the rest of the
    // interface and the minimap; they differ in this last switch alone.
    auto* sticks = hub.uiManager->Layer(ScreenLayer::HUD).FindBelow<TactraInGameUI>(SceneObject::Finding::ALL);
    sticks->SetAbilitiesOnlyMode(mode == UIVisibilityMode::AbilitiesOnly);
}

/// All texts are laid out anew.
void RefreshTexts(Scene& scene) {
    auto& fonts = scene.System<Fonts>();
    // Sets the culture that is already in use, for the sake of the new layout that follows. The
    // copy keeps the name independent of what Fonts holds while it is being set.
    fonts.SetCulture(std::string(fonts.Culture()));
}

}  // namespace

void DebugCommands::AddPerformanceCommands(CommandTable& commands) {
    GameManager& hub = gameManager;
    commands.Add("PerfToggleScreenUI", {}, "What lies over a match.",
                 [&hub] { ToggleSeen(hub.uiManager->inGameUIController->object); });
    commands.Add("PerfToggleWorldSpaceUI", {}, "What floats over heads.",
                 [&hub] { ToggleComponent(hub.overheadPanels->object.Get<Canvas>()); });
    commands.Add("PerfToggleFPSCanvas", {}, "Frames a second and the like, as with F10.",
                 [&hub] { hub.clientDebugManager->PerfToggleFPSCanvas(); });
    commands.Add("PerfToggleDummyObjects", {}, "Something that goes to and fro, evenly or not.",
                 [&hub] { ToggleDummyObject(hub); });
    // The switch lives inside the command and remembers between calls what it hid, hence mutable.
    // PerfToggleTileMaps has one of its own, so showing the ground does not bring back the
    // objects. The parents are gathered anew on each call.
    commands.Add("PerfToggleAllSceneObjects", {}, "Everybody and everything on the map.",
                 [&hub, pictures = PictureSwitch()]() mutable { pictures.Toggle(ParentsOfObjects(hub)); });
    commands.Add("PerfToggleLeaderboardUpdates", {}, "The list of who leads, and its news.",
                 [&hub] { hub.clientDebugManager->PerfToggleLeaderboardUpdates(); });
    commands.Add("PerfDisableSceneObjectGraphics", {}, "Hides what stands on the map, until the next match.", [&hub] {
        for (const auto& [id, object] : hub.allGameObjects) {
            // An entry may be null or have no graphics. Nothing here switches them on again, and
            // objects that join later are still drawn.
            if (auto* graphics = object ? object->Find<GraphicsHandler>() : nullptr) graphics->DisableGraphics();
        }
    });
    commands.Add("PerfToggleTileMaps", {}, "Ground, grass and roofs.",
                 [&hub, pictures = PictureSwitch()]() mutable { pictures.Toggle({&hub.tileMapManager->object}); });
    commands.Add("PerfToggleFog", {}, "Whether the player sees only so far.", [&hub] { ToggleAllFog(hub); });
    commands.Add("TogglePerformanceQuality", {}, "The next level of optional features, as with F9.",
                 [&hub] { hub.performanceManager->ToggleQualitySetting(); });
    commands.Add("LowMemoryEvent", {}, "As if the machine had no memory left.",
                 [&hub] { hub.performanceManager->OnLowMemory(); });
    commands.Add("ToggleFrameRate", {}, "60 frames a second, 30, or as many as there can be.",
                 [&hub] { ToggleFrameRate(hub.scene); });
    commands.Add("TogglePhotonStatsGUI", {}, "How the connection does.",
                 [&hub] { hub.clientDebugManager->overlay->ToggleConnection(); });
}

void DebugCommands::AddDisplayCommands(CommandTable& commands) {
    GameManager& hub = gameManager;
    // Shortens the many commands that take no arguments; those with arguments go to commands.Add
    // directly.
    const auto add = [&](const char* name, const char* help, auto action) { commands.Add(name, {}, help, action); };

    // For films
    commands.Add("SetWorldspaceUIVisibility", {"visible"}, "What floats over heads, and arrows at the edge.",
                 [&hub](bool visible) {
                     // This is the canvas that PerfToggleWorldSpaceUI flips, so each of the two
                     // commands changes what the other finds.
                     hub.overheadPanels->object.Get<Canvas>().SetEnabled(visible);
                     // Found by its name, so the child has to exist and be called exactly this
                     // when the command runs.
                     hub.object.FindChild("EdgeArrows")->SetActive(visible);
                 });
    commands.Add("SetUIVisibility", {"mode"}, "How much of the interface is seen.",
                 [&hub](UIVisibilityMode mode) { SetUIVisibility(hub, mode); });
    add("TogglePlayerNames", "Names over heads.", [&hub] { TogglePlayerNames(hub); });
    add("HideMinimap", "No map.", [&hub] { hub.minimapManager->HideMinimap(); });
    add("ShowMinimap", "The map again.", [&hub] { hub.minimapManager->ShowMiniMap(); });
    add("HidePoison", "The poison is not seen, but hurts.", [&hub] { ShowPoison(hub, false); });
    add("ShowPoison", "The poison is seen again.", [&hub] { ShowPoison(hub, true); });
    add("ToggleLoading", "The screen that waits for a match.", [&hub] {
        const bool isShown = hub.uiManager->overlayState == OverlayState::LOADING;
        // Any overlay other than LOADING is replaced by it, and the second call leads to NONE, not
        // back to the earlier overlay.
        hub.uiManager->ChangeOverlayState(isShown ? OverlayState::NONE : OverlayState::LOADING);
    });
    // The skin is read when the command runs, so after a change of terrain it has to be given
    // again.
    add("SetCameraBackgroundColor", "What lies around the map wears the colour of its land.",
        [&hub] { hub.cameraManager->SetBackgroundColorToMatchTerrainSkin(hub.terrainManager->currentTerrainSkin); });

    // How the game fits the screen
    ScreenManager& screen = *hub.screenManager;
    // Unlike the commands that go through hub, these hold the screen manager itself, as those
    // further down hold the debug manager. Both must exist before the commands are added and must
    // not be replaced afterwards.
    add("PrintScreenInformation", "How large the screen is, and how the interface fits it.",
        [&screen] { screen.PrintScreenInformation(); });
    commands.Add("SetZoomLevel", {"level"}, "Each step halves what is seen of the arena; negative ones double it.",
                 [&screen](int level) { screen.SetZoomLevel(level); });
    commands.Add("ChangePixelsMultiplierOffset", {"offset"}, "Cells grow by so many half steps.",
                 [&screen](int offset) { screen.ChangePixelsMultiplierOffset(offset); });

    // What goes on behind the pictures
    ClientDebugManager& debug = *hub.clientDebugManager;
    add("ToggleDebugShapes", "Lines around all bodies.", [&debug] { debug.ToggleDebugShapes(); });
    add("ToggleServerShapes", "What the bots of a match on this machine want.",
        [&debug] { debug.ToggleServerShapes(); });
    add("ToggleNetworkUpdateDebug", "Writes all updates into the log.",
        [&debug] { debug.debugNetworkUpdates = !debug.debugNetworkUpdates; });
    add("ToggleMultiplePCsDebug", "Pushes travel as movements of their own.",
        [&debug] { debug.debugSendMultiplePCs = !debug.debugSendMultiplePCs; });
    add("ToggleDebugPlayerNetworkGraphics", "Where players are by the server, and where they are shown.",
        [&debug] { debug.ToggleDebugPlayerNetworkGraphics(); });
    add("ToggleDebugLogs", "Does nothing.", [] {});

    // Texts
    auto& texts = hub.lumoLocalization;
    add("ToggleLocIds", "The ids of texts in their place.",
        [&texts] { texts.SetShowMissingLocIDs(!texts.ShowMissingLocIDs()); });
    // Sets the flag to the value it already has: what counts is the new lookup that comes with
    // setting it, while ids stay shown or hidden as before.
    add("LocUpdateTranslations", "Looks up all texts again.",
        [&texts] { texts.SetShowMissingLocIDs(texts.ShowMissingLocIDs()); });
    add("LocUpdateFontAsset", "Chooses the fonts of all texts again.", [&hub] { RefreshTexts(hub.scene); });
    add("LocRefreshText", "Lays out all texts again.", [&hub] { RefreshTexts(hub.scene); });
}

}  // namespace zandrel
