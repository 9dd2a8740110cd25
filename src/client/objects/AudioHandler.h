#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

class AudioSource;
class ClientNetworkPositionHandler;
enum class SoundType : int;

/// The sounds of one object: when it comes, when it dies, and one that goes on as long as it does something.
class AudioHandler final : public ClientManagerBehaviour {
public:
    explicit AudioHandler(ObjectType type);

    /// To be asked for in each frame, as long as it shall sound.
    void StartLoopingSound(SoundType sound);
    void StopLoopingSound();
    void OnSpawning();
    void OnDeath();

    std::vector<SoundType> spawnSounds;  // one of them is heard
    std::vector<SoundType> deathSounds;
    SoundType chargeLoopSound{};
    SoundType runLoopSound{};

    void OnCreated() override;
    void OnLateFrame() override;

private:
    void OnDespawned();
    void PlayOneOf(const std::vector<SoundType>& sounds) const;
    Vector2 Position() const;

    ClientNetworkPositionHandler* positionHandler = nullptr;
    AudioSource* audioSource = nullptr;  // from the first loop on
    SoundType loopingSoundType{};
    bool isAskedFor = false;  // in this frame
};

}  // namespace zandrel
