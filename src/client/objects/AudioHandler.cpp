#include "client/objects/AudioHandler.h"

#include <utility>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/ObjectSounds.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/Scene.h"

namespace zandrel {

AudioHandler::AudioHandler(ObjectType type) {
    const ObjectSounds& sounds = object_sounds::OF[type];
    if (sounds.spawn != SoundType::NONE) spawnSounds = {sounds.spawn};
    if (sounds.death != SoundType::NONE) deathSounds = {sounds.death};
    chargeLoopSound = sounds.chargeLoop;
    runLoopSound = sounds.runLoop;
    SetEnabled(false);  // it has frames only while something sounds
}

void AudioHandler::OnCreated() {
    positionHandler = object.Find<ClientNetworkPositionHandler>();
    if (auto* uses = object.Find<ScavenoRecyclableObject>()) {
        uses->Bind(*this, object_order::AUDIO, nullptr, nullptr, &AudioHandler::OnDespawned);
    }
}

void AudioHandler::OnDespawned() {
    StopLoopingSound();
}

void AudioHandler::StartLoopingSound(SoundType sound) {
    isAskedFor = true;
    if (std::exchange(loopingSoundType, sound) == sound) return;
    if (!audioSource) audioSource = &object.Add<AudioSource>();
    gameManager.audioManager->PlaySound(sound, Position(), audioSource, true);
    SetEnabled(true);
}

// Nobody asks for who has gone out of view, nor after the end of the match.
void AudioHandler::OnLateFrame() {
    if (!std::exchange(isAskedFor, false)) StopLoopingSound();
}

void AudioHandler::StopLoopingSound() {
    if (std::exchange(loopingSoundType, SoundType::NONE) == SoundType::NONE) return;
    audioSource->Stop();
    SetEnabled(false);
}

void AudioHandler::OnSpawning() {
    PlayOneOf(spawnSounds);
}

void AudioHandler::OnDeath() {
    StopLoopingSound();
    PlayOneOf(deathSounds);
}

void AudioHandler::PlayOneOf(const std::vector<SoundType>& sounds) const {
    if (!sounds.empty()) gameManager.audioManager->PlaySound(scene.random.Pick(sounds), Position());
}

// Who is out of sight is parked somewhere else; it is heard from where it really is.
Vector2 AudioHandler::Position() const {
    return positionHandler ? positionHandler->LastServerPosition() : transform.Position().Flat();
}

}  // namespace zandrel
