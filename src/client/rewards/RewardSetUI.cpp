/*
 * Lays out a row with a picture and an amount for coins, gems and two kinds of keys, plus a label
 * for prizes of other names. The constructor builds everything once, and SetRewards then only
 * switches pairs on or off and rewrites texts, so one instance can show one set after another.
 */
#include "client/rewards/RewardSetUI.h"

#include <array>
#include <utility>

#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

RewardSetUI::RewardSetUI(float size) {
    static constexpr std::array<std::pair<const char*, const char*>, 4> PICTURES{{
        {"coins", "items/coins"},
        {"gems", "items/gems"},
        {"regularKeys", "items/regular-keys"},
        {"victoryKeys", "items/victory-keys"},
    }};
    object.Add<RowLayout>(size * 0.5F).spread = LayoutAlign::MIDDLE;
    for (const auto& [name, picture] : PICTURES) {
        SceneObject& pair = object.Child(name);
        pair.Add<RowLayout>(size * 0.15F);
        SceneObject& icon = AddRectangle(pair, "Icon", {size, size});
        icon.Add<LayoutSize>(size, size);
        icon.Add<Image>(picture);
        pairs[name] = {&pair, &AddTitle(pair, "", size * 0.6F)};
    }
    prizeText = &AddLabel(object, "", size * 0.45F);
    Clear();
}

void RewardSetUI::SetRewards(const Prizes& prizes) {
    std::string others;
    // Pairs left over from the last call go dark first, since the loop below only turns on the
    // names it finds; an empty set, as Clear passes, thus hides them all.
    for (const auto& [name, pair] : pairs)
        pair.object->SetActive(false);
    for (const auto& [name, amount] : prizes) {
        if (amount < 1) continue;
        const auto pair = pairs.find(name);
        if (pair == pairs.end()) {
            others += std::to_string(amount) + " " + name;
            continue;
        }
        pair->second.amount->SetText(std::to_string(amount));
        pair->second.object->SetActive(true);
    }
    prizeText->SetText(others);
    prizeText->object.SetActive(!others.empty());
}

void RewardSetUI::Hide() {
    object.SetActive(false);
    Clear();
}

}  // namespace zandrel
