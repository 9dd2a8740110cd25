#include "client/objects/AudioHandler.h"

namespace zandrel {

void AudioHandler::StartLoopingSound(SoundType /*sound*/) {}
void AudioHandler::StopLoopingSound() {}
void AudioHandler::OnSpawning() {}
void AudioHandler::OnDeath() {}

}  // namespace zandrel
