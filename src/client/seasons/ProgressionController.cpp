/*
 * Runs a road of reward cards: it builds them for an event, decides how each stands, scrolls along
 * them and claims them. Setting an event clears the old cards, lets the derived class add new
 * ones, then works out states, layout, highlight and position in that order. States come from the
 * player's event data and two values that the derived class supplies, one for what is reached and
 * one for where the player stands now. A claim goes to the server; its reply is first booked in
 * the metagame, which raises news of the event, and is shown only if the road still exists.
 */
#include "client/seasons/ProgressionController.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "ConfigData.pb.h"
#include "EventData.pb.h"

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/app/ServerRequests.h"
#include "client/app/StringFormatManager.h"
#include "client/rewards/OpenChestModel.h"
#include "client/ui/BasicButton.h"
#include "client/ui/Closeable.h"
#include "client/ui/CurrencyChip.h"
#include "client/ui/DialogManager.h"
#include "client/ui/MetaIDWidgets.h"
#include "client/ui/ScreenLooks.h"
#include "core/LoggerBase.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/MetaIDType.h"

namespace zandrel {

using NodeState = NodeBehavior::NodeState;

// All three handlers wait for an active road with an event. A new resolution builds the road anew,
// a dialog that opens or closes only decides which figure moves, and news of this event updates
// the states but keeps the cards.
void ProgressionController::OnCreated() {
    news.push_back(gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](auto...) {
        if (IsActive() && eventData) SetEvent(eventData);
    }));
    news.push_back(gameManager.dialogManager->DialogCloseablesCountChanged.Subscribe([this](int) {
        if (IsActive() && eventData) MoveFirstCharacter();
    }));
    news.push_back(gameManager.metagameManager->EventChanged.Subscribe([this](const std::string& changed) {
        if (IsActive() && eventData && changed == eventData->id()) UpdateNodesState();
    }));
}

void ProgressionController::Show() {
    UIController::Show();
    // The road is built on each showing, so what happened while it was hidden needs no other care.
    if (eventData) SetEvent(eventData);
}

// Only stores the event; Show builds the road. An event of the wrong kind is logged and the former
// one stays, while null is accepted and leaves no event.
void ProgressionController::ChooseEvent(const ::EventData::EventData* event, bool hasDisplay, const char* screen,
                                        const char* display) {
    if (event && !event->has_progressioneventdata()) {
        Log().Error("{0} requires eventData oneof: ProgressionEventData", screen);
    } else if (event && !hasDisplay) {
        Log().Error("{0} requires eventDisplay oneof: {1}", screen, display);
    } else {
        eventData = event;
    }
}

// The event must not be null. Cards, subscriptions, highlights and goals all refer to the old
// nodes, so they are dropped before the children are destroyed.
void ProgressionController::SetEvent(const ::EventData::EventData* event) {
    eventData = event;
    if (event->has_battlepassdisplay() && !gameManager.metagameManager->FindUserEventData(event->id())) {
        // Only a warning: the road is still built, and StateOf then locks the season's rewards.
        Log().Warn("BattlePassController.UpdateNodesState no userEventData for {0}", event->id());
    }
    nodes.clear();
    claims.clear();
    highlighted = highlightedBeside = nullptr;
    SetGoal(previous, nullptr);
    SetGoal(next, nullptr);
    road->content->DestroyChildren();
    // The derived class makes the cards and hands them over with AddNode; the states can be set
    // only after that.
    ShowNodes();
    UpdateNodesState();
    // The road has its length when it is laid out.
    LayoutGroup::Arrange(road->object);
    TryPlayFirstClaimableNodeAnimation();
    // What can be taken comes first, otherwise the place where the player stands.
    ShowNode(highlighted ? highlighted : CurrentNode());
    // The road jumps to its place when it is built; it glides there only on later calls of
    // ShowNode.
    navigation.Complete();
}

const ::ProgressionEvents::ProgressionEventData& ProgressionController::Progression() const {
    return eventData->progressioneventdata();
}

// From 100 to 150, a value of 120 gives 0.4. When both ends are equal there is no way to divide
// by, so it is all or nothing.
float ProgressionController::ShareOfWay(int from, int to, int value) {
    if (to <= from) return value >= to ? 1.0F : 0.0F;
    return std::clamp(static_cast<float>(value - from) / static_cast<float>(to - from), 0.0F, 1.0F);
}

int ProgressionController::GoalOf(const NodeBehavior& node) const {
    const NodeBehavior::Place& place = node.GetPlace();
    const int goal = place.node.counterminimum();
    const UserEventData* state = gameManager.metagameManager->FindUserEventData(eventData->id());
    if (!state || !place.isRepeatable || place.index == 0) return goal;
    const int stretch = goal - Progression().nodes(place.index - 1).counterminimum();
    // Each claim moves the goal of a repeatable reward by the distance to the node before it. With
    // 100 before and 120 here, three claims give 120 + 20 * 3 = 180. The first node has none
    // before it and keeps its goal.
    return goal + stretch * state->TimesClaimed(MetagameManager::NodeAndTrackToClaimID(node.NodeID(), place.track));
}

// --- How each reward stands ------------------------------------------------------------------------------------------

void ProgressionController::AddNode(NodeBehavior& node) {
    // The order of adding matters: the searches for the first claimable, the next and the current
    // node all go by it.
    nodes.push_back(&node);
    claims.push_back(node.ClaimStarted.Subscribe([this](NodeBehavior& touched) { OnClaimStarted(touched); }));
}

NodeState ProgressionController::StateOf(const NodeBehavior& node) const {
    const NodeBehavior::Place& place = node.GetPlace();
    const UserEventData* state = gameManager.metagameManager->FindUserEventData(eventData->id());
    if (!state && !place.isInSeason) return NodeState::NONE;  // there is nothing to be bought
    // A season without event data is locked on both tracks, and with data only the paid one until
    // it is bought.
    if (!state || (place.track == MetagameManager::PAID_TRACK && !state->Paid)) return NodeState::LOCKED;
    const bool isTaken = state->TimesClaimed(MetagameManager::NodeAndTrackToClaimID(node.NodeID(), place.track)) > 0;
    if (isTaken && !place.isRepeatable) return NodeState::CLAIMED;
    // A first claim needs the configured goal or an unlocked tier. After that only progress
    // counts, against the moved goal: with 100 before and 120 here, one claim asks for 140, so 130
    // is not enough. At index 0 the goal cannot move, and without that check the reward could be
    // claimed without end.
    const bool isReached =
        isTaken ? place.index > 0 && GetProgressValue() >= GoalOf(node)
                : GetProgressValue() >= place.node.counterminimum() || state->IsTierUnlocked(node.NodeID());
    return isReached ? NodeState::CLAIMABLE : NodeState::UNCLAIMABLE;
}

// Highlights are left as they are; who wants them moved calls TryPlayFirstClaimableNodeAnimation
// afterwards.
void ProgressionController::UpdateNodesState() {
    for (NodeBehavior* node : nodes)
        node->SetState(StateOf(*node));
    Refresh();
}

void ProgressionController::TryPlayFirstClaimableNodeAnimation(float delay) {
    // Highlights the first claimable card and the next one on the other track, so up to two. If
    // there is no first, the second search has an empty range and never follows the iterator at
    // the end.
    const auto first = std::ranges::find(nodes, NodeState::CLAIMABLE, &NodeBehavior::State);
    const auto beside = std::find_if(first, nodes.end(), [first](const NodeBehavior* node) {
        return node->State() == NodeState::CLAIMABLE && node->GetPlace().track != (*first)->GetPlace().track;
    });
    const std::array before{highlighted, highlightedBeside};
    highlighted = first == nodes.end() ? nullptr : *first;
    highlightedBeside = beside == nodes.end() ? nullptr : *beside;
    for (NodeBehavior* node : before) {
        // Only cards that lose their highlight are stopped. One that keeps it goes on undisturbed,
        // since PlayClaimableAnimation ignores a second call.
        if (node && node != highlighted && node != highlightedBeside) node->StopClaimableAnimation();
    }
    for (NodeBehavior* node : {highlighted, highlightedBeside}) {
        if (node) node->PlayClaimableAnimation(delay);
    }
}

// --- Along the road --------------------------------------------------------------------------------------------------

void ProgressionController::BuildNavigation(SceneObject& room, float nameHeight) {
    // The road must exist already, as its Moved signal is used here.
    previous = BuildWay(room, true, nameHeight);
    next = BuildWay(room, false, nameHeight);
    // The goal is read when the button is clicked, because it changes while the road moves.
    previous.button->SetClickCallback([this] { ShowNode(previous.goal); });
    next.button->SetClickCallback([this] { ShowNode(next.goal); });
    news.push_back(road->Moved.Subscribe([this](Vector2) { CalculateNextAndPrevious(); }));
}

// Both sides are built alike and mirrored: side 0 is the left edge and 1 the right, with the
// button 8 inside. The sign stays hidden until there is a goal.
ProgressionController::Way ProgressionController::BuildWay(SceneObject& room, bool isLeft, float nameHeight) {
    const float side = isLeft ? 0 : 1;
    BasicButton& button = AddBasicButton(room, "");
    button.object.Rect().SetSize({62, 78});
    button.object.Rect().SetCorner({side, 0.5F}, {isLeft ? 8.0F : -8.0F, 0});
    AddArrow(button, isLeft);
    SceneObject& sign = AddRectangle(button.object, "Goal", {186, 32});
    sign.Rect().SetAnchors({side, 0.5F});
    sign.Rect().SetPivot({side, 0.5F});
    sign.Rect().SetAnchoredPosition({0, nameHeight});
    Image& ground = sign.Add<Image>("interface/tab");
    ground.color = style::EDGE.WithAlpha(0.92F);  // it lies over the road
    Text& name = AddLabel(sign, "", style::SMALL_SIZE);
    name.color = style::MARK;
    name.style.smallestSize = 10;
    name.rect.Stretch(8, 2, 8, 2);
    sign.SetActive(false);
    return {&button, &name, nullptr};
}

void ProgressionController::CalculateNextAndPrevious() {
    // The position runs from 0 at the left end to 1 at the right; within a hundredth of an end
    // there is nothing more to scroll to.
    constexpr float EPSILON = 0.01F;
    const bool isLong = road->content->Rect().Width() > road->object.Rect().Width();
    // A finger draws the road itself, and there they would lie over its cards.
    const bool hasArrows = isLong && !gameManager.screenManager->IsScreenSmall();
    // Goals are found on small screens too; only the arrows and their signs are left out there.
    SetGoal(previous, isLong && road->Position().x > EPSILON ? FindGoal(-1) : nullptr);
    SetGoal(next, isLong && road->Position().x < 1 - EPSILON ? FindGoal(1) : nullptr);
    previous.button->object.SetActive(hasArrows && previous.goal);
    next.button->object.SetActive(hasArrows && next.goal);
    // Scrolling can bring a figure into sight or take it out.
    MoveFirstCharacter();
}

void ProgressionController::SetGoal(Way& way, const NodeBehavior* goal) const {
    // This runs on each movement of the road, so the text is made anew only for another goal.
    if (std::exchange(way.goal, goal) == goal) return;
    const bool hasRoom = !gameManager.screenManager->IsScreenSmall();  // on a phone it would lie over a card
    way.name->object.Parent()->SetActive(goal && hasRoom);
    if (!goal) return;
    std::string name = GetNavigationNodeName(*goal);
    // FindGoal passes over nodes without a name, except for the last one of a season, and that
    // gets this general text.
    if (name.empty()) name = Translate(object, "BattlePass/Progression/NextTier");
    way.name->SetText(&way == &previous ? "‹ " + name : name + " ›");
}

// How far the node is from the middle of the view, negative to the left. With a view of 400 on a
// road of 1000 at position 0.5, the middle lies at 300 + 200 = 500, so a node at 650 is 150 away.
float ProgressionController::WayTo(const NodeBehavior& node) const {
    const float view = road->object.Rect().Width();
    return GetNodePosition(node) - (road->content->Rect().Width() - view) * road->Position().x - view / 2;
}

bool ProgressionController::IsInSight(const NodeBehavior& node) const {
    // A sliver is enough: with a view of 400 and a card of 100, everything nearer than 250 is in
    // sight.
    return std::abs(WayTo(node)) < (road->object.Rect().Width() + node.object.Rect().Width()) / 2;
}

// At most one figure moves, the first in sight that can, and none while a dialog is open.
void ProgressionController::MoveFirstCharacter() const {
    bool isFree = gameManager.dialogManager->CloseablesCount() == 0;
    for (NodeBehavior* node : nodes) {
        const bool moves = isFree && node->HasCharacter() && IsInSight(*node);
        node->SetCharacterAnimationEnabled(moves);
        if (moves) isFree = false;
    }
}

// Takes -1 for left and 1 for right, so that a way below zero lies on the wrong side. Nodes in
// sight, farther away or without a name are passed over.
const NodeBehavior* ProgressionController::FindGoal(float direction) const {
    const NodeBehavior* nearest = nullptr;
    float shortest = 0;
    for (const NodeBehavior* node : nodes) {
        const float way = WayTo(*node) * direction;
        if (way < 0 || IsInSight(*node) || (nearest && way > shortest) || GetNavigationNodeName(*node).empty())
            continue;
        nearest = node;
        shortest = way;
    }
    // To the right a season leads at least to its last reward, even when no named node is left on
    // the way.
    const bool endsSeason = !nearest && direction > 0 && !nodes.empty() && nodes.back()->GetPlace().isInSeason;
    return endsSeason && !IsInSight(*nodes.back()) ? nodes.back() : nearest;
}

// An empty name means that the arrows do not stop there. The highlight goes before all else. The
// medal road names just the current and the next node; a season also names characters and skins
// that are not yet claimed.
std::string ProgressionController::GetNavigationNodeName(const NodeBehavior& node) const {
    if (&node == highlighted) return Translate(object, "Event/Progression/ClaimNode");
    const auto goal = std::ranges::find(nodes, NodeState::UNCLAIMABLE, &NodeBehavior::State);
    // The next node is the first one still out of reach, in the order of the road.
    const bool isNext = goal != nodes.end() && *goal == &node;
    if (!node.GetPlace().isInSeason) {
        if (&node == CurrentNode()) return Translate(object, "Event/Progression/CurrentNode");
        return isNext ? Translate(object, "Event/Progression/NextNode") : "";
    }
    if (&node == CurrentNode() || (isNext && !node.GetPlace().isRepeatable)) {
        return Translate(object, "BattlePass/Progression/CurrentTier");
    }
    const ConfigurationManager& configuration = *Shared().configurationManager;
    const bool isSpecial =
        configuration.IsCharacter(node.GetMetaID()) || IsSkin(configuration.GetConfigData(node.GetMetaID()));
    if (!isSpecial || node.State() == NodeState::CLAIMED) return "";
    return Translate(object, LocalizationManager::MakeMetaNameLocID(node.GetMetaID(), configuration));
}

/// The last that the player is beyond now.
const NodeBehavior* ProgressionController::CurrentNode() const {
    const int value = GetCurrentValue();
    // Searched from the end, so the goals should rise along the road: with 10, 20 and 30, a value
    // of 25 finds 20. Below the first goal there is no current node.
    const auto last = std::find_if(nodes.rbegin(), nodes.rend(), [value](const NodeBehavior* node) {
        return node->GetPlace().node.counterminimum() <= value;
    });
    return last == nodes.rend() ? nullptr : *last;
}

float ProgressionController::GetNodePosition(const NodeBehavior& node) const {
    // Measured from the left edge of the content, so that scrolling does not change it. It is
    // right only once the layout is done.
    const Vector2 place = node.transform.ToWorld(node.object.Rect().Area().Centre());
    return road->content->transform.ToLocal(place).x - road->content->Rect().Area().x;
}

void ProgressionController::ShowNode(const NodeBehavior* node, float delay) {
    constexpr float SECONDS = 0.75F;
    const float view = road->object.Rect().Width();
    const float hidden = road->content->Rect().Width() - view;
    // Done before the way out, so the arrows are right even if there is no node or the whole road
    // fits into view.
    CalculateNextAndPrevious();
    if (!node || hidden <= 0) return;
    // Puts the node in the middle where the ends allow it: with a view of 400 on a road of 1000, a
    // node at 650 gives (650 - 200) / 600 = 0.75. Near the ends the clamp holds the road at 0 or
    // 1.
    const float to = std::clamp((GetNodePosition(*node) - view / 2) / hidden, 0.0F, 1.0F);
    // Otherwise two tweens would pull at the same position.
    navigation.Kill();
    navigation = Tween(
                     scene, [this] { return Tween::Values{road->Position().x}; },
                     [this](const Tween::Values& now) { road->SetHorizontalPosition(now[0]); }, {to}, SECONDS)
                     .SetTarget(object)
                     .SetDelay(delay)
                     .SetEase(Ease::OUT_EXPO);
}

// --- Taking a reward -------------------------------------------------------------------------------------------------

void ProgressionController::OnClaimStarted(NodeBehavior& node) {
    Closeable& spinner = gameManager.dialogManager->ShowLoadingSpinner();
    // Copied, because the card may be destroyed by a rebuild before the reply is here.
    const Claim claim{eventData->id(), node.NodeID(), node.GetPlace().track, node.Rewards()};
    gameManager.backendService->CallFunction(
        "ClaimProgressionNode",
        AddConfigurationVersion(
            gameManager,
            {{"eventID", claim.eventID}, {"nodeID", claim.nodeID}, {"trackID", static_cast<int>(claim.track)}}),
        [this, claim, &hub = gameManager, shown = Ref<SceneObject>(&object), spinner = Ref<Closeable>(&spinner),
         owner = gameManager.backendService->GetPlayerID()](const DataWrapper& reply) {
            if (spinner) spinner->Close();
            // The reply belongs to the player who asked; after a change of account it must not be
            // booked for another.
            if (owner != hub.backendService->GetPlayerID()) return;
            const bool isDone = DrovanBackendService::IsSuccess(reply);
            // Booked before asking whether the road is still there, through the hub that was
            // captured for this and not through the controller.
            if (isDone) CountClaim(*hub.metagameManager, claim, reply);
            // The controller itself is used only after this check.
            if (shown) isDone ? OnClaimed(claim, reply) : ShowClaimError(reply);
        });
}

/// Also when the road is no longer there to show it.
void ProgressionController::CountClaim(MetagameManager& metagame, const Claim& claim, const DataWrapper& reply) {
    // Works on its arguments alone, since the controller may be gone. The news is raised last, so
    // that listeners find currency, inventory and claim count already up to date.
    metagame.CreditTradeItems(claim.rewards);
    metagame.ParseCurrencyAndChestData(reply, claim.eventID + "." + claim.nodeID);
    metagame.ParseMetaGameInventory(reply);
    if (UserEventData* state = metagame.FindUserEventData(claim.eventID)) {
        const std::string id = MetagameManager::NodeAndTrackToClaimID(claim.nodeID, claim.track);
        // This count moves the goal of a repeatable reward and marks any other as claimed.
        state->ClaimCount.Set(id, state->TimesClaimed(id) + 1);
    }
    metagame.EventChanged.Raise(claim.eventID);
}

void ProgressionController::OnClaimed(const Claim& claim, const DataWrapper& reply) {
    // The road may have been built anew meanwhile.
    const auto node = std::ranges::find_if(nodes, [&claim](const NodeBehavior* other) {
        // The same node can have a card on each track, so the ID alone is not enough.
        return other->NodeID() == claim.nodeID && other->GetPlace().track == claim.track;
    });
    if (eventData->id() != claim.eventID || node == nodes.end()) return;
    NodeBehavior& taken = **node;
    const bool isCredited = reply.GetBoolean("credited");
    const bool hasDialog = isCredited && FindSubstitute(reply, taken.GetMetaID());
    if (isCredited) ShowClaimed(taken, reply);
    // Another reward was taken, so the present highlight stays and the road does not move.
    if (&taken != highlighted && &taken != highlightedBeside) return;
    // On the medal road one sees money arrive first.
    const bool isMoney = Shared().configurationManager->GetConfigData(taken.GetMetaID()).has_currencydata();
    // Two seconds for money on the medal road, none in a season or for other things.
    const float delay = isCredited && isMoney && !taken.GetPlace().isInSeason ? 2.0F : 0.0F;
    // Stopped first, so that a repeatable reward that can be taken again starts its highlight
    // anew.
    taken.StopClaimableAnimation();
    TryPlayFirstClaimableNodeAnimation(delay);
    // Behind a dialog the road stays where it is. Without a further claimable reward the goal is
    // null, and only the arrows are worked out again.
    if (!hasDialog) ShowNode(highlighted, delay);
}

/// What the player has already comes as something else, and they are told so.
void ProgressionController::ShowClaimed(NodeBehavior& node, const DataWrapper& reply) {
    const NodeBehavior::Counters counters{coins->object, gems->object};
    // It may run only when the dialog has been answered, so it keeps its own copy of the reply and
    // asks whether the card still exists.
    const auto complete = [taken = Ref<SceneObject>(&node.object), reply, counters] {
        if (taken) taken->Get<NodeBehavior>().CompleteClaim(reply, counters);
    };
    const ConfigurationManager& configuration = *Shared().configurationManager;
    const auto instead = FindSubstitute(reply, node.GetMetaID());
    // Nothing was replaced, so the reward is shown at once.
    if (!instead) return complete();
    const std::string name = Translate(object, LocalizationManager::MakeMetaNameLocID(node.GetMetaID(), configuration));
    gameManager.dialogManager->ShowOneButton(
        Translate(object, instead->title),
        Translate(object, instead->body, {{"itemName", name}, {"count", instead->count}}),
        Translate(object, "Generic/OK"), complete, complete, false);
}

/// None for what came as it was promised.
std::optional<ProgressionController::Substitute> ProgressionController::FindSubstitute(const DataWrapper& reply,
                                                                                       MetaID promised) const {
    const ::ConfigData::ConfigData& entry = Shared().configurationManager->GetConfigData(promised);
    const OpenChestModel chests(reply);
    // Whoever was promised a chest gets what was promised, and an empty reply has nothing to tell.
    if (IsChest(entry) || chests.openChestDatas.empty()) return std::nullopt;
    const bool isUnique = IsAbilityOrCharacter(entry) || IsSkin(entry);
    const OpenChestModel::OpenChestData& first = chests.openChestDatas.front();
    // A chest came though none was promised; the body depends on whether the item is an ability,
    // character or skin, or something else.
    if (first.chestType != MetaID::UNINITIALIZED) {
        return Substitute{"Event/ChestInstead/Title",
                          isUnique ? "Event/ChestInstead/Body" : "Event/ChestInstead/AlreadyOwned"};
    }
    // Only these unique items are replaced by scrolls, seen by a first entry with something
    // unspent: 25 unspent puts "25" into the text. Without it, the item came as promised.
    const bool isScrolls =
        isUnique && first.rewardList && !first.rewardList->empty() && first.rewardList->front().unspent > 0;
    if (!isScrolls) return std::nullopt;
    const auto scrolls = static_cast<int>(first.rewardList->front().unspent);
    return Substitute{"Event/ScrollsInstead/Title", "Event/ScrollsInstead/Body",
                      gameManager.stringFormatManager->FormatInt(scrolls)};
}

void ProgressionController::ShowClaimError(const DataWrapper& reply) {
    const bool isSeason = eventData->has_battlepassdisplay();
    const std::string reason = DrovanBackendService::GetErrorMessage(reply);
    Log().Error("{0}.OnClaimStarted: failed with message: {1}\nClient thinks it has {2} {3}",
                isSeason ? "BattlePassController" : "MedalRoadController", reason, GetCurrentValue(),
                isSeason ? "keys" : "medals");
    // Runs after the message: it loads the player's data again and builds the road from it, so
    // that client and server agree. The hub is captured apart, because the road may be gone by
    // then.
    const auto reload = [this, &hub = gameManager, shown = Ref<SceneObject>(&object)] {
        Closeable& spinner = hub.dialogManager->ShowLoadingSpinner();
        hub.backendService->LoadUserData([this, shown, spinner = Ref<Closeable>(&spinner)](const DataWrapper&) {
            if (spinner) spinner->Close();
            // The order matters: IsActive may be asked only while the object exists.
            if (!shown || !IsActive()) return;
            Log().Warn("{0}.ReloadUserData: got eventData, refreshing UI",
                       eventData->has_battlepassdisplay() ? "BattlePassController" : "MedalRoadController");
            SetEvent(eventData);
        });
    };
    const std::string title = isSeason ? "BattlePass/Dialog/ErrorClaimingTier" : "MedalRoad/Dialog/ErrorClaimingNode";
    // The body key is the title key with "Message" added, such as
    // "MedalRoad/Dialog/ErrorClaimingNodeMessage". A reason from the server is translated as a key
    // of its own and follows on a new line.
    gameManager.dialogManager->ShowOneButton(
        Translate(object, title),
        Translate(object, title + "Message") + "\n" + (reason.empty() ? "" : Translate(object, reason)),
        Translate(object, "Generic/OK"), reload, reload, false);
}

}  // namespace zandrel
