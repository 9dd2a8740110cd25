#pragma once

#include <array>
#include <string>

#include "client/app/ClientManager.h"
#include "engine/draw/Color.h"
#include "engine/scene/Vector3.h"
#include "schema/Types.h"

namespace zandrel {

class Particles;
class PlayerHandler;
class SceneObject;
struct UseAbilityEvent;

enum class FloatingTextIcon { NONE = -1, WOOD = 0, STONE = 1, GOLD = 2, CANDY = 3, TRIDENT = 4, POWER_ORB = 5 };

/// The match's effects, and the colours that friend and foe share everywhere.
class PolishManager final : public ClientManagerBehaviour {
public:
    static constexpr float SHIMMY_TIME_FACTOR = 5;
    static constexpr float SHIMMY_DISTANCE = 0.09F;
    static constexpr float SHIMMY_LENGTH = 0.3F;

    PolishManager();

    /// Rises and fades.
    void SpawnFloatingText(const std::string& text, Vector3 position, const Color& color,
                           FloatingTextIcon icon = FloatingTextIcon::NONE, int fontSize = 48);
    void SpawnSpawningEffect(Vector3 position);
    void SpawnDeathEffect(Vector3 position, MetaID tombstone, bool isPlayer, bool isFriendly);
    void SpawnBuildingDust(Vector3 position);
    /// Where a projectile has struck.
    void SpawnHit(Vector3 position);
    void SpawnExplosion(Vector3 position, ObjectType type, float radius);
    void SpawnMeleeHitEffects(PlayerHandler& attacker, const UseAbilityEvent& event);
    void ClearAllSpawnedEffects();
    void ResetShownWinner() {}

    Color friendlyColor{0.29F, 0.53F, 1, 1};
    Color enemyColor{1, 0.29F, 0.29F, 1};
    Color myOwnColor = WHITE;
    Color redColor{1, 0.25F, 0.25F, 1};
    Color poisonColor{0.5F, 0.9F, 0.2F, 1};
    Color defaultFloatingTextColor = WHITE;

private:
    /// Each is one system of particles, which throws some more wherever something happens.
    enum class Burst { DUST, SPARKS, STARS, SHARDS, FIRE };
    static constexpr std::size_t NUM_BURSTS = 5;

    Particles& Get(Burst burst) const { return *bursts[static_cast<std::size_t>(burst)]; }
    Particles& Add(Burst burst, const char* picture);
    void Throw(Burst burst, Vector3 position, int number, const Color& color = WHITE) const;
    void ShakeCamera(Vector3 position, ObjectType type) const;

    std::array<Particles*, NUM_BURSTS> bursts{};
    SceneObject* texts = nullptr;
};

}  // namespace zandrel
