#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/Ref.h"
#include "engine/draw/Color.h"
#include "engine/scene/Vector3.h"
#include "schema/Types.h"

namespace zandrel {

class Particles;
class PlayerHandler;
class SceneObject;
class SpriteRenderer;
class Text;
struct UseAbilityEvent;

enum class FloatingTextIcon { NONE = -1, WOOD = 0, STONE = 1, GOLD = 2, CANDY = 3, TRIDENT = 4, POWER_ORB = 5 };

/// The match's effects, and the colours that friend and foe share everywhere.
class PolishManager final : public ClientManagerBehaviour {
public:
    static constexpr float SHIMMY_TIME_FACTOR = 5;
    static constexpr float SHIMMY_DISTANCE = 0.09F;
    static constexpr float SHIMMY_LENGTH = 0.3F;

    PolishManager();

    /// How much somebody there has lost, above the head.
    void SpawnDamageNumber(float loss, Vector2 position, bool hasName, const Color& color);
    /// Above a head there: words that nobody has to read through somebody.
    void SpawnWords(const std::string& words, Vector2 position);
    /// Rises and fades.
    void SpawnFloatingText(const std::string& text, Vector3 position, const Color& color,
                           FloatingTextIcon icon = FloatingTextIcon::NONE, int fontSize = 48, float seconds = 1);
    void SpawnSpawningEffect(Vector3 position);
    /// Something large arrives there after so many seconds.
    void SpawnPortalEffect(Vector3 position, float seconds);
    /// With a tombstone where a player was; `UNINITIALIZED` is the usual one.
    void SpawnDeathEffect(Vector3 position, MetaID tombstone, bool isPlayer, bool isFriendly);
    /// It has gone.
    void RemoveTombStone(const SceneObject& tombstone) { std::erase(activeTombStones, &tombstone); }
    void SpawnBuildingDust(Vector3 position);
    /// Where a projectile has struck; water splashes.
    void SpawnHit(Vector3 position, const Color& color = WHITE);
    void SpawnExplosion(Vector3 position, ObjectType type, float radius);
    void SpawnDoomExplosion(Vector3 position, float startDelay);
    /// Something opens that was worth it.
    void SpawnChestLight(Vector3 position);
    void SpawnMeleeHitEffects(PlayerHandler& attacker, const UseAbilityEvent& event);
    /// What burns, drips or smokes loses some on its way.
    void SpawnBulletParticles(Vector3 position, const Color& color);
    void SpawnFootPuff(Vector3 position);
    void SpawnSummonCircle(Vector3 position, bool isFriendly);
    void SpawnDragonReadyEffect(Vector3 position);
    /// A breath goes from one to the other.
    void CreateLifeDrainEffect(Vector2 attacker, Vector2 victim);
    void CreateChainLightningEffect(const UseAbilityEvent& event);
    /// Copies of somebody who dashes stay behind for a moment. Asked for in every frame of the dash.
    void SpawnShadowTrailEffect(PlayerHandler& player);
    void AddDugGroundEffect(int diggerID, Vector3 position);
    /// A digger goes down or comes up.
    void SpawnDigging(Vector3 position);
    void ClearAllSpawnedEffects();

    // --- Once in each match -----------------------------------------------------------------------------------------

    void ShowTwoRemainIfNecessary();
    /// Where the last one alive wins.
    void ShowWinnerIfNecessary();
    void ResetShownWinner() { shownWinnerThisMatch = shownTwoRemainThisMatch = false; }

    // --- For effects that have a class of their own -----------------------------------------------------------------

    static constexpr float STAYS = 0;
    /// From the pool, upright, white and in its own size. It goes after so many seconds, or stays.
    SpriteRenderer& ShowPicture(std::string_view sprite, Vector3 position, float seconds,
                                const char* layer = "Projectiles");
    bool IsWater(Vector3 position) const;

    void OnStarted() override;

    Color friendlyColor{0.29F, 0.53F, 1, 1};
    Color enemyColor{1, 0.29F, 0.29F, 1};
    Color myOwnColor = Color::Hex(0x1EFFFF);
    Color redColor = Color::Hex(0x9F1B1B);
    Color poisonColor = Color::Hex(0xAED03A);
    Color defaultFloatingTextColor = WHITE;

private:
    /// Each is one system of particles, which throws some more wherever something happens.
    enum class Burst { DUST, SPARKS, STARS, SHARDS, EMBERS, DROPS, BREATH };
    static constexpr std::size_t NUM_BURSTS = 7;

    Particles& Get(Burst burst) const { return *bursts[static_cast<std::size_t>(burst)]; }
    Particles& Add(Burst burst, const char* picture);
    void Throw(Burst burst, Vector3 position, int number, const Color& color = WHITE) const;
    float FreeHeightFor(const Text& label, Vector3 position) const;
    void ShakeCamera(Vector3 position, ObjectType type) const;
    void PlantTombstone(Vector3 position, MetaID tombstone);
    Routine LeaveTrail(Ref<PlayerHandler> player, int id);
    void ShowShadow(const PlayerHandler& player, Vector2 position) const;
    Routine Drain(Vector2 attacker, Vector2 victim);
    /// A flash, a ball of fire and its smoke, one after the other.
    Routine Blast(Vector3 position, float radius, std::string kind, float delay);
    std::vector<int> GetWinnerIDs() const;

    std::array<Particles*, NUM_BURSTS> bursts{};
    SceneObject* texts = nullptr;
    std::vector<SceneObject*> activeTombStones;
    std::map<int, Vector2> lastDugGround;  // of each digger
    std::map<int, double> lastDashes;      // of each player who dashes: when they were last seen to, scene time
    bool shownWinnerThisMatch = false;
    bool shownTwoRemainThisMatch = false;
};

}  // namespace zandrel
