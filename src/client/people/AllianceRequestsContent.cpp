/*
 * Lists the people who have asked to join a group and keeps the list current while the dialog is
 * open. The template lays out the dialog and hands it its pointers, after which
 * SetupDialogForRequests chooses the group and subscribes to its data. The first filling and each
 * update go through Show, which builds the rows anew.
 */
#include "client/people/AllianceRequestsContent.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/people/AllianceDoc.h"
#include "client/people/AllianceManager.h"
#include "client/people/AllianceMemberViewNEW.h"
#include "client/people/People.h"
#include "client/ui/DialogLooks.h"
#include "engine/scene/Template.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

const Template AllianceRequestsContent::LOOK{
    "AllianceRequests", [](SceneObject& content) {
        constexpr float WIDTH = 640;
        constexpr float LIST_HEIGHT = 320;
        AddDialogColumn(content, WIDTH);
        auto& dialog = content.Add<AllianceRequestsContent>();
        SceneObject& room = content.Child("Requests");
        room.Add<LayoutSize>(std::nullopt, LIST_HEIGHT);
        dialog.allianceMembersHolder = &AddList(room);
        dialog.allianceMembersHolder->content->Get<ColumnLayout>().spacing = 10;
        dialog.emptyContentText = &AddLabel(room, "", style::TEXT_SIZE);
        dialog.emptyContentText->color = style::FAINT_TEXT;
        dialog.emptyContentText->rect.Stretch(20, 20, 20, 20);
        dialog.emptyContentText->object.Add<LumoLocalizedText>("Social/NoMembershipRequests");
    }};

void AllianceRequestsContent::SetupDialogForRequests(AllianceType type) {
    // A second call for the same group would only repeat the work. The field starts as NUM_TYPES,
    // which stands for no group yet.
    if (type == allianceType) return;
    allianceType = type;
    AllianceManager& alliances = *gameManager.people->allianceManager;
    updates = alliances.Listeners(type).AllianceDataUpdated.Subscribe([this](const AllianceDoc* doc) { Show(doc); });
    // Fills the list at once instead of leaving it blank until the next update.
    Show(alliances.GetAllianceDoc(type));
}

void AllianceRequestsContent::Show(const AllianceDoc* doc) {
    SceneObject& rows = *allianceMembersHolder->content;
    rows.DestroyChildren();
    if (doc) {
        for (const AllianceMember& member : doc->members) {
            if (!member.Is(AllianceMemberStatus::REQUESTED)) continue;
            rows.Child("Request").Add<AllianceMemberViewNEW>().SetupForGuildRequests(member);
        }
    }
    // Without a doc no rows are added either, so the text appears then too.
    emptyContentText->object.SetActive(rows.NumChildren() == 0);
}

void AllianceRequestsContent::OnClose(bool /*isCancel*/) {
    updates.End();
    // Lets the next setup for the same group pass the check at its start and subscribe again.
    allianceType = AllianceType::NUM_TYPES;
}

}  // namespace zandrel
