/*
 * Fills and runs a column of buttons: two open lists that the backend fills, the others open web
 * pages. Initialize decides from the host's configuration, the flags and the player's age what is
 * shown, and asks for both lists; OnFrame then repeats only the request for streams. Replies
 * rebuild the items and set the unseen counts, which Toggle clears when a list is opened. The ids
 * of videos that were seen are kept in the settings, so they survive a restart.
 */
#include "client/lobby/FeaturedContentPanel.h"

#include <algorithm>
#include <utility>

#include "accounts/ABConfigManager.h"
#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/account/AgeSliderUI.h"
#include "client/account/WebPages.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "core/Text.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Style.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "system/Settings.h"

namespace zandrel {

namespace {

constexpr const char* SEEN_VIDEOS = "seenYoutubeVideos";
constexpr double SECONDS_BETWEEN_REFRESHES = 60;
// The last age that gets no streams; they begin at 13.
constexpr int OLDEST_CHILD = 12;

/// As many as a list shows, whatever a host sends.
std::vector<DataWrapper> ItemsOf(const DataWrapper& reply, const char* name) {
    constexpr std::size_t MOST = 20;
    std::vector<DataWrapper> items = reply.GetChildDataList(name);
    if (items.size() > MOST) items.resize(MOST);
    return items;
}

// Writes the ids with the comma at which UpdateYoutubeVideos splits them again: "a" and "b" become
// "a,b".
std::string Join(const std::vector<std::string>& words) {
    std::string joined;
    for (const std::string& word : words)
        joined += (joined.empty() ? "" : ",") + word;
    return joined;
}

}  // namespace

void FeaturedContentPanel::OnCreated() {
    accounts = gameManager.backendService->UserDataLoaded.Subscribe([this](const DataWrapper&) { Initialize(); });
    hosts = gameManager.abConfigManager->Loaded.Subscribe([this] { Initialize(); });
    // The account may have been loaded before this panel subscribed, and then no event would come
    // for it.
    if (gameManager.backendService->IsUserDataLoaded()) Initialize();
    sizes = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](int, int) { FitScreen(); });
    FitScreen();
}

/// On a phone thumbs need more room between them, and below lies the mode.
void FeaturedContentPanel::FitScreen() {
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    grid.columns = isSmall ? 2 : 1;
    grid.cell = isSmall ? Vector2{52, 52} : Vector2{48, 48};
    grid.spacing = isSmall ? Vector2{16, 16} : Vector2{10, 10};
}

// Runs again whenever an account or the host's configuration is loaded, so it sets each button
// both ways and does not count on a fresh state.
void FeaturedContentPanel::Initialize() {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    const ABConfigManager& host = *gameManager.abConfigManager;
    for (const Page& page : pages)
        page.button->SetActive(!host.GetString(page.name, "").empty());
    lists[VIDEOS].page = host.GetString("videos_page", "");
    lists[STREAMS].page = host.GetString("streams_page", "");
    // Without a stored age the 0 counts as a child, so streams stay away until an age above 12 is
    // known.
    const bool isGrown = gameManager.services.settings.GetInt(AgeSliderUI::KeyOfAge(gameManager), 0) > OLDEST_CHILD;
    lists[VIDEOS].isEnabled = !lists[VIDEOS].page.empty() &&
                              configuration.IsFlagEnabled(ConfigurationManager::Flag::ENABLE_FEATURED_YOUTUBE_VIDEOS);
    lists[STREAMS].isEnabled = isGrown && !lists[STREAMS].page.empty() &&
                               configuration.IsFlagEnabled(ConfigurationManager::Flag::ENABLE_FEATURED_TWITCH_STREAMS);
    // The panel of a list is a child of its button, so an open list vanishes together with a
    // button that is switched off.
    for (const List& list : lists)
        list.button->SetActive(list.isEnabled);
    // Starts the minute anew, or OnFrame could ask a second time right after the request below.
    nextRefresh = scene.time.now + SECONDS_BETWEEN_REFRESHES;
    UpdateYoutubeVideos();
    UpdateTwitchStreams();
}

/// Streams come and go.
void FeaturedContentPanel::OnFrame() {
    if (!lists[STREAMS].isEnabled || scene.time.now < nextRefresh) return;
    nextRefresh = scene.time.now + SECONDS_BETWEEN_REFRESHES;
    UpdateTwitchStreams();
}

void FeaturedContentPanel::UpdateYoutubeVideos() {
    if (!lists[VIDEOS].isEnabled) return;
    gameManager.backendService->CallFunction("GetYoutubeVideos", {}, [this](const DataWrapper& reply) {
        // Cleared only when the reply is there, so the old list stays visible while the request is
        // under way.
        lists[VIDEOS].items->DestroyChildren();
        featuredVideos.clear();
        for (const DataWrapper& video : ItemsOf(reply, "videos")) {
            featuredVideos.push_back(video.GetStringOrDefault("id", "").value_or(""));
            // The empty last argument makes AddItem stop after the picture.
            AddItem(VIDEOS, featuredVideos.back(), video.GetStringOrDefault("thumbnail", "").value_or(""), "");
        }
        // Has to stay a named variable, because the views in `seen` point into its text.
        const std::string stored = gameManager.services.settings.GetText(SEEN_VIDEOS);
        const std::vector<std::string_view> seen = Split(stored, ',');
        // With "a,b" stored and b, c and d featured, two are unseen.
        lists[VIDEOS].unseen = static_cast<int>(std::ranges::count_if(
            featuredVideos, [&seen](const std::string& id) { return std::ranges::find(seen, id) == seen.end(); }));
        UpdateButtonBadges();
    });
}

void FeaturedContentPanel::UpdateTwitchStreams() {
    if (!lists[STREAMS].isEnabled) return;
    gameManager.backendService->CallFunction("GetTwitchStreams", {}, [this](const DataWrapper& reply) {
        lists[STREAMS].items->DestroyChildren();
        // The size of the last reply is kept in numStreams: going from 0 to 3 sets the mark, from
        // 3 to 5 does not, and after a reply without streams the next one with some sets it again.
        const auto streams = ItemsOf(reply, "streams");
        for (const DataWrapper& stream : streams) {
            AddItem(STREAMS, stream.GetStringOrDefault("userName", "").value_or(""),
                    stream.GetStringOrDefault("profilePicture", "").value_or(""),
                    std::to_string(stream.GetNumber("viewers")));
        }
        // One mark says that there are some; more that come later are no news.
        if (std::exchange(numStreams, streams.size()) == 0 && !streams.empty()) lists[STREAMS].unseen = 1;
        noStreamsText->object.SetActive(streams.empty());
        UpdateButtonBadges();
    });
}

void FeaturedContentPanel::UpdateButtonBadges() {
    for (const List& list : lists) {
        // The parent is the diamond behind the number, so both vanish at 0.
        list.badge->object.Parent()->SetActive(list.unseen > 0);
        list.badge->SetText(std::to_string(list.unseen));
    }
}

/// Only one of them is open. What was open has been seen.
void FeaturedContentPanel::Toggle(Kind kind) {
    // Read before the loop, which changes the very state that it asks for.
    const bool opens = !lists[kind].panel->IsActive();
    for (const List& list : lists) {
        list.panel->SetActive(opens && &list == &lists[kind]);
        list.ground->color = list.panel->IsActive() ? style::BUTTON : style::GLASS;
    }
    if (!opens) return;
    // Down to the button of the mode.
    lists[kind].panel->Rect().SetSize({300, gameManager.screenManager->IsScreenSmall() ? 204.0F : 360.0F});
    lists[kind].unseen = 0;
    // Replaces what was stored, so a video that has left the list and comes back later counts as
    // unseen again.
    if (kind == VIDEOS) gameManager.services.settings.SetText(SEEN_VIDEOS, Join(featuredVideos));
    UpdateButtonBadges();
}

void FeaturedContentPanel::OnItemClicked(Kind kind, const std::string& id) const {
    const bool isVideo = kind == VIDEOS;
    gameManager.customMetricsManager->LogEvent(isVideo ? "social_promo/video_clicked" : "social_promo/twitch_clicked",
                                               EventParameters().Add("content_id", id));
    // The id comes from the backend and may hold characters that have a meaning in an address. For
    // streams it is the user's name.
    const std::string name = EncodeForAddress(id);
    gameManager.services.device.OpenWebAddress(lists[kind].page + (isVideo ? "/watch?v=" : "/") + name);
}

}  // namespace zandrel
