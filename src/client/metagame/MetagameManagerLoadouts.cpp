#include <algorithm>

#include "ConfigData.pb.h"
#include "Configuration.pb.h"

#include "accounts/DataWrapper.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/metagame/MetagameManager.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

using Items = CharacterLoadout::Items;

const Items DEFAULT_PLAYER_EMOTES = {MetaID::EMOTE_DEFAULT_COOL, MetaID::EMOTE_DEFAULT_LAUGH,
                                     MetaID::EMOTE_DEFAULT_ANGRY, MetaID::EMOTE_DEFAULT_VERY_SAD};

std::optional<Items> ReadItems(const DataWrapper& loadout, const char* name) {
    if (!loadout.ContainsKey(name)) return std::nullopt;
    Items items;
    for (const std::int64_t item : loadout.GetNumberList(name).value_or(std::vector<std::int64_t>{}))
        items.push_back(static_cast<MetaID>(item));
    return items;
}

/// The chosen items, then whatever else the player has, each once.
Items FillSlots(Items chosen, std::size_t slots, const Items& owned) {
    chosen.resize(slots, MetaID::UNINITIALIZED);
    auto candidate = owned.begin();
    for (MetaID& slot : chosen) {
        if (slot != MetaID::UNINITIALIZED) continue;
        candidate = std::find_if(candidate, owned.end(),
                                 [&](MetaID item) { return std::ranges::find(chosen, item) == chosen.end(); });
        if (candidate == owned.end()) break;
        slot = *candidate++;
    }
    return chosen;
}

std::vector<int> Numbers(const Items& items) {
    std::vector<int> numbers;
    for (const MetaID item : items)
        numbers.push_back(static_cast<int>(item));
    return numbers;
}

}  // namespace

void MetagameManager::ReadLoadouts(const DataWrapper& document) {
    characterLoadouts.clear();
    const auto loadouts = document.GetChildData("characterLoadout");
    if (!loadouts) {
        Log().Error("ParseCharacterLoadouts did not receive characterLoadout");
        return;
    }
    for (const std::string& key : loadouts->GetKeys()) {
        const auto number = key == "player" ? std::optional(0) : ParseNumber<int>(key);
        const auto loadout = loadouts->GetChildData(key);
        if (!number || !loadout) {
            Log().Error("Error parsing characterLoadout data, key {0} is not 'player' or a parse-able int", key);
            continue;
        }
        characterLoadouts[static_cast<MetaID>(*number)] = {
            .equippedEmotes = ReadItems(*loadout, "equippedEmotes"),
            .equippedMarks = ReadItems(*loadout, "equippedMarks"),
            .equippedTombstone = static_cast<MetaID>(loadout->GetNumberOrDefault("equippedTombstone", 0))};
    }
}

EquippedEmotes MetagameManager::GetEquippedEmotes(MetaID character) const {
    const auto chosen = [this](MetaID whose) {
        const auto loadout = characterLoadouts.find(whose);
        return loadout == characterLoadouts.end() ? std::nullopt : loadout->second.equippedEmotes;
    };
    return {
        .PlayerEmotes = FillSlots(chosen(MetaID::UNINITIALIZED).value_or(DEFAULT_PLAYER_EMOTES), LOADOUT_SLOTS, {}),
        .GuardianEmotes = FillSlots(chosen(character).value_or(Items{}), LOADOUT_SLOTS, GetUnlockedEmotes(character))};
}

EquippedMarks MetagameManager::GetEquippedMarks(MetaID character) const {
    Items chosen;
    Items owned;
    for (const MetaID whose : {character, MetaID::UNINITIALIZED}) {
        const auto loadout = characterLoadouts.find(whose);
        if (loadout != characterLoadouts.end() && loadout->second.equippedMarks) {
            chosen.insert(chosen.end(), loadout->second.equippedMarks->begin(), loadout->second.equippedMarks->end());
        }
        const Items unlocked = GetUnlockedMarks(whose);
        owned.insert(owned.end(), unlocked.begin(), unlocked.end());
    }
    return {.PlayerMarks = Items(LOADOUT_SLOTS, MetaID::UNINITIALIZED),
            .CharacterMarks = FillSlots(std::move(chosen), LOADOUT_SLOTS, owned)};
}

MetaID MetagameManager::GetEquippedTombstone(MetaID character) const {
    const auto loadout = characterLoadouts.find(character);
    const MetaID chosen =
        loadout == characterLoadouts.end() ? MetaID::UNINITIALIZED : loadout->second.equippedTombstone;
    return FillSlots({chosen}, 1, GetUnlockedTombstones(character)).front();
}

void MetagameManager::SaveEquippedEmotes(MetaID character, const Items& playerEmotes, const Items& characterEmotes) {
    gameManager.backendService->CallFunction("SetEquippedEmotes", {{"playerEmotes", Numbers(playerEmotes)},
                                                                   {"guardianEmotes", Numbers(characterEmotes)},
                                                                   {"guardianMetaId", static_cast<int>(character)}});
    characterLoadouts[character].equippedEmotes = characterEmotes;
    characterLoadouts[MetaID::UNINITIALIZED].equippedEmotes = playerEmotes;
    EquippedEmotesChanged.Raise({playerEmotes, characterEmotes});
}

void MetagameManager::SaveEquippedMarks(MetaID character, const Items& characterMarks,
                                        const std::optional<Items>& playerMarks) {
    DrovanBackendService::Json request = {{"guardianMarks", Numbers(characterMarks)},
                                          {"guardianMetaId", static_cast<int>(character)}};
    if (playerMarks) request["playerMarks"] = Numbers(*playerMarks);
    gameManager.backendService->CallFunction("SetEquippedMarks", request);
    characterLoadouts[character].equippedMarks = characterMarks;
    characterLoadouts[MetaID::UNINITIALIZED].equippedMarks = playerMarks;
    EquippedMarksChanged.Raise({playerMarks.value_or(Items{}), characterMarks});
}

void MetagameManager::SaveEquippedTombstone(MetaID character, MetaID tombstone) {
    gameManager.backendService->CallFunction(
        "SetEquippedTombstone",
        {{"guardianMetaId", static_cast<int>(character)}, {"tombstoneMetaId", static_cast<int>(tombstone)}});
    characterLoadouts[character].equippedTombstone = tombstone;
}

Items MetagameManager::GetUnlockedEmotes(MetaID character) const {
    Items unlocked;
    if (!IsInventoryLoaded()) return unlocked;
    for (const auto& entry : Content().configdatas()) {
        if (!entry.has_emotedata() || entry.emotedata().charactermetaid() != character) continue;
        if (entry.emotedata().isdefaultemote() || IsOwned(entry.metaid())) unlocked.push_back(entry.metaid());
    }
    return unlocked;
}

Items MetagameManager::GetUnlockedMarks(MetaID character) const {
    Items unlocked;
    for (const auto& entry : Content().configdatas()) {
        if (!entry.has_markdata() || entry.markdata().charactermetaid() != character) continue;
        if (IsOwned(entry.metaid())) unlocked.push_back(entry.metaid());
    }
    return unlocked;
}

Items MetagameManager::GetUnlockedTombstones(MetaID character) const {
    Items unlocked;
    if (!IsInventoryLoaded()) return unlocked;
    for (const auto* entry : Shared().configurationManager->GetTombstones(character)) {
        if (entry->tombstonedata().isdefaulttombstone() || IsOwned(entry->metaid()))
            unlocked.push_back(entry->metaid());
    }
    return unlocked;
}

}  // namespace zandrel
