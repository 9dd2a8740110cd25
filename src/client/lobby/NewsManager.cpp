/*
 * Keeps count of the news the player has not read and shows them in a dialog. NewsManager compares
 * the latest version with `currentReadNewsVersion`, which comes from the account document and
 * moves on when the dialog is opened, and Refresh turns the difference into a badge in the lobby.
 * The opener hands the versions to NewsUI::Show, which collects those that have a title in
 * `known`. The two tabs then empty `pages` and fill it again from that list. The template sets
 * `pages` and `tabs`, so it has to run before Show.
 */
#include "client/lobby/NewsManager.h"

#include <algorithm>
#include <string>

#include "Configuration.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ChoiceButtons.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "client/ui/Poster.h"
#include "core/LoggerBase.h"
#include "engine/scene/Template.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "protocol/GameVersion.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// Version 7 has its title under "News/7/Title". Show also uses this text to tell whether there is
// a page at all.
std::string TitleOf(int version) {
    return "News/" + std::to_string(version) + "/Title";
}

void AddGuardians(SceneObject& column) {
    constexpr float SIZE = 140;
    SceneObject& poster = AddPoster(column, Color::Hex(0xE0703A), 176);
    // The outer two stand 126 to either side of the middle and are 119 in size, against 140 for
    // the warrior between them.
    AddToPoster(poster, "guardians/archer", -0.9F * SIZE, SIZE * 0.85F, false);
    AddToPoster(poster, "guardians/wizard", 0.9F * SIZE, SIZE * 0.85F, true);
    AddToPoster(poster, "guardians/warrior", 0, SIZE, false);
}

}  // namespace

NewsManager::NewsManager(GameManager& hub) : ClientManager(hub) {
    // Runs for each account document that arrives, so the number stored there replaces the one
    // kept here.
    accounts = hub.backendService->onAccountDetailsReceived.Subscribe([this](const DataWrapper& document) {
        currentReadNewsVersion = static_cast<int>(document.GetNumber("newsVersion"));
        Refresh();
    });
    hub.lobbyUIManager->AddOpener(OverlayState::NEWS, [this, &hub] {
        // The versions are asked for at each opening and not kept from the start. Reading is noted
        // after the dialog is up, which also brings the badge up to date.
        hub.dialogManager->ShowFramed<NewsUI>(Translate(hub.object, "Lobby/Menu/News")).Show(Versions());
        TryReadNews();
    });
    const NewsVersions versions = Versions();
    // Only the wording of the log depends on this; the versions come from NewsVersions::For in
    // both cases.
    if (Shared().configurationManager->Configuration().has_newsdata()) {
        Log().Info("NewsManager.InitializeNewsVersions latestNewsVersion {0}, oldestNewsVersion {1}", versions.latest,
                   versions.oldest);
    } else {
        Log().Info(
            "NewsManager.InitializeNewsVersions: newsData is null (old config), defaulting to latestNewsVersion {0}, "
            "oldestNewsVersion {1}",
            versions.latest, versions.oldest);
    }
    Refresh();
}

NewsVersions NewsManager::Versions() const {
    return NewsVersions::For(GAME_VERSION, Shared().configurationManager->Configuration());
}

int NewsManager::GetUnreadNewsCount() const {
    const int latest = Versions().latest;
    // A negative latest version means nothing to read. The account may also be ahead of this
    // client: with 9 read and 7 the latest here, the difference of -2 becomes 0.
    return latest < 0 ? 0 : std::max(0, latest - currentReadNewsVersion);
}

void NewsManager::Refresh() const {
    constexpr int MOST_SHOWN = 3;
    // The badge stops at 3, so five unread news show as 3 too, while GetUnreadNewsCount still
    // gives 5.
    const int unread = std::min(GetUnreadNewsCount(), MOST_SHOWN);
    gameManager.lobbyUIManager->SetBadge(OverlayState::NEWS, unread > 0 ? std::to_string(unread) : "");
}

void NewsManager::TryReadNews() {
    const int latest = Versions().latest;
    // Nothing is sent or logged when the latest is already read, so opening the dialog again costs
    // no call.
    if (currentReadNewsVersion >= latest) return;
    gameManager.backendService->CallFunction("ReadNews", {{"newsVersion", latest}});
    // Set at once, without waiting for an answer, so that Refresh sees the new number and the
    // badge goes away immediately.
    currentReadNewsVersion = latest;
    Refresh();
    gameManager.customMetricsManager->LogEvent(
        "read_news", EventParameters().Add("latest_news_version", static_cast<std::int64_t>(latest)));
}

const Template NewsUI::LOOK{"News", [](SceneObject& content) {
                                auto& dialog = content.Add<NewsUI>();
                                AddDialogColumn(content, style::FORM_WIDTH + 60);
                                SceneObject& row = content.Child("Tabs");
                                row.Add<RowLayout>(style::GAP);
                                dialog.tabs = &row.Add<ChoiceButtons>();
                                // The order matters: the handler below takes number 0 for the
                                // latest and any other for the earlier ones.
                                for (const char* name : {"News/Latest", "News/Earlier"}) {
                                    auto& size =
                                        dialog.tabs->AddChoice(row, Translate(content, name)).object.Get<LayoutSize>();
                                    size.preferredHeight = 52;
                                    size.widthGrowth = 1;
                                }
                                dialog.tabs->Changed.Add([&dialog](std::size_t number) {
                                    dialog.tabs->Choose(number);
                                    number == 0 ? dialog.ShowLatest() : dialog.ShowPrevious();
                                });
                                SceneObject& room = content.Child("Pages");
                                // The height is fixed, and longer news scroll within it.
                                room.Add<LayoutSize>(std::nullopt, 430);
                                dialog.pages = &*AddList(room).content;
                                dialog.pages->Get<ColumnLayout>().spacing = 18;
                            }};

// Meant to be called once for a dialog, as the opener does, because `known` is only added to.
void NewsUI::Show(const NewsVersions& versions) {
    latest = versions.latest;
    // Goes downwards, so `known` begins with the newest. With 7 the latest, 4 the oldest and no
    // title for 5, it holds 7, 6 and 4. Versions below 1 are not looked up, and a latest version
    // below 1 leaves the list empty.
    for (int version = latest; version >= std::max(versions.oldest, 1); --version) {
        if (!Translate(object, TitleOf(version), {}, "").empty()) known.push_back(version);
    }
    if (known.empty() || known.front() != latest) {
        Log().Warn(
            "NewsUI.OnNewsDataLoaded _newsData.newsItems does not contain an entry for latestNewsVersion {0}, did you "
            "forget to upload bundles?",
            latest);
    }
    // With a single page there is nothing to switch to, so the tabs are hidden.
    tabs->object.SetActive(known.size() > 1);
    tabs->Choose(0);
    ShowLatest();
}

void NewsUI::ShowLatest() const {
    pages->DestroyChildren();
    AddGuardians(*pages);
    // Takes the newest version that has a page, which need not be `latest`. Only when there is
    // none does the message below appear.
    if (!known.empty()) return AddPage(known.front());
    AddLabel(*pages, Translate(object, "Loading/ConfigurationFailed"))
        .object.Add<LayoutSize>(style::FORM_WIDTH, std::nullopt);
}

void NewsUI::ShowPrevious() const {
    pages->DestroyChildren();
    for (const int version : known) {
        if (version != latest) AddPage(version);
    }
}

// Adds below what is already there, so callers empty `pages` first. ShowPrevious relies on this to
// put several versions under one another.
void NewsUI::AddPage(int version) const {
    Text& title = AddTitle(*pages, Translate(object, TitleOf(version)), 27);
    title.color = style::MARK;
    Text& body = AddLabel(*pages, Translate(object, "News/" + std::to_string(version) + "/Body"), 19);
    body.style.align = TextAlign::START;
    body.object.Add<LayoutSize>(style::FORM_WIDTH, std::nullopt);
}

}  // namespace zandrel
