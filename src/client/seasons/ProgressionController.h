#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/seasons/NodeBehavior.h"
#include "client/ui/UIController.h"
#include "core/Signal.h"
#include "engine/animation/Tween.h"

namespace zandrel {

class BasicButton;
class CurrencyChip;
class DataWrapper;
class ScrollView;
class Text;

/// A road of rewards that the player takes one after the other. What differs between the season and the medal road is
/// how it looks and what counts on it.
class ProgressionController : public UIController {
public:
    void Show() override;
    void OnCreated() override;

protected:
    /// Fills the road, and calls `AddNode` for each reward.
    virtual void ShowNodes() = 0;
    /// What decides how far the player has come.
    virtual int GetProgressValue() const = 0;
    /// Where the player is now; less where they can fall back.
    virtual int GetCurrentValue() const { return GetProgressValue(); }
    /// After everything that may have changed it.
    virtual void Refresh() {}

    /// An event of another kind changes nothing, and is told in the log, where `screen` is called so.
    void ChooseEvent(const ::EventData::EventData* event, bool hasDisplay, const char* screen, const char* display);
    void SetEvent(const ::EventData::EventData* event);
    const ::ProgressionEvents::ProgressionEventData& Progression() const;
    /// One column of the road, of which the node is a part.
    void AddNode(NodeBehavior& node);
    void UpdateNodesState();
    /// Two arrows that lead to what is interesting and not in sight.
    /// What lies beyond is named so far above them, or below, where it covers neither rewards nor steps.
    void BuildNavigation(SceneObject& room, float nameHeight);
    /// How much of the way from one step to the next is done.
    static float ShareOfWay(int from, int to, int value);
    /// What has to be reached for it. The last one comes again after each further stretch.
    int GoalOf(const NodeBehavior& node) const;

    const ::EventData::EventData* eventData = nullptr;
    std::vector<NodeBehavior*> nodes;
    ScrollView* road = nullptr;
    CurrencyChip* coins = nullptr;
    CurrencyChip* gems = nullptr;

private:
    NodeBehavior::NodeState StateOf(const NodeBehavior& node) const;
    void TryPlayFirstClaimableNodeAnimation(float delay = 0);
    void ShowNode(const NodeBehavior* node, float delay = 0);
    float GetNodePosition(const NodeBehavior& node) const;

    /// An arrow at one end of the road, and the nearest thing out there that the player may look for.
    struct Way {
        BasicButton* button = nullptr;
        Text* name = nullptr;
        const NodeBehavior* goal = nullptr;  // none: it is not shown
    };
    Way BuildWay(SceneObject& room, bool isLeft, float nameHeight);
    void CalculateNextAndPrevious();
    void SetGoal(Way& way, const NodeBehavior* goal) const;
    const NodeBehavior* FindGoal(float direction) const;
    /// How far its middle is from that of the view, to the right.
    float WayTo(const NodeBehavior& node) const;
    bool IsInSight(const NodeBehavior& node) const;
    /// One moves at a time: the first in sight, while no dialog lies over the road.
    void MoveFirstCharacter() const;
    /// Empty for what nobody looks for.
    std::string GetNavigationNodeName(const NodeBehavior& node) const;
    const NodeBehavior* CurrentNode() const;

    struct Claim {
        std::string eventID;
        std::string nodeID;
        MetagameManager::Track track;
        std::vector<MetaID> rewards;
    };
    void OnClaimStarted(NodeBehavior& node);
    static void CountClaim(MetagameManager& metagame, const Claim& claim, const DataWrapper& reply);
    void OnClaimed(const Claim& claim, const DataWrapper& reply);
    /// What has come in place of a reward that the player has already, in ids of texts.
    struct Substitute {
        const char* title;
        const char* body;
        std::string count = "";
    };
    std::optional<Substitute> FindSubstitute(const DataWrapper& reply, MetaID promised) const;
    void ShowClaimed(NodeBehavior& node, const DataWrapper& reply);
    void ShowClaimError(const DataWrapper& reply);

    NodeBehavior* highlighted = nullptr;
    NodeBehavior* highlightedBeside = nullptr;  // on the other track
    Way previous;
    Way next;
    Tween navigation;
    std::vector<Subscription> claims;
    std::vector<Subscription> news;
};

}  // namespace zandrel
