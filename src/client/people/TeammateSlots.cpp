#include "client/people/TeammateSlots.h"

#include <span>

#include "client/app/GameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/TeammateLobbyUI_NEW.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Looks.h"

namespace zandrel {

namespace {

struct Place {
    Vector2 feet;  // on the picture, from its upper left
    float height;
};
// Two on each side, of whom the farther ones stand behind the others, between them and a phone's menus.
constexpr Place PLACES[] = {{{466, 538}, 160}, {{784, 538}, 160}, {{366, 480}, 130}, {{914, 480}, 130}};
constexpr float MIDDLE = 640;

}  // namespace

TeammateSlots::TeammateSlots() {
    for (const Place& place : PLACES) {
        SceneObject& slot = AddRectangle(object, "Teammate", {0, 0});
        slot.MakeFirstSibling();
        slot.Rect().SetPlace({0, 1}, {place.feet.x, -place.feet.y});
        slots.push_back(&slot.Add<TeammateLobbyUI_NEW>(place.height, place.feet.x > MIDDLE));
    }
}

void TeammateSlots::OnCreated() {
    AllianceManager& alliances = *gameManager.people->allianceManager;
    subscriptions.push_back(
        alliances.Listeners(AllianceType::TEAM).AllianceDataUpdated.Subscribe([this](const AllianceDoc*) {
            UpdateTeammateVisualState();
        }));
    subscriptions.push_back(alliances.TeammateMemberInformationChangedEvent.Subscribe(
        [this](const AllianceMemberInformation&) { UpdateTeammateVisualState(); }));
    subscriptions.push_back(alliances.PresenceChanged.Subscribe([this] { UpdateTeammateVisualState(); }));
    for (TeammateLobbyUI_NEW* slot : slots)
        slot->SuggestionChanged.Add([this] { UpdateTeammateVisualState(); });
    UpdateTeammateVisualState();
}

/// The first free place offers to call a friend. When one is suggested there, the next place keeps the way to everybody
/// else, and to the field for a code.
void TeammateSlots::UpdateTeammateVisualState() {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    const AllianceDoc* team = alliances.GetAllianceDoc(AllianceType::TEAM);
    const std::string self = gameManager.backendService->GetPlayerID();
    std::size_t numShown = 0;
    for (const std::string& id : team ? team->GetIdsOfAllianceMembers() : std::vector<std::string>()) {
        if (id == self || numShown == slots.size()) continue;
        slots[numShown++]->UpdateWithMemberInformation(id, alliances.GetTeamMemberInfo(id));
    }
    const std::span free = std::span(slots).subspan(numShown);
    if (free.size() == 1) free[0]->ShowAddTeammateButton();
    for (std::size_t index = 0; free.size() > 1 && index < free.size(); ++index) {
        if (index == 0) {
            free[index]->ShowSuggestedTeammate();
        } else if (index == 1 && free[0]->IsSuggesting()) {
            free[index]->ShowAddTeammateButton();
        } else {
            free[index]->Hide();
        }
    }
}

}  // namespace zandrel
