/*
 * Supplies the templates from which the client's objects are built, one for each object type and
 * made when first requested. A template is given a function that calls Build, which sorts the type
 * into projectile, moving figure, ground or standing thing and adds the parts that belong to it.
 * For standing things the server's configured components decide, through a table, which behaviour
 * is added. Apart from that, it picks the decoration picture that a disguised object shows, based
 * on the decorations GameManager has collected.
 */
#include "client/objects/ClientPrefabManager.h"

#include <algorithm>
#include <cstdint>

#include "AbilityEffectData.pb.h"
#include "ObjectData.pb.h"

#include "client/app/GameManager.h"
#include "client/arena/TerrainPictures.h"
#include "client/arena/TileMapManager.h"
#include "client/buildables/DecorationBehavior.h"
#include "client/buildables/DecorationBreakableBehavior.h"
#include "client/buildables/DecorationPictures.h"
#include "client/buildables/DecoyBehavior.h"
#include "client/buildables/DoorBlockerBehavior.h"
#include "client/buildables/DroppedItemBehaviorNEW.h"
#include "client/buildables/ExplodingBarrelBehavior.h"
#include "client/buildables/GoldMineBehavior.h"
#include "client/buildables/HiddenMineBehavior.h"
#include "client/buildables/HiddenTrapBehavior.h"
#include "client/buildables/InGameChestBehavior.h"
#include "client/buildables/LootBehavior.h"
#include "client/buildables/MainTowerBehavior.h"
#include "client/buildables/MarkBehavior.h"
#include "client/buildables/OrbBehavior.h"
#include "client/buildables/PoisonAreaBehavior.h"
#include "client/buildables/PoisonTrapBehavior.h"
#include "client/buildables/PushTrapBehavior.h"
#include "client/buildables/ResourceBehavior.h"
#include "client/buildables/RetractableTurretBehavior.h"
#include "client/buildables/Sparkle.h"
#include "client/buildables/TotemBehavior.h"
#include "client/buildables/TridentTrackingBehavior.h"
#include "client/buildables/TurretBehavior.h"
#include "client/effects/AttackEffect.h"
#include "client/objects/BuildableBehavior.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/DecorationBits.h"
#include "client/objects/FadeWithDistanceHandler.h"
#include "client/objects/ObjectTemplates.h"
#include "client/objects/PictureName.h"
#include "core/LoggerBase.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/Figure.h"
#include "engine/figures/FigureMoves.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

// Wraps the member template in a plain function, so that its address fits the function pointer in
// the table below.
template <class Behaviour>
void Add(SceneObject& object) {
    object.Add<Behaviour>();
}

// The Sparkle is added first, so it is already on the object when the behaviour arrives.
template <class Behaviour>
void AddSparkling(SceneObject& object) {
    object.Add<Sparkle>();
    object.Add<Behaviour>();
}

/// What the client shows for a component of the server's objects.
struct Presentation {
    // The number of the component's case in the protobuf definition, as
    // ConfigurationManager::GetComponentData expects it.
    int component;
    void (*add)(SceneObject&);
};
using Definition = ::ComponentData::ComponentData;
// The order counts: Build takes the first entry whose component the object has and ignores later
// matches. An object with both a breakable and a plain decoration component gets
// DecorationBreakableBehavior. A component not listed here leads to the general BuildableBehavior.
constexpr Presentation PRESENTATIONS[] = {
    {Definition::kDecorationBreakableComponent, Add<DecorationBreakableBehavior>},
    {Definition::kDecorationComponent, Add<DecorationBehavior>},
    {Definition::kDoorBlockerComponent, Add<DoorBlockerBehavior>},
    {Definition::kDroppedItemComponent, AddSparkling<DroppedItemBehaviorNEW>},
    {Definition::kExplodingBarrelComponent, Add<ExplodingBarrelBehavior>},
    {Definition::kGoldMineComponent, Add<GoldMineBehavior>},
    {Definition::kHiddenMineComponent, Add<HiddenMineBehavior>},
    {Definition::kInGameChestComponent, AddSparkling<InGameChestBehavior>},
    {Definition::kLootComponent, AddSparkling<LootBehavior>},
    {Definition::kMainTowerComponent, Add<MainTowerBehavior>},
    {Definition::kMarkComponent, Add<MarkBehavior>},
    {Definition::kOrbComponent, Add<OrbBehavior>},
    {Definition::kPoisonCloudComponent, Add<PoisonAreaBehavior>},
    {Definition::kPoisonTrapComponent, Add<PoisonTrapBehavior>},
    {Definition::kPushTrapComponent, Add<PushTrapBehavior>},
    {Definition::kResourceComponent, Add<ResourceBehavior>},
    {Definition::kRetractableTurretComponent, Add<RetractableTurretBehavior>},
    {Definition::kSlowTrapComponent, Add<HiddenTrapBehavior>},
    {Definition::kSpikeTrapComponent, Add<HiddenTrapBehavior>},
    {Definition::kTotemComponent, Add<TotemBehavior>},
    {Definition::kTridentPickupComponent, Add<TridentTrackingBehavior>},
    {Definition::kTurretComponent, Add<TurretBehavior>},
};

/// Somebody can stand behind it.
bool IsLargeDecoration(ObjectType type) {
    // Build gives these types a FadeWithDistanceHandler in addition to their behaviour.
    return type == ObjectType::DECORATION_TILE_BLOCKER_2X1 || type == ObjectType::DECORATION_TILE_BLOCKER_2X2;
}

/// Who shoots draws a bow, who sends something else raises a staff.
Fighting FightingOf(const GameData& data, ObjectType type) {
    const AbilityType attack = data.GetAttackAbilityForOwner(type);
    // An attack that sends no bullet is a strike, so the spawned type is only looked up for bullet
    // abilities.
    if (!data.IsBulletAbility(attack)) return Fighting::SLASH;
    switch (data.GetSpawnedObjectTypeFromAbility(attack)) {
        case ObjectType::BULLET_ARROW:
        case ObjectType::BULLET_ARROW_POISON:
        case ObjectType::BULLET_ARROW_SILENCE:
        case ObjectType::BULLET_ARROW_STRONG:
        case ObjectType::BULLET_BOLT:
        case ObjectType::BULLET_LONG_SHOT:
            return Fighting::SHOOT;
        // Any bullet not listed above counts as cast. A new kind of arrow has to be added to the
        // list, or its shooter will raise a staff.
        default:
            return Fighting::CAST;
    }
}

/// Whoever strikes shows how wide; the trace of the blade would only repeat that.
void AddAttackEffect(SceneObject& object, const SharedGameManager& rules, ObjectType type) {
    constexpr float ALL_AROUND = 170;  // degrees, to each side
    const auto* blow = AttackEffect::FindBlowOf(rules, type);
    // Without a blow the figure keeps its own slash and gets no effect.
    if (!blow) return;
    // Looks below the object for a figure, so the moving object has to be built before this
    // function runs.
    if (auto* figure = object.FindBelow<Figure>(SceneObject::Finding::ALL)) figure->showsSlash = false;
    SceneObject& effect = object.Child("AttackEffect");
    // A blow of 180 degrees to each side gets the cone effect; one of 90, or of exactly 170, gets
    // the slash.
    if (blow->angle() > ALL_AROUND) {
        effect.Add<TileableAttackConeEffect>(type);
    } else {
        effect.Add<TileableSlashEffect>(type);
    }
}

}  // namespace

ClientPrefabManager::ClientPrefabManager(GameManager& hub) : ClientManager(hub) {}
// Defined here, where Template is a complete type, because destroying the held unique_ptrs needs
// its destructor.
ClientPrefabManager::~ClientPrefabManager() = default;

// Asks the configuration first, so an unknown type gives null and a log entry and leaves no
// template behind. The pointer belongs to this manager; callers must not delete it.
const Template* ClientPrefabManager::GetPrefabFromObjectType(ObjectType type) {
    if (Shared().configurationManager->FindObjectData(type)) return &TemplateOf(type);
    Log().Error("GetPrefabFromObjectType had no prefab for {0}", NameOf(type));
    return nullptr;
}

// Unlike GetPrefabFromObjectType this does not consult the configuration and cannot report a
// missing type, so the caller has to pass a valid one.
const Template& ClientPrefabManager::GetBulletPrefab(ObjectType type) {
    return TemplateOf(type);
}

// The object's DECORATION statistic serves as a number that selects one of the collected
// decorations, and the terrain under the object decides which land's version of the picture is
// used. The choice also depends on how many decorations are collected and in which order they are
// iterated, so the same number can give another picture once the collection changes.
SpritePtr ClientPrefabManager::GetDisguisePicture(const ClientObjectNetworkHandler& disguised) const {
    SpriteIndex& sprites = gameManager.scene.sprites;
    const TerrainSkin land = gameManager.tileMapManager->FindTerrainSkinAt(disguised.transform.Position().Flat());
    const auto& seen = gameManager.decorationStatsThatCanBeUsedAsDisguise;
    // Has to be handled before the modulo below, which would divide by zero. A general tile
    // blocker picture stands in.
    if (seen.Size() == 0) {
        Log().Warn("GetDisguisePrefab() couldn't select a disguise. disguiseCount={0}", seen.Size());
        return FindInLand(sprites, "objects/decoration-tile-blocker", land);
    }
    // Converting a negative or too large float to an integer is undefined, so the range is limited
    // first. An object lacking the statistic has 0 and gets the first decoration.
    const float number = std::clamp(disguised.GetStatistic(StatisticType::DECORATION), 0.0F, 65535.0F);
    // With 3 decorations and a statistic of 7, 7 % 3 leaves 1: the first pass lowers it to 0 and
    // the second stops, so the second decoration is chosen. Since the remainder is below the size,
    // the loop always stops at an entry.
    std::size_t left = static_cast<std::size_t>(number) % seen.Size();
    std::uint16_t chosen = 0;
    for (const auto& [extraBits, isUsable] : seen) {
        chosen = extraBits;
        if (left-- == 0) break;
    }
    return FindInLand(sprites, DecorationPicture(DecorationBits(chosen).index), land);
}

void ClientPrefabManager::ChangePrefabSet(const std::string& newSetName) const {
    // Nothing is changed by this call; the name is only logged.
    Log().Warn("ChangePrefabSet disabled: {0}", newSetName);
}

const Template& ClientPrefabManager::TemplateOf(ObjectType type) {
    // A reference to the stored entry, so the assignment below fills the map itself. An entry for
    // a new type starts out null.
    std::unique_ptr<const Template>& known = templates[static_cast<int>(type)];
    if (!known) {
        // The function captures this manager by pointer and the type by value, so it may only be
        // run while the manager exists. Each template is held by its own unique_ptr, so its
        // address stays the same when other types are added.
        known =
            std::make_unique<const Template>(NameOf(type), [this, type](SceneObject& object) { Build(object, type); });
    }
    return *known;
}

void ClientPrefabManager::Build(SceneObject& object, ObjectType type) const {
    const GameData& data = *Shared().gameData;
    const std::string picture = PictureName(type);
    // The kinds are tested in turn and each of the first three returns at once, so a type that
    // fits several is built as the first one only.
    if (data.IsBulletType(type)) return object_templates::BuildProjectile(object, "projectiles/" + picture);
    // Players and AI objects share one way of building; isPlayer selects the picture folder and is
    // also passed on to BuildMoving.
    if (const bool isPlayer = data.IsPlayerType(type); isPlayer || data.IsAIObjectType(type)) {
        const std::string folder = isPlayer ? "guardians/" : "creatures/";
        object_templates::BuildMoving(object, type, folder + picture, isPlayer, FightingOf(data, type));
        // Comes after BuildMoving because it switches off the slash of the figure that was built
        // there.
        return AddAttackEffect(object, Shared(), type);
    }
    const bool isGround = GameData::GetTerrainTypeFromObjectType(type) != TerrainType::UNINITIALIZED;
    // Ground returns before any behaviour is chosen, so the components in its configuration play
    // no part here.
    if (isGround) return object_templates::BuildGround(object);
    object_templates::BuildStanding(object, type, "objects/" + picture);
    if (data.IsGeneratorType(type)) object_templates::AddOwnersRing(object);
    // A decoy returns here with DecoyBehavior alone, before the table is searched, but keeps the
    // standing picture and, if it is a generator type, the owner's ring.
    if (data.IsDecoy(type)) return Add<DecoyBehavior>(object);
    if (IsLargeDecoration(type)) Add<FadeWithDistanceHandler>(object);
    const ::ObjectData::ObjectData& definition = Shared().configurationManager->GetObjectData(type);
    // Searches the table from the top for a component that the type's definition contains;
    // reaching the end means none was found, and BuildableBehavior is added.
    const auto* presentation = std::ranges::find_if(PRESENTATIONS, [&definition](const Presentation& candidate) {
        return ConfigurationManager::GetComponentData(definition, candidate.component) != nullptr;
    });
    (presentation == std::end(PRESENTATIONS) ? Add<BuildableBehavior> : presentation->add)(object);
}

}  // namespace zandrel
