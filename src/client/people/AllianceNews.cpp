/*
 * Compares the alliance standing stored in the player's preferences with the present one and
 * offers a lobby prompt when the difference is news. The constructor registers CheckForNews with
 * the prompts and has them looked at again after an update of the alliance. The prompt stores the
 * new standing as it runs, so the same news is not told twice. Learn can also be called from
 * outside, which makes the present standing known without a word.
 */
#include "client/people/AllianceNews.h"

#include <optional>
#include <vector>

#include "accounts/DrovanBackendService.h"
#include "client/app/Client.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "core/Text.h"

namespace zandrel {

namespace {

/// What the player knows of their alliance. Its id is empty for none.
struct Standing {
    std::string id;
    std::string name;
    bool leads = false;

    // A leader of alliance 7 called Owls gives "7/Owls/leads", a plain member "7/Owls/".
    std::string ToText() const { return id + "/" + name + "/" + (leads ? "leads" : ""); }
    static std::optional<Standing> Read(const std::string& text) {
        const std::vector<std::string_view> parts = Split(text, '/');
        // Text of any other shape counts as nothing known. That differs from a standing with an
        // empty id, which means no alliance.
        if (parts.size() != 3) return std::nullopt;
        return Standing{std::string(parts[0]), std::string(parts[1]), !parts[2].empty()};
    }
};

Standing CurrentStanding(const GameManager& hub) {
    const AllianceDoc* alliance = hub.people->allianceManager->GetAllianceDoc(AllianceType::ALLIANCE);
    if (!alliance) return {};
    return {alliance->allianceId, alliance->allianceName, hub.people->allianceManager->IsOwner(AllianceType::ALLIANCE)};
}

/// The ids of a title and a text; none for what is no news.
struct News {
    const char* title = nullptr;
    const char* text = nullptr;
};

// The first difference that matters wins: being out, then another alliance, then the lead. Who
// moves from A to B and leads B is only told of the admission, and a new name alone is no news.
News Compare(const Standing& before, const Standing& now) {
    if (now.id.empty()) return before.id.empty() ? News{} : News{"Social/News/OutTitle", "Social/News/Out"};
    if (now.id != before.id) return {"Social/Dialog/SuccessfullyJoinedTitle", "Social/News/Admitted"};
    if (now.leads == before.leads) return {};
    return now.leads ? News{"Social/News/LeadsTitle", "Social/News/Leads"}
                     : News{"Social/News/LeadsNoMoreTitle", "Social/News/LeadsNoMore"};
}

}  // namespace

AllianceNews::AllianceNews(GameManager& hub) : ClientManager(hub) {
    // The lobby UI and the alliance manager must exist before this object, as both are used right
    // here.
    LobbyPrompts& prompts = hub.lobbyUIManager->prompts;
    prompts.Offer(LobbyPrompt::ALLIANCE_NEWS, [this] { return CheckForNews(); });
    changes = hub.people->allianceManager->Listeners(AllianceType::ALLIANCE)
                  .AllianceDataUpdated.Subscribe([&hub, &prompts](const AllianceDoc*) {
                      // What the player has done themselves is known as such by then.
                      InNextFrame(hub, [&hub, &prompts] {
                          if (hub.uiManager->overlayState <= OverlayState::NONE)
                              prompts.ShowDelayedPrompts(UIState::LOBBY);
                      });
                  });
}

std::string AllianceNews::Setting() const {
    // The player's id is part of the key, so that accounts sharing a device do not read each
    // other's standing.
    return "alliance/" + gameManager.backendService->GetPlayerID();
}

void AllianceNews::Learn() const {
    gameManager.playerPrefsManager->prefs.SetString(Setting(), CurrentStanding(gameManager).ToText());
}

EventualPointer AllianceNews::CheckForNews() const {
    if (!gameManager.backendService->IsUserDataLoaded()) return NullEventual::Instance();
    const Standing now = CurrentStanding(gameManager);
    // Whoever plays here for the first time has heard of it elsewhere.
    const std::optional<Standing> known =
        Standing::Read(gameManager.playerPrefsManager->prefs.GetString(Setting(), ""));
    // With nothing known the standing is compared with itself, which gives no news, and is then
    // stored as the start for later checks.
    const Standing before = known.value_or(now);
    const News news = Compare(before, now);
    if (!known) Learn();
    if (!news.text) return NullEventual::Instance();
    // Whoever is out has no present alliance name, so the one they left is told.
    const std::string& name = now.id.empty() ? before.name : now.name;
    return std::make_shared<Eventual>([this, &hub = gameManager, news, name](const IEventual::Completed& completed) {
        // Stored only when the prompt runs. One that was offered but not run leaves the old
        // standing in place, and a later check finds the news again.
        Learn();
        hub.dialogManager->Tell(news.title, news.text, {{"allianceName", name}}, completed);
    });
}

}  // namespace zandrel
