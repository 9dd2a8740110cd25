/*
 * Decides for numbered features whether they are on: an explicit entry in `choices` wins,
 * otherwise a feature is on up to `level`. The constructor loads the stored choices, SetEnabled
 * changes and stores them, and Relieve overrides them in memory alone. SetEnabled raises no signal
 * itself, so telling of the change is left to its callers.
 */
#include "client/app/FeatureLadder.h"

#include <utility>

namespace zandrel {

FeatureLadder::FeatureLadder(PlayerPrefs settings, std::string storedPrefix,
                             std::span<const std::string_view> featureNames)
    : prefs(settings), prefix(std::move(storedPrefix)), names(featureNames) {
    for (int feature = 1; feature < std::ssize(names); ++feature) {
        if (IsStoredElsewhere(feature) || !prefs.HasKey(StoredName(feature))) continue;
        const bool isEnabled = prefs.GetInt(StoredName(feature)) > 0;
        choices[feature] = isEnabled;
        // The highest feature stored as on sets the level: with 1 on, 2 off and 3 on it becomes 3,
        // and 2 stays off by its own choice.
        if (isEnabled) level = feature;
    }
}

std::string FeatureLadder::StoredName(int feature) const {
    return prefix + std::string(names[static_cast<std::size_t>(feature)]);
}

bool FeatureLadder::IsEnabled(int feature) const {
    const auto choice = choices.find(feature);
    return choice == choices.end() ? level >= feature : choice->second;
}

bool FeatureLadder::SetEnabled(int feature, bool enabled) {
    const auto [choice, isNew] = choices.try_emplace(feature, enabled);
    // A first choice is stored even if it equals what the level gave already.
    if (!isNew && choice->second == enabled) return false;
    choice->second = enabled;
    prefs.SetInt(StoredName(feature), enabled ? 1 : 0);
    return true;
}

void FeatureLadder::SetAllEnabled(bool enabled) {
    for (int feature = 0; feature < std::ssize(names); ++feature) {
        if (!IsStoredElsewhere(feature)) SetEnabled(feature, enabled);
    }
}

void FeatureLadder::EnableNewFeatures() {
    bool isAnyNew = false;
    for (int feature = 1; feature < std::ssize(names); ++feature) {
        if (!IsStoredElsewhere(feature) && !choices.contains(feature)) isAnyNew |= SetEnabled(feature, true);
    }
    if (isAnyNew) Changed.Raise();
}

void FeatureLadder::Forget() {
    ForgetChoices();
    level = 0;
    Changed.Raise();
}

void FeatureLadder::StepUp() {
    level = (level + 1) % static_cast<int>(names.size());
    Changed.Raise();
}

bool FeatureLadder::Relieve(int cheapest) {
    for (int feature = static_cast<int>(names.size()) - 1; feature >= cheapest; --feature) {
        // The insert fails for a feature taken before, so one that the player switched on again is
        // passed over and the next cheaper one is tried.
        if (!IsEnabled(feature) || !relieved.insert(feature).second) continue;
        choices[feature] = false;
        Changed.Raise();
        return true;
    }
    return false;
}

}  // namespace zandrel
