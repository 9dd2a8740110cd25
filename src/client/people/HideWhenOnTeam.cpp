/*
 * Sets its object's visibility once on creation and again at each update of the team; the
 * subscription is not tied to being enabled, so a hidden object can come back.
 */
#include "client/people/HideWhenOnTeam.h"

#include "client/app/GameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void HideWhenOnTeam::OnCreated() {
    AllianceManager& alliances = *gameManager.people->allianceManager;
    const auto refresh = [this, &alliances] { object.SetActive(!alliances.IsMemberOfAlliance(AllianceType::TEAM)); };
    teamChanges = alliances.Listeners(AllianceType::TEAM).AllianceDataUpdated.Subscribe([refresh](const AllianceDoc*) {
        refresh();
    });
    refresh();
}

}  // namespace zandrel
