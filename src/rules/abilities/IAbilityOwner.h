#pragma once

namespace zandrel {

class SharedPlayerComponent;
struct StatusEffectInformation;

/// The object behind a `SharedAbilityHandler`, as client and server each have it.
class IAbilityOwner {
public:
    virtual ~IAbilityOwner() = default;

    /// None for whatever is no player.
    virtual const SharedPlayerComponent* GetSharedPlayer() const = 0;
    virtual void OnStatisticsChanged() {}
    virtual void OnHealed(const StatusEffectInformation& /*effect*/, float /*health*/) {}
};

}  // namespace zandrel
