/*
 * Lets the player choose the server region from a row of toggles, with an automatic choice in
 * front. Region pings trickle in from the game server manager, so each frame compares their number
 * with the toggles, rebuilds the row when it has changed, and brings the labels up to date. The
 * choice is read from the player's preferences when a toggle is built, and picking one passes its
 * region code to the game server manager, where an empty code means automatic.
 */
#include "client/lobby/RegionSelectUI.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/connection/GameServerManager.h"
#include "client/ui/BasicToggle.h"
#include "core/Format.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"

namespace zandrel {

namespace {

/// Empty while none has answered.
std::string NearestRegion(const std::map<std::string, int>& pings) {
    std::string nearest;
    for (const auto& [region, ping] : pings) {
        // A negative ping means no answer yet and is passed over. On a tie the earlier region in
        // the map's alphabetical order stays: with eu and us both at 40, eu is nearest.
        if (ping >= 0 && (nearest.empty() || ping < pings.at(nearest))) nearest = region;
    }
    return nearest;
}

}  // namespace

std::string GetPingString(int ping) {
    if (ping < 0) return {};
    // The limits belong to the worse colour: 99 is green, 100 and 199 are orange, 200 is red.
    return Format("\n<color={0}>{1}ms</color>", ping < 100 ? "green" : ping < 200 ? "orange" : "red", ping);
}

void RegionSelectUI::OnCreated() {
    object.Add<RowLayout>();
    OnFrame();
}

/// The list of regions, and how near they are, comes bit by bit.
void RegionSelectUI::OnFrame() {
    const std::size_t numRegions = gameManager.gameServerManager->RegionPings().size();
    // The one extra toggle is the automatic choice, so four regions need five toggles. With fewer
    // than two regions there is nothing to choose and no row is built.
    if (numRegions > 1 && toggles.size() != numRegions + 1) Build();
    for (const RegionSelectToggle& each : toggles) {
        const std::string text = LabelOf(each.regionCode);
        // The label is touched only when its text differs, as this runs on each frame.
        if (each.label->GetText() != text) each.label->SetMarkedText(text);
    }
}

void RegionSelectUI::Build() {
    object.DestroyChildren();
    // The entries point to labels that have just been destroyed with the children, so they have to
    // go as well.
    toggles.clear();
    SceneObject& choices = object.Child("Choices");
    choices.Add<RowLayout>(style::GAP).padding.top = style::GAP;
    auto& group = choices.Add<ToggleGroup>();
    AddRegion(group, "");
    for (const auto& [region, ping] : gameManager.gameServerManager->RegionPings())
        AddRegion(group, region);
}

void RegionSelectUI::AddRegion(ToggleGroup& group, const std::string& regionCode) {
    constexpr Vector2 SIZE{204, 44};
    Toggle& toggle = AddChoice(group.object, "", group);
    LetBeHeard(toggle);
    toggle.object.Add<LayoutSize>(SIZE.x, SIZE.y);
    // Set silently, because otherwise building the row would call SetRegion as if the player had
    // chosen.
    toggle.SetOnSilently(gameManager.playerPrefsManager->GetPrefString(PlayerPrefKey::PHOTON_REGION) == regionCode);
    toggle.Changed.Add([this, regionCode](bool isOn) {
        // A change of choice also reports the toggle that goes off, which must not set its region.
        if (isOn) gameManager.gameServerManager->SetRegion(regionCode, true);
    });
    Text& label = *toggle.object.FindBelow<Text>();
    label.style.size = style::SMALL_SIZE;
    label.style.smallestSize = 10;
    toggles.push_back({regionCode, &label});
}

std::string RegionSelectUI::LabelOf(const std::string& regionCode) const {
    const GameServerManager& servers = *gameManager.gameServerManager;
    if (regionCode.empty()) {
        const std::string best = NearestRegion(servers.RegionPings());
        const std::string name = Translate(object, "Lobby/Region/Automatic");
        return best.empty() ? name : name + "\n(" + GetRegionNameString(best) + ")";
    }
    return GetRegionNameString(regionCode) + GetPingString(servers.RegionPings()[regionCode]);
}

std::string RegionSelectUI::GetRegionNameString(const std::string& regionCode) const {
    // These regions have translated names. Others are shown by their code in capitals, so "jp"
    // becomes "JP".
    for (const char* known : {"us", "sa", "eu", "asia"}) {
        if (regionCode == known) return Translate(object, "Lobby/Region/" + regionCode);
    }
    std::string name = regionCode;
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return name;
}

}  // namespace zandrel
