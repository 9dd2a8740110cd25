#pragma once

#include <vector>

#include "client/app/ClientManager.h"

namespace zandrel {

class AudioSource;
class ClientNetworkPositionHandler;
enum class SoundType : int;

/// The sounds of one object: when it comes, when it dies, and one that goes on as long as it does something.
class AudioHandler final : public ClientManagerBehaviour {
public:
    /// Nothing when it sounds already.
    void StartLoopingSound(SoundType sound);
    void StopLoopingSound();
    void OnSpawning();
    void OnDeath();

    std::vector<SoundType> spawnSounds;
    std::vector<SoundType> deathSounds;
    SoundType chargeLoopSound{};
    SoundType runLoopSound{};
};

}  // namespace zandrel
