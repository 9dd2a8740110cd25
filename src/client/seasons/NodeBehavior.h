#pragma once

#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/metagame/MetagameManager.h"
#include "core/Signal.h"
#include "engine/animation/Sequence.h"
#include "engine/scene/SceneObject.h"
#include "schema/Messages.h"

namespace zandrel {

class AddressableCharacterAnimation;
class DataWrapper;
class ElementGroup;
class Image;

/// One reward on the way through a season or along the medal road. The screen decides how it stands, and claims it.
class NodeBehavior final : public ClientManagerBehaviour {
public:
    enum class NodeState {
        NONE,
        UNCLAIMABLE,
        CLAIMABLE,
        CLAIMED,
        LOCKED,  // the second track is not bought
    };
    struct Place {
        const ::ProgressionEvents::ProgressionNode& node;
        int index = 0;
        MetagameManager::Track track = MetagameManager::FREE_TRACK;
        /// The last one comes again and again.
        bool isRepeatable = false;
        bool isInSeason = false;
    };

    NodeBehavior(const Place& stands, Vector2 size);

    const Place& GetPlace() const { return place; }
    /// Its last reward, by which it is drawn and called.
    MetaID GetMetaID() const { return metaID; }
    std::string NodeID() const;
    /// All that it gives.
    std::vector<MetaID> Rewards() const;

    void SetState(NodeState newState);
    NodeState State() const { return state; }

    /// The player has touched a reward that can be taken.
    Signal<NodeBehavior&> ClaimStarted;
    struct Counters {
        SceneObject& coins;
        SceneObject& gems;
    };
    /// It was taken: shows what came of it. Money that was promised flies to its counter.
    void CompleteClaim(const DataWrapper& reply, const Counters& counters);

    /// Calls for attention until it is taken, from so many seconds on.
    void PlayClaimableAnimation(float delay = 0);
    void StopClaimableAnimation();
    /// A guardian, or somebody in a new look, who can move.
    bool HasCharacter() const { return character; }
    void SetCharacterAnimationEnabled(bool enabled) const;

private:
    void Build(Vector2 size);
    void StartClaim();
    bool TryShowCharacterSkinRequirement();
    std::string NameOfReward() const;
    void ShowInformation(const char* message);

    Place place;
    MetaID metaID = MetaID::UNINITIALIZED;
    int rewardCount = 0;
    NodeState state = NodeState::NONE;

    ElementGroup* card = nullptr;
    SceneObject* seal = nullptr;
    SceneObject* lock = nullptr;
    SceneObject* frame = nullptr;
    SceneObject* takeSign = nullptr;
    AddressableCharacterAnimation* character = nullptr;
    SceneObject* picture = nullptr;
    Image* light = nullptr;
    bool isHighlighted = false;
    Sequence highlight;
};

/// Whether a step has something on this track.
bool ProgressionNodeHasTrackIndex(const ::ProgressionEvents::ProgressionNode& node, MetagameManager::Track track);

}  // namespace zandrel
