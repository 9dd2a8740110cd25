/*
 * Reads, completes and saves what characters and the player have equipped: emotes, marks and a
 * tombstone. ReadLoadouts fills characterLoadouts from a document, with the player's own entry
 * under MetaID::UNINITIALIZED. The emote and mark getters bring the stored list to length in place
 * and fill a character's empty slots with unlocked items, so reading can change it; the tombstone
 * getter works on a copy. The save methods call the backend and then update the local entry
 * without looking at a result.
 */
#include <algorithm>
#include <utility>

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

// Stands in when the player has no emote list of their own; a saved list that is empty still
// counts as one.
const Items DEFAULT_PLAYER_EMOTES = {MetaID::EMOTE_DEFAULT_COOL, MetaID::EMOTE_DEFAULT_LAUGH,
                                     MetaID::EMOTE_DEFAULT_ANGRY, MetaID::EMOTE_DEFAULT_VERY_SAD};

/// None when something in it is no item.
std::optional<Items> ReadItems(const DataWrapper& loadout, const char* name) {
    const auto numbers = loadout.GetNumberList(name);
    // Checked before the cast, since a number beyond 32 bits could turn into another item. This
    // tests the range only, not whether such an item exists.
    const auto isItem = [](std::int64_t number) { return std::in_range<std::int32_t>(number); };
    // One bad number rejects the whole list, so no slot shifts into the place of another.
    if (!numbers || !std::ranges::all_of(*numbers, isItem)) return std::nullopt;
    Items items;
    for (const std::int64_t number : *numbers)
        items.push_back(static_cast<MetaID>(number));
    return items;
}

/// Up to the first list that cannot be read.
CharacterLoadout ReadLoadout(const std::string& key, const DataWrapper& loadout, LoggerBase& logger) {
    CharacterLoadout read;
    read.equippedTombstone = static_cast<MetaID>(loadout.GetNumberOrDefault("equippedTombstone", 0));
    // Emotes come first, so a bad emote list also leaves the marks unread, while bad marks do not
    // cost the emotes. The tombstone is read before either.
    for (const auto& [name, items] :
         {std::pair{"equippedEmotes", &read.equippedEmotes}, {"equippedMarks", &read.equippedMarks}}) {
        // A missing list stays none, which ChosenOr tells apart from an empty one.
        if (!loadout.ContainsKey(name)) continue;
        *items = ReadItems(loadout, name);
        if (*items) continue;
        logger.Error("Error parsing {0} data, key: {1}, values: {2}", name, key, loadout.BaseData()[name].dump());
        break;
    }
    return read;
}

/// The player's own list, so that changes last.
Items& ChosenOr(Items& otherwise, std::map<MetaID, CharacterLoadout>& loadouts, MetaID character,
                std::optional<Items> CharacterLoadout::*kind) {
    // The result refers either to the list in the map or to the fallback, so the fallback must
    // live as long as the result is used.
    const auto loadout = loadouts.find(character);
    return loadout != loadouts.end() && loadout->second.*kind ? *(loadout->second.*kind) : otherwise;
}

std::vector<int> Numbers(const Items& items) {
    std::vector<int> numbers;
    for (const MetaID item : items)
        numbers.push_back(static_cast<int>(item));
    return numbers;
}

}  // namespace

void MetagameManager::ReadLoadouts(const DataWrapper& document) {
    // Emptied before anything is checked, so a document without loadouts leaves none behind.
    characterLoadouts.clear();
    const auto loadouts = document.GetChildData("characterLoadout");
    if (!loadouts) {
        Log().Error("ParseCharacterLoadouts did not receive characterLoadout");
        return;
    }
    for (const std::string& key : loadouts->GetKeys()) {
        // The player's entry is stored under 0 and looked up elsewhere as MetaID::UNINITIALIZED,
        // so the two must be the same number.
        const auto number = key == "player" ? std::optional(0) : ParseNumber<int>(key);
        const auto loadout = loadouts->GetChildData(key);
        if (!number || !loadout) {
            Log().Error("Error parsing characterLoadout data, key {0} is not 'player' or a parse-able int", key);
            // A bad entry is passed over and the others are still read.
            continue;
        }
        characterLoadouts[static_cast<MetaID>(*number)] = ReadLoadout(key, *loadout, Log());
    }
}

Items& MetagameManager::PadOrCutToLength(std::size_t length, Items& items) {
    // Works in place: at length 4, three items gain one empty slot and six lose their last two.
    items.resize(length, MetaID::UNINITIALIZED);
    return items;
}

// Fills empty slots from left to right with owned items that are not equipped yet. With A, empty,
// C, empty equipped and A, B, C, D owned, the result is A, B, C, D. Slots already filled are never
// changed.
Items& MetagameManager::AutoEquipIntoEmptySlots(Items& equipped, const Items& owned) {
    auto candidate = owned.begin();
    for (MetaID& slot : equipped) {
        if (slot != MetaID::UNINITIALIZED) continue;
        // The search goes on from the last candidate, since those passed over are equipped and
        // stay so. It also sees the slots just filled, so an item listed twice in owned is not
        // equipped twice.
        candidate = std::find_if(candidate, owned.end(),
                                 [&](MetaID item) { return std::ranges::find(equipped, item) == equipped.end(); });
        // Nothing is left to equip, so the remaining slots stay empty.
        if (candidate == owned.end()) break;
        slot = *candidate++;
    }
    return equipped;
}

EquippedEmotes MetagameManager::GetEquippedEmotes(MetaID character) {
    // A copy, because padding below would otherwise have to change the shared defaults.
    Items usual = DEFAULT_PLAYER_EMOTES;
    Items none;
    Items& ofPlayer = ChosenOr(usual, characterLoadouts, MetaID::UNINITIALIZED, &CharacterLoadout::equippedEmotes);
    Items& ofGuardian = ChosenOr(none, characterLoadouts, character, &CharacterLoadout::equippedEmotes);
    // The player's emotes are only brought to length, while empty slots of the guardian are filled
    // as well. The struct receives copies of the lists.
    return {
        .PlayerEmotes = PadOrCutToLength(LOADOUT_SLOTS, ofPlayer),
        .GuardianEmotes =
            AutoEquipIntoEmptySlots(PadOrCutToLength(LOADOUT_SLOTS, ofGuardian), GetUnlockedEmotes(character)),
    };
}

EquippedMarks MetagameManager::GetEquippedMarks(MetaID character) {
    Items none;
    Items& equipped = ChosenOr(none, characterLoadouts, character, &CharacterLoadout::equippedMarks);
    Items owned = GetUnlockedMarks(character);
    const auto append = [](Items& items, const Items& others) {
        items.insert(items.end(), others.begin(), others.end());
    };
    // The player's marks follow the character's own, so they are the first to go in the cut below:
    // at 4 slots, three own marks leave room for one. The inner copy is needed because both sides
    // may be the same list, and a vector must not insert from itself.
    append(equipped, Items(ChosenOr(none, characterLoadouts, MetaID::UNINITIALIZED, &CharacterLoadout::equippedMarks)));
    // Marks tied to the character come first here too, and so are equipped before the general
    // ones.
    append(owned, GetUnlockedMarks(MetaID::UNINITIALIZED));
    // The player's marks are merged into the character's, so PlayerMarks holds nothing but empty
    // slots.
    return {.PlayerMarks = Items(LOADOUT_SLOTS, MetaID::UNINITIALIZED),
            .CharacterMarks = AutoEquipIntoEmptySlots(PadOrCutToLength(LOADOUT_SLOTS, equipped), owned)};
}

MetaID MetagameManager::GetEquippedTombstone(MetaID character) const {
    const auto loadout = characterLoadouts.find(character);
    // A list of one slot lets the filling be shared without touching the stored loadout. If
    // nothing is unlocked, the result is MetaID::UNINITIALIZED.
    Items slot{loadout == characterLoadouts.end() ? MetaID::UNINITIALIZED : loadout->second.equippedTombstone};
    return AutoEquipIntoEmptySlots(slot, GetUnlockedTombstones(character)).front();
}

void MetagameManager::SaveEquippedEmotes(MetaID character, const Items& playerEmotes, const Items& characterEmotes) {
    gameManager.backendService->CallFunction("SetEquippedEmotes", {{"playerEmotes", Numbers(playerEmotes)},
                                                                   {"guardianEmotes", Numbers(characterEmotes)},
                                                                   {"guardianMetaId", static_cast<int>(character)}});
    // Set at once, so the getters show the new choice right after the call.
    characterLoadouts[character].equippedEmotes = characterEmotes;
    characterLoadouts[MetaID::UNINITIALIZED].equippedEmotes = playerEmotes;
    EquippedEmotesChanged.Raise({playerEmotes, characterEmotes});
}

void MetagameManager::SaveEquippedMarks(MetaID character, const Items& characterMarks,
                                        const std::optional<Items>& playerMarks) {
    DrovanBackendService::Json request = {{"guardianMarks", Numbers(characterMarks)},
                                          {"guardianMetaId", static_cast<int>(character)}};
    // Without player marks the field is left out of the request, which differs from sending an
    // empty list.
    if (playerMarks) request["playerMarks"] = Numbers(*playerMarks);
    gameManager.backendService->CallFunction("SetEquippedMarks", request);
    characterLoadouts[character].equippedMarks = characterMarks;
    characterLoadouts[MetaID::UNINITIALIZED].equippedMarks = playerMarks;
    // Listeners get an empty list where no player marks were given.
    EquippedMarksChanged.Raise({playerMarks.value_or(Items{}), characterMarks});
}

// Unlike the two methods above, this raises no event.
void MetagameManager::SaveEquippedTombstone(MetaID character, MetaID tombstone) {
    gameManager.backendService->CallFunction(
        "SetEquippedTombstone",
        {{"guardianMetaId", static_cast<int>(character)}, {"tombstoneMetaId", static_cast<int>(tombstone)}});
    characterLoadouts[character].equippedTombstone = tombstone;
}

Items MetagameManager::GetUnlockedEmotes(MetaID character) const {
    Items unlocked;
    // Until the inventory is there not even default emotes are given. Otherwise GetEquippedEmotes
    // could fill empty slots with them too early, and in a stored list they would stay.
    if (!IsInventoryLoaded()) return unlocked;
    for (const auto& entry : Content().configdatas()) {
        // MetaID::UNINITIALIZED as the character picks the emotes that name no character.
        if (!entry.has_emotedata() || entry.emotedata().charactermetaid() != character) continue;
        if (entry.emotedata().isdefaultemote() || IsOwned(entry.metaid())) unlocked.push_back(entry.metaid());
    }
    return unlocked;
}

// Marks have no defaults, so ownership alone decides. The order is that of the configuration, and
// it settles which mark fills an empty slot first.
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
    // Waits for the inventory as the emotes do, so a default is not shown in place of an owned
    // tombstone that comes earlier in the list.
    if (!IsInventoryLoaded()) return unlocked;
    for (const auto* entry : Shared().configurationManager->GetTombstones(character)) {
        if (entry->tombstonedata().isdefaulttombstone() || IsOwned(entry->metaid()))
            unlocked.push_back(entry->metaid());
    }
    return unlocked;
}

}  // namespace zandrel
