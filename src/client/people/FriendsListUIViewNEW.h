#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "client/people/AllianceDoc.h"
#include "core/Signal.h"

namespace zandrel {

class ChoiceButtons;
class ScrollView;
class Text;

/// Who is a friend and what they do; beside them who would like to be one, and who could be asked.
class FriendsListUIViewNEW final : public ClientManagerBehaviour {
public:
    FriendsListUIViewNEW();

    /// None while the list is not known.
    void SetFriendsData(const AllianceDoc* friends);
    void SetFriendRequestsData(const std::vector<AllianceDoc>& requests);
    void SetFriendSuggestionData(const std::vector<AllianceMember>& suggested);

    void OpenSuggestedFriends();
    void OpenRequests();

    void OnEnabled() override;
    void OnDisabled() override { news.clear(); }
    void OnFrame() override;

private:
    struct Page {
        SceneObject* container = nullptr;
        ScrollView* list = nullptr;
        SceneObject* emptySign = nullptr;
    };

    void BuildFriends();
    void BuildOthers();
    static Page BuildPage(SceneObject& sheet, const char* emptyText, const char* left, const char* right);
    void Open(std::size_t page);
    std::vector<AllianceMember> PeopleMetLately() const;

    ScrollView* friendsList = nullptr;
    SceneObject* noFriendsLabel = nullptr;
    Text* countLabel = nullptr;
    ChoiceButtons* tabs = nullptr;
    Text* requestsBadge = nullptr;
    Page suggested;
    Page requests;

    bool isDirty = false;  // friends are listed anew in the next frame
    std::vector<Subscription> news;
};

}  // namespace zandrel
