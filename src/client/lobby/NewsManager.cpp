#include "client/lobby/NewsManager.h"

#include <algorithm>
#include <string>

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "client/ui/Poster.h"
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

void AddGuardians(SceneObject& column) {
    constexpr float SIZE = 140;
    SceneObject& poster = AddPoster(column, Color::Hex(0xE0703A), 176);
    AddToPoster(poster, "guardians/archer", -0.9F * SIZE, SIZE * 0.85F, false);
    AddToPoster(poster, "guardians/wizard", 0.9F * SIZE, SIZE * 0.85F, true);
    AddToPoster(poster, "guardians/warrior", 0, SIZE, false);
}

}  // namespace

NewsManager::NewsManager(GameManager& hub) : ClientManager(hub) {
    accounts = hub.backendService->onAccountDetailsReceived.Subscribe([this](const DataWrapper& document) {
        currentReadNewsVersion = static_cast<int>(document.GetNumber("newsVersion"));
        Refresh();
    });
    hub.lobbyUIManager->AddOpener(OverlayState::NEWS, [this, &hub] {
        hub.dialogManager->ShowFramed<NewsUI>(Translate(hub.object, "Lobby/Menu/News")).Show(Versions());
        TryReadNews();
    });
}

NewsVersions NewsManager::Versions() const {
    return NewsVersions::For(GAME_VERSION, Shared().configurationManager->Configuration());
}

int NewsManager::GetUnreadNewsCount() const {
    return currentReadNewsVersion < 0 ? 0 : std::max(0, Versions().latest - currentReadNewsVersion);
}

void NewsManager::Refresh() const {
    constexpr int MOST_SHOWN = 3;
    const int unread = std::min(GetUnreadNewsCount(), MOST_SHOWN);
    gameManager.lobbyUIManager->SetBadge(OverlayState::NEWS, unread > 0 ? std::to_string(unread) : "");
}

void NewsManager::TryReadNews() {
    const int latest = Versions().latest;
    if (currentReadNewsVersion >= latest) return;
    gameManager.backendService->CallFunction("ReadNews", {{"newsVersion", latest}});
    currentReadNewsVersion = latest;
    Refresh();
    gameManager.customMetricsManager->LogEvent(
        "read_news", EventParameters().Add("latest_news_version", static_cast<std::int64_t>(latest)));
}

const Template NewsUI::LOOK{"News", [](SceneObject& content) {
                                auto& dialog = content.Add<NewsUI>();
                                AddDialogColumn(content, style::FORM_WIDTH + 60);
                                SceneObject& room = content.Child("Pages");
                                room.Add<LayoutSize>(std::nullopt, 430);
                                dialog.pages = &*AddList(room).content;
                                dialog.pages->Get<ColumnLayout>().spacing = 18;
                            }};

void NewsUI::Show(const NewsVersions& versions) const {
    const float width = style::FORM_WIDTH;
    AddGuardians(*pages);
    for (int version = versions.latest; version >= std::max(versions.oldest, 1); --version) {
        const std::string page = "News/" + std::to_string(version);
        Text& title = AddTitle(*pages, Translate(object, page + "/Title"), 27);
        title.color = style::MARK;
        Text& body = AddLabel(*pages, Translate(object, page + "/Body"), 19);
        body.style.align = TextAlign::START;
        body.object.Add<LayoutSize>(width, std::nullopt);
    }
}

}  // namespace zandrel
