/*
 * Lays out two lists of readings in the upper right corner and keeps them up to date. OnCreated
 * builds both and must run before the other methods, which use its pointers unchecked. Some lines
 * are handed to FPSText, RTTDisplay and ServerDisplay; the others are written here, by OnFrame
 * from the managers' current values and by ShowMode when it is called. Each list is switched on
 * and off by itself, and OnFrame leaves the lines of a hidden one alone.
 */
#include "client/developer/DeveloperOverlay.h"

#include "client/app/GameManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/connection/GameServerManager.h"
#include "client/developer/ClientDebugManager.h"
#include "client/developer/CodeFont.h"
#include "client/developer/FPSText.h"
#include "client/developer/RTTDisplay.h"
#include "client/developer/ReadingColor.h"
#include "client/developer/ServerDisplay.h"
#include "core/Format.h"
#include "core/KindTable.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr float LINE_HEIGHT = 25;
constexpr float MARGIN = 7;
// The console panel is 348 high, so the lists start 14 below it. A taller console needs a larger
// value here.
constexpr float BELOW_CONSOLE = 362;
constexpr float EDGE = 16;
constexpr float WIDTH = 244;

}  // namespace

void DeveloperOverlay::OnCreated() {
    ClientDebugManager& debug = *gameManager.clientDebugManager;
    // The number must match the AddLine calls for this list, because the height of the background
    // is worked out from it and does not grow with the lines.
    panel = &AddPanel(6, EDGE);
    auto& average = panel->Add<FPSText>();
    average.showLowestOverInterval = false;
    average.fpsText = &AddLine(*panel, "frames/s");
    // A second FPSText on the same object, which keeps its default for showLowestOverInterval,
    // while the one above has it switched off to show the average.
    panel->Add<FPSText>().fpsText = &AddLine(*panel, "slowest");
    debug.rttDisplay.rttText = &AddLine(*panel, "round trip ms");
    updates = &AddLine(*panel, "updates/s");
    panel->Add<ServerDisplay>().serverTextField = &AddLine(*panel, "server");
    modeText = &AddLine(*panel, "mode");
    panel->SetActive(debug.autoConnectDebug);

    // 16 + 244 + 7 = 267 from the right edge, which puts this list to the left of the first with a
    // gap of 7.
    connection = &AddPanel(4, EDGE + WIDTH + MARGIN);
    room = &AddLine(*connection, "room");
    serverTime = &AddLine(*connection, "server time");
    clockError = &AddLine(*connection, "clock off by ms");
    confirmed = &AddLine(*connection, "last event");
    connection->SetActive(false);
}

SceneObject& DeveloperOverlay::AddPanel(int numLines, float right) {
    SceneObject& list = object.Child("Readings");
    list.Rect().SetAnchors({1, 1});
    list.Rect().SetPivot({1, 1});
    // Six lines need 6 * 25 + 2 * 7 = 164.
    list.Rect().SetSize({WIDTH, static_cast<float>(numLines) * LINE_HEIGHT + 2 * MARGIN});
    list.Rect().SetAnchoredPosition({-right, -BELOW_CONSOLE});
    Image& back = list.Add<Image>();
    back.color = style::EDGE.WithAlpha(0.85F);
    // Otherwise the background would take clicks meant for what lies beneath it.
    back.catchesPointer = false;
    return list;
}

Text& DeveloperOverlay::AddLine(SceneObject& list, std::string_view name) {
    // The lines already there decide the place: the first starts at 7, the third at 57. Any other
    // direct child of the list would push later lines down.
    const float top = MARGIN + static_cast<float>(list.NumChildren()) * LINE_HEIGHT;
    SceneObject& line = list.Child("Line");
    line.Rect().SetAnchors({0, 1}, {1, 1});
    line.Rect().SetOffsetMin({12, -top - LINE_HEIGHT});
    line.Rect().SetOffsetMax({-12, -top});
    // Name and reading are two texts over the same line, one at each end. The caller gets the
    // reading alone, so the name stays as it is.
    AddCode(line, name, style::SMALL_SIZE).color = style::FAINT_TEXT;
    Text& reading = AddCode(line, "", style::SMALL_SIZE);
    reading.style.align = TextAlign::RIGHT;
    return reading;
}

void DeveloperOverlay::ShowMode(NetworkGameMode mode) {
    static constexpr KindRow<NetworkGameMode, std::string_view> ROWS[] = {
        {NetworkGameMode::UNINITIALIZED, "UNIN"},      {NetworkGameMode::ENDLESS_MODE, "ENDL"},
        {NetworkGameMode::ROUND_GOLD_STEALING, "RGS"}, {NetworkGameMode::RED_VS_BLUE_MODE, "RvB"},
        {NetworkGameMode::ROYALE_MODE, "ROYL"},        {NetworkGameMode::ROYALE_TRAINING, "R_TR"},
        {NetworkGameMode::WAITING_GOLD, "WGOL"},       {NetworkGameMode::WAITING_KILLS, "WKIL"},
        {NetworkGameMode::HOLD_THE_GOLD, "GOLD"},      {NetworkGameMode::DEFENSE, "DFNS"},
        {NetworkGameMode::TUTORIAL, "TTRL"},           {NetworkGameMode::WAITING_RVB, "WRVB"}};
    static constexpr KindTable<ROWS> SHORT_NAMES;
    const std::string_view name = SHORT_NAMES[mode];
    // A mode without a row above yields an empty short name and is shown by its full one instead.
    modeText->SetText(name.empty() ? NameOf(mode) : std::string(name));
}

void DeveloperOverlay::Show(bool isShown) {
    panel->SetActive(isShown);
}

void DeveloperOverlay::Toggle() {
    Show(!panel->IsActive());
}

void DeveloperOverlay::ToggleConnection() {
    connection->SetActive(!connection->IsActive());
}

void DeveloperOverlay::OnFrame() {
    if (panel->IsActive()) {
        updates->SetText(std::to_string(gameManager.clientDebugManager->lastServerUpdateCount));
    }
    if (!connection->IsActive()) return;
    constexpr float MILLISECONDS = 1000;
    room->SetText(gameManager.gameServerManager->RoomID());
    serverTime->SetText(Format("{0:.1f}", gameManager.lastReceivedServerTime));
    // The difference is kept in seconds: 0.02 is shown as 20.
    clockError->SetText(Format("{0:.0f}", gameManager.smoothPredictionTimeDifference * MILLISECONDS));
    confirmed->SetText(std::to_string(gameManager.lastAcknowledgedServerToClientIndex));
}

}  // namespace zandrel
