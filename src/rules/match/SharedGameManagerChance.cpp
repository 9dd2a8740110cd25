// Ids, and the draws that client and server must make alike.

#include "core/Clock.h"
#include "rules/configuration/GameData.h"
#include "rules/match/IGameManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"
#include "schema/ObjectKinds.h"

namespace zandrel {

// Each kind of AI player draws from its own generator, which is what lets IsAIPlayerId tell the
// two apart by id alone.
std::uint16_t SharedGameManager::GetNewAIPlayerServerObjectID(bool isSmartAI) {
    return isSmartAI ? smartServerAIPlayerObjectIDGenerator.Generate() : serverAIPlayerObjectIDGenerator.Generate();
}

// With includeSmartAIs false, the id of a smart AI gives false, so a caller that means both kinds
// has to pass true.
bool SharedGameManager::IsAIPlayerId(int id, bool includeSmartAIs) const {
    return serverAIPlayerObjectIDGenerator.Contains(id) ||
           (includeSmartAIs && smartServerAIPlayerObjectIDGenerator.Contains(id));
}

namespace {

/// Neighbours lie far apart afterwards, and no two numbers become the same.
std::uint32_t Scramble(std::uint32_t number) {
    // A shift binds tighter than an xor, so this reads number ^ (number >> 16). Such an xor can be
    // undone, and so can multiplying by an odd number modulo 2^32, which is why two inputs never
    // meet. An even factor would break that.
    number = (number ^ number >> 16U) * 0x7FEB352DU;
    number = (number ^ number >> 15U) * 0x846CA68BU;
    return number ^ number >> 16U;
}

}  // namespace

// Similar seeds would give similar first draws, such as that of the map.
std::uint32_t SharedGameManager::NewSeedFromClock() const {
    const std::int64_t now = platformGameManager.GetClock().UtcMilliseconds();
    // The SimpleRNG here is a throwaway that only turns the time into a number, so the shared
    // simpleRNG keeps its state. Scramble gives 0 for 0 and for nothing else, so the line below
    // replaces a single case.
    const std::uint32_t seed = Scramble(SimpleRNG().SetSingleSeedFromSystemTime(now));
    return seed != 0 ? seed : 1;  // 0 would leave the generator as it was
}

// The clock decides here, so two machines that both call this would part ways. A peer that must
// draw alike calls SetSeedForModeChange with the number chosen on the other side.
void SharedGameManager::InitializeSeedForModeChange() {
    SetSeedForModeChange(NewSeedFromClock());
}

std::uint32_t SharedGameManager::SetSeedForModeChange(std::uint32_t seed) {
    seedForModeChange = seed;
    simpleRNG.SetSeed(seed, seed);
    // UpdateTemplateCRC adds to this sum, so two sides agree only if they share the seed as well
    // as the objects. Setting a seed in the middle of a match drops what was added so far.
    templateAndServerIDCRC = seed;
    return seed;
}

void SharedGameManager::InitializeItemBags() {
    // Clearing comes before the mode check, so that a change from defense to another mode leaves
    // no old items behind.
    bagOfRareItems.Clear();
    if (!IsDefenseMode()) return;
    // The bag gets 4 + 3 + 3 = 10 entries, and these counts alone set the mix.
    bagOfRareItems.AddRange(std::vector<MetaID>(4, MetaID::ABILITY_CATAPULT));
    bagOfRareItems.AddRange(std::vector<MetaID>(3, MetaID::ABILITY_TURRET));
    bagOfRareItems.AddRange(std::vector<MetaID>(3, MetaID::ABILITY_RETRACTABLE_TURRET));
}

MetaID SharedGameManager::GetRandomPossibleItemForDroppedItem(ObjectType droppedItemType) {
    const bool isRare =
        droppedItemType == ObjectType::DROPPED_ITEM_RARE || droppedItemType == ObjectType::DROPPED_ITEM_EPIC;
    // Outside defense mode the bag is empty, and rare and epic drops take the same path as the
    // others. The same happens in defense once the bag has run out.
    if (isRare && bagOfRareItems.Count() > 0) return bagOfRareItems.Grab();
    return gameData->GetRandomPossibleItemForDroppedItem(droppedItemType);
}

std::vector<MetaID> SharedGameManager::GetRandomContentForInGameChest(ObjectType chestType) {
    if (chestType != ObjectType::INGAME_CHEST_AIRDROP) {
        const ObjectType item = DroppedItemOfChest(chestType);
        // A chest without a dropped item of its own counts as an ordinary one, so the result holds
        // exactly one item.
        return {
            GetRandomPossibleItemForDroppedItem(item == ObjectType::UNINITIALIZED ? ObjectType::DROPPED_ITEM : item)};
    }
    std::vector<MetaID> items;
    // Each rare draw can take an item out of the bag, so the order of this list is part of what
    // both sides must share.
    for (const ObjectType type : {ObjectType::DROPPED_ITEM_RARE, ObjectType::DROPPED_ITEM_LEGENDARY,
                                  ObjectType::DROPPED_ITEM, ObjectType::DROPPED_ITEM}) {
        items.push_back(GetRandomPossibleItemForDroppedItem(type));
    }
    // Until here the first two places hold the rare and the legendary item. The shuffle comes
    // after all four draws, so that a place no longer tells the kind.
    ShuffleList(items);
    return items;
}

namespace {

struct CharacterNames {
    ObjectType character;
    std::vector<const char*> names;
};

const std::vector<const char*>* NamesFor(ObjectType character) {
    // The table is static, so the pointer handed out stays valid after the call.
    static const CharacterNames ALL[] = {
        {ObjectType::ALCHEMIST, {"MaskedGenius", "PotionMaster", "Alchemist"}},
        {ObjectType::ARCHER, {"SwiftArcher", "SharpArcher", "Alacritous", "AstuteArcher"}},
        {ObjectType::AZTEC, {"PoisonTracker", "LumaHuntress", "HighPriestess"}},
        {ObjectType::FALCONER, {"Hawkish", "DiveBomber", "FeatherFriend", "Falconer"}},
        {ObjectType::ICE_PRINCESS, {"CoolPrincess", "IcyRoyal", "ColdRegent"}},
        {ObjectType::MECHANIC, {"Hammersmith", "HandyMechanic", "Repairman"}},
        {ObjectType::NINJA, {"Stealthy", "Shadowy", "QuietFeet"}},
        {ObjectType::REAPER, {"LifeStealer", "Resurrected", "FellGeneral"}},
        {ObjectType::ROGUE, {"SneakyRogue", "SilentRogue", "StealthyRogue", "QuickWitted"}},
        {ObjectType::SHAMAN, {"WildShaman", "FeralShaman", "Cunning"}},
        {ObjectType::WARRIOR, {"ValiantWarrior", "VigorousWarrior", "FierceWarrior", "Indomitable"}},
        {ObjectType::WIZARD, {"Part-TimeWiz", "PyroWizard", "WilyWizard", "SneakyWizard"}},
        {ObjectType::DURGA, {"Avatar", "Deeva", "Multitasker", "Empowered"}},
        {ObjectType::HOOKSHOT, {"Enticing", "Grappler", "Chaining", "DragonLady"}},
    };
    for (const CharacterNames& entry : ALL) {
        if (entry.character == character) return &entry.names;
    }
    return nullptr;
}

}  // namespace

std::string SharedGameManager::ChooseRandomPlayerName(ObjectType characterType) {
    const std::vector<const char*>* names = NamesFor(characterType);
    // A character without a list falls back to its type name and skips this draw, so simpleRNG
    // advances one step less for it.
    const std::string name = names ? simpleRNG.GetElementFromList(*names) : NameOf(characterType);
    // Both ends count, which makes 1001 endings, such as Hawkish0 to Hawkish1000. Nothing here
    // compares the result with names already given, so two players may get the same one.
    return name + std::to_string(simpleRNG.GetIntFromInclusiveRange(0, 1000));
}

}  // namespace zandrel
