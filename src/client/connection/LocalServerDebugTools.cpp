/*
 * Draws what a match on this machine reports into the world, for developers. ShowBots switches the
 * reports on, and each one then updates the bot's overhead panel and a label and mark at its
 * destination. The danger values of the last spawn search are separate labels, written once on
 * request. Both kinds are removed when the game leaves an offline match. OnCreated has to run
 * first, as it makes the canvas that all labels hang on.
 */
#include "client/connection/LocalServerDebugTools.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/connection/LocalServerManager.h"
#include "client/developer/AIDebugDestination.h"
#include "client/developer/PlayerVariables.h"
#include "client/hud/MovingObjectUI.h"
#include "client/hud/OverheadPanels.h"
#include "core/Format.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "hosting/HostedMatch.h"

namespace zandrel {

namespace {

constexpr float TEXT_UNITS_PER_CELL = 60;
constexpr float TEXT_SIZE = 16;

}  // namespace

void LocalServerDebugTools::OnCreated() {
    auto& canvas = object.Child("DebugTexts").Add<Canvas>(Canvas::Place::WORLD);
    canvas.catchesPointer = false;
    canvas.SetLayer("Interface");
    canvas.SetOrder(-1);  // below the screens
    // Sizes on this canvas are in sixtieths of a cell, so text of size 16 is about 0.27 cells
    // high.
    canvas.transform.SetLocalScale(1 / TEXT_UNITS_PER_CELL);
    subscriptions.push_back(gameManager.localServerManager->BotReported.Subscribe(
        [this](const ZandrelServerHostInterface::AIDebugInformation& information) {
            SetAIDebugInformation(information);
        }));
    subscriptions.push_back(gameManager.GameStateChangedEvent.Subscribe([this](GameState state) {
        if (IsOfflineMatch(state)) return;
        ClearAIDebugInformation();
        ClearSpawnValues();
    }));
}

void LocalServerDebugTools::OnDestroyed() {
    // The match may outlive this object, so its reports are switched off as well as the marks
    // removed.
    ShowBots(false);
}

Text& LocalServerDebugTools::Write(const std::string& words, KessVec2 position) {
    Text& text = AddLabel(*object.FindChild("DebugTexts"), words, TEXT_SIZE);
    text.object.transform.SetPosition({position.x, position.y});
    return text;
}

void LocalServerDebugTools::ShowBots(bool shown) {
    gameManager.localServerManager->Match().SetBotsReport(shown);
    // No further report would move the marks, so they would stay where they last stood.
    if (!shown) ClearAIDebugInformation();
}

void LocalServerDebugTools::SetAIDebugInformation(const ZandrelServerHostInterface::AIDebugInformation& information) {
    const int id = information.aiPlayerID;
    const std::string name = Format("Bot:{0}", id);
    if (MovingObjectUI* panel = gameManager.overheadPanels->FindPanel(id)) {
        panel->SetPlayerNameText(name);
        panel->SetAIDebugText(information.currentState);
    }
    Destination& destination = destinations[id];
    // The map makes an empty entry at a bot's first report. Its label and mark are created then,
    // and later reports just move them.
    if (!destination.name) {
        destination = {&Write("", {}), &object.Child("Destination").Add<AIDebugDestination>()};
        destination.name->color = PlayerVariables::GetColor(id);
    }
    const Vector2 place{information.destination.x, information.destination.y};
    // A negative ID means no target: bot 3 reads "Bot:3", and "Bot:3 > 5" when it is after 5.
    destination.name->SetText(information.targetID < 0 ? name : Format("{0} > {1}", name, information.targetID));
    destination.name->object.transform.SetPosition(place);
    // The target may be unknown to the client, in which case the mark gets a null object.
    const Ref<SceneObject>* target = gameManager.allGameObjects.Find(information.targetID);
    destination.mark->SetAIDebugInformation(gameManager.GetPlayer(id), id, information.currentState, place,
                                            information.targetID, target ? target->Get() : nullptr);
}

void LocalServerDebugTools::ClearAIDebugInformation() {
    // The map is emptied before anything is destroyed, so a later report makes new objects and
    // does not touch the pointers to the old ones.
    for (const auto& [id, destination] : std::exchange(destinations, {})) {
        destination.name->object.Destroy();
        destination.mark->object.Destroy();
    }
}

void LocalServerDebugTools::ClearSpawnValues() {
    for (const Text* text : std::exchange(spawnValues, {}))
        text->object.Destroy();
}

void LocalServerDebugTools::ShowLastPlayerSpawnValues() {
    // The labels belong to one search and do not follow later ones, so the old set goes before the
    // new one is written.
    ClearSpawnValues();
    for (const HostedMatch::SearchedCell& cell : gameManager.localServerManager->Match().LastSpawnSearch())
        spawnValues.push_back(&Write(std::to_string(cell.danger), cell.position));
}

}  // namespace zandrel
