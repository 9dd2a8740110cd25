#pragma once

#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>

#include "client/app/PlayerPrefs.h"
#include "core/Signal.h"

namespace zandrel {

/// Features that a weak machine can do without, the dearest last. The first one stands for none of them. What the
/// player has chosen is kept; the level answers for features without a choice.
class FeatureLadder {
public:
    /// Choices are stored under the prefix and the name of the feature; one without a name is stored elsewhere.
    FeatureLadder(PlayerPrefs settings, std::string storedPrefix, std::span<const std::string_view> featureNames);

    bool IsEnabled(int feature) const;
    /// False when that was the choice before.
    bool SetEnabled(int feature, bool enabled);
    /// Whoever calls it tells of the change.
    void SetAllEnabled(bool enabled);
    /// Switches on what an older version of the game did not have.
    void EnableNewFeatures();
    // In this run; the stored choices come back with the next one.

    /// The level answers for all.
    void ForgetChoices() { choices.clear(); }
    /// None is left.
    void Forget();
    /// The next level, and after the last one none.
    void StepUp();
    /// Switches off the dearest feature for this run; none is taken away twice, since the player may want it all the
    /// same. False when there is nothing left to take.
    bool Relieve(int cheapest);

    int Level() const { return level; }
    /// False for a new installation.
    bool HasChoices() const { return !choices.empty(); }

    Signal<> Changed;

private:
    std::string StoredName(int feature) const;
    bool IsStoredElsewhere(int feature) const { return names[static_cast<std::size_t>(feature)].empty(); }

    PlayerPrefs prefs;
    std::string prefix;
    std::span<const std::string_view> names;
    std::unordered_map<int, bool> choices;
    std::unordered_set<int> relieved;
    int level = 0;
};

}  // namespace zandrel
