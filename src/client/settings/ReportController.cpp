/*
 * Fills the report page with two lists side by side: the players met recently, each with a button
 * that opens the report dialog, and those who are muted. Both lists are destroyed and made again
 * from the current data when a mute changes or account details arrive, so a row does not update
 * itself. A mute button only writes to the muted players, and the lists follow through the signal.
 * Build has to run before the first Refresh, which writes into the columns that it makes.
 */
#include "client/settings/ReportController.h"

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/MutedPlayers.h"
#include "client/people/People.h"
#include "client/people/PlayerDisc.h"
#include "client/settings/ReportPlayerUI.h"
#include "client/settings/SettingsPages.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float ROW_HEIGHT = 60;
constexpr float BUTTON = 50;

// A width of 0 that may grow lets the two columns share the row evenly, however long the names in
// them are.
SceneObject& AddColumnTo(SceneObject& row) {
    SceneObject& column = row.Child("Column");
    column.Add<LayoutSize>(0, std::nullopt).widthGrowth = 1;
    column.Add<ColumnLayout>(8).align = LayoutAlign::FILL;
    return column;
}

Button& AddSquareButton(SceneObject& row, const char* icon, const Color& color) {
    SceneObject& button = row.Child("Square");
    button.Add<LayoutSize>(BUTTON, BUTTON);
    auto& ground = button.Add<Image>("interface/button");
    ground.color = color;
    ground.borderPixelsPerUnit = 1.2F;  // it is smaller than that border
    AddImage(button, "Icon", icon, {0.5F, 0.5F}, {0, 3}, {32, 32}).keepsAspect = true;
    return button.Add<Button>();
}

}  // namespace

void ReportController::OnCreated() {
    Build();
    // The callbacks hold `this`, so the subscriptions are kept in a member and end together with
    // the controller.
    news.push_back(gameManager.people->mutedPlayers->onUserMuteChanged.Subscribe([this] { Refresh(); }));
    news.push_back(
        gameManager.backendService->onAccountDetailsReceived.Subscribe([this](const DataWrapper&) { Refresh(); }));
    Refresh();
}

/// Others are muted on all machines of the player.
void ReportController::OnDisabled() {
    gameManager.backendService->SavePlayerDataIfNecessary();
}

void ReportController::Build() {
    object.Add<RowLayout>(style::MARGIN).align = LayoutAlign::START;
    SceneObject& met = AddColumnTo(object);
    AddPageHeading(met, "Settings/Report/LastMatch");
    // A column of its own inside the other, so that a refresh can destroy the rows and leave the
    // heading in place.
    reportPlayerList = &AddColumnTo(met);
    SceneObject& muted = AddColumnTo(object);
    AddPageHeading(muted, "Settings/Report/Muted");
    mutedPlayerList = &AddColumnTo(muted);
    AddPageHint(muted, "Settings/Report/MutedExplanation");
}

void ReportController::Refresh() {
    SetRecentPlayerNames();
    RefreshMutedPlayerList();
}

void ReportController::SetRecentPlayerNames() {
    reportPlayerList->DestroyChildren();
    bool isEmpty = true;
    for (const auto& [name, id] : gameManager.metagameManager->GetRecentlyMetPlayerNameList()) {
        if (Trim(name).empty()) Log().Error("Empty player name, playerId: {0}", id);
        // `isEmpty` is cleared only after this check, so a list with nothing but blank names and
        // the player's own entry still gets the hint.
        if (Trim(name).empty() || id == gameManager.backendService->GetPlayerID()) continue;
        isEmpty = false;
        SceneObject& row = AddPlayer(*reportPlayerList, name, id);
        Button& report = AddSquareButton(row, "icons/flag", style::BUTTON);
        // AddPlayer has made disc, name and mute button, at 0, 1 and 2, so this one would stand
        // last. At 2 it comes between the name and the mute button; another child in AddPlayer
        // would shift that number.
        report.object.SetSiblingIndex(2);
        report.Clicked.Add([&hub = gameManager, name = name] { ShowReportDialog(hub, name); });
    }
    if (isEmpty) AddPageHint(*reportPlayerList, "Settings/Report/NobodyMet");
}

void ReportController::RefreshMutedPlayerList() {
    mutedPlayerList->DestroyChildren();
    // Here the id comes before the name, the reverse of the recent players. Both are passed as
    // strings, so the compiler would not notice a swap.
    for (const auto& [id, name] : gameManager.backendService->userAccountData.GetMutedPlayers())
        AddPlayer(*mutedPlayerList, name, id);
}

/// A row with the button that mutes them, or hears them again.
SceneObject& ReportController::AddPlayer(SceneObject& list, const std::string& name, const std::string& id) const {
    MutedPlayers& muted = *gameManager.people->mutedPlayers;
    SceneObject& row = list.Child("Player");
    row.Add<Image>("interface/field");
    row.Add<LayoutSize>(std::nullopt, ROW_HEIGHT);
    auto& layout = row.Add<RowLayout>(8);
    layout.padding = {12, 4, 8, 4};
    row.Child("Disc").Add<PlayerDisc>(BUTTON - 4).ShowName(name);
    Text& label = AddLabel(row, name);
    label.style.align = TextAlign::START;
    label.style.smallestSize = 11;
    // The name gets the width that the disc and the buttons leave, and its letters may shrink to
    // 11 to fit.
    label.object.Add<LayoutSize>(0, BUTTON).widthGrowth = 1;
    const bool isMuted = muted.Contains(id);
    Button& mute =
        AddSquareButton(row, isMuted ? "icons/muted" : "icons/sound", isMuted ? style::DANGER : style::BUTTON);
    // The click sets the opposite of what the row showed when it was made, which is right only as
    // long as the rows are made again after each change.
    mute.Clicked.Add([&muted, id, name, isMuted] { muted.Set(id, name, !isMuted); });
    return row;
}

void BuildReportPage(SceneObject& page) {
    AddPageList(page).Child("Report").Add<ReportController>();
}

}  // namespace zandrel
