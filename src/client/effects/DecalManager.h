#pragma once

#include <string_view>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/effects/BulletInfo.h"
#include "engine/scene/Vector3.h"

namespace zandrel {

class SpriteRenderer;

/// Marks on the ground: where something burnt, broke or got stuck. They fade, and there are never many.
class DecalManager final : public ClientManagerBehaviour {
public:
    static constexpr std::size_t MAX_ACTIVE_DECALS = 20;
    static constexpr float FADE_TIME = 0.5F;
    static constexpr float decalLifeTime = 4;

    /// Nothing on water, and nothing while the player does without them.
    void SpawnNewDecal(std::string_view sprite, Vector3 position, bool flipX, float lifetime, float alpha);
    /// For `decalLifeTime`.
    void SpawnNewDecal(const DecalInfo& decalInfo, Vector3 position) {
        SpawnNewDecal(decalInfo.sprite, position, false, decalLifeTime, decalInfo.alpha);
    }
    void ResetState();
    std::size_t NumActive() const { return decalObjectandTimers.size(); }

    void OnFrame() override;

private:
    struct DecalObjectAndTimer {
        double endTime;  // scene time, when it begins to fade
        float baseAlpha;
        SpriteRenderer* decalRenderer;
    };
    /// Of the first ones.
    void Remove(std::size_t count);

    std::vector<DecalObjectAndTimer> decalObjectandTimers;  // the earliest end first
};

}  // namespace zandrel
