/*
 * Holds the two lists, the tabs that switch between them and the badge that counts invites. The
 * pointers stay null until the constructor has run Build, and the methods for filling and opening
 * use them without checking. OnEnabled and OnDisabled bound the time in which the manager's news
 * reaches the lists.
 */
#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class AllianceDocViewItem;
class ChoiceButtons;
class ScrollView;
class Template;
class Text;
struct AllianceDoc;

/// For who belongs to no alliance: those that have room, those that invite, and the way to found another one. It fills
/// its parent.
class AllianceJoinDialogNEW final : public ClientManagerBehaviour {
public:
    static const Template LOOK;

    AllianceJoinDialogNEW();

    void OnEnabled() override;
    void OnDisabled() override;

    void SetupInvites(const std::vector<AllianceDoc>& invites);
    void SetupOpenAlliances(const std::vector<AllianceDoc>& alliances);
    void OpenInvites();
    void OpenSuggestedAlliances();
    void JoinAllianceDialogCreateAlliance();

private:
    // Points into the scene below the dialog and owns nothing, so it can be copied freely.
    struct Page {
        SceneObject* panel = nullptr;
        ScrollView* holder = nullptr;
        SceneObject* emptyLabel = nullptr;
    };

    void Build();
    void BuildTabs(SceneObject& sheet);
    void BuildFounding(SceneObject& sheet);
    static Page AddPage(SceneObject& sheet, const char* emptyText);
    static void Fill(const Page& page, const std::vector<AllianceDoc>& docs,
                     void (AllianceDocViewItem::*setup)(const AllianceDoc&));

    ChoiceButtons* tabs = nullptr;
    Page invitePanel;
    Page suggestedAlliancesPanel;
    SceneObject* RequestsAvailableBadge = nullptr;
    Text* numRequests = nullptr;
    // Filled only between OnEnabled and OnDisabled.
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
