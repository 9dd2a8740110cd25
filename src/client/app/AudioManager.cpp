/*
 * Plays the sounds and the music of the game at the volumes the player has set. Effects are looked
 * up by kind, weakened by their distance to the listener and played on the caller's source or the
 * shared one. Music has two sources that change places, so that the old piece fades out while the
 * new one fades in. Some clips lie on a host: the constructor registers their addresses, and
 * OnStarted listens for the list and the permission to load them. OnCreated makes the sources, so
 * it must run before anything is played or set.
 */
#include "client/app/AudioManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/app/AssetBundleManager.h"
#include "client/app/AssetLoader.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/ScreenManager.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "engine/animation/TweenList.h"
#include "engine/audio/AudioSource.h"
#include "engine/content/Content.h"
#include "engine/scene/Scene.h"
#include "protocol/events/UseAbilityEvent.h"

namespace zandrel {

namespace {

constexpr const char* REMOTE_EFFECTS = "Audio/EffectSet1";
constexpr const char* LOBBY_MUSIC = "Sounds/music/lobby";
constexpr const char* WAITING_MUSIC = "Sounds/music/waiting-area";
constexpr const char* MATCH_MUSIC = "Sounds/music/match";
constexpr const char* MUSIC_OF_MAPS = "Sounds/music/maps/";
constexpr float MUSIC_FADE_SECONDS = 1.5F;
constexpr double HOLD_BACK_SECONDS = 0.15;

/// The end of a round is heard in place of the music.
bool IsMusic(SoundType type) {
    return type == SoundType::ROUND_END || type == SoundType::ROUND_WIN || type == SoundType::ROUND_LOSS;
}

}  // namespace

AudioManager::AudioManager(Surroundings surroundings) : uses(std::move(surroundings)) {
    for (const char* address : {LOBBY_MUSIC, WAITING_MUSIC, MATCH_MUSIC})
        uses.assetBundles.AddAddress(AssetBundleType::MUSIC, address);
    uses.assetBundles.AddAddress(AssetBundleType::SOUND_EFFECTS, REMOTE_EFFECTS);
}

void AudioManager::OnCreated() {
    effectsSource = &object.Add<AudioSource>();
    musicSource = &object.Add<AudioSource>();
    formerMusicSource = &object.Add<AudioSource>();
    LoadSettings();
    // The built-in set goes in first and so wins over the remote one for a kind that both have.
    LoadAudioSet(AudioSet::BuiltIn(uses.content));
}

void AudioManager::OnStarted() {
    // Either the permission or the list may come last, so both lead to the same two steps.
    // Repeating them does no harm, as effects already requested and music already playing are left
    // alone.
    remoteAssets = uses.assetBundles.CanLoadRemoteAssetsChanged.Subscribe([this] {
        LoadRemoteEffectsAudioSet();
        CheckAndStartOrStopMusic();
    });
    // The loader keeps this action and may run it after the manager is gone, hence the reference
    // that is checked first.
    uses.assetLoader.CallAfterAddressablesInit([self = Ref<Component>(this), this] {
        if (!self) return;
        LoadRemoteEffectsAudioSet();
        CheckAndStartOrStopMusic();
    });
    uses.assetBundles.GetDownloadSizeForRemoteAssetsIfNecessary();
}

// --- Sounds ----------------------------------------------------------------------------------------------------------

template <class Kind>
void AudioManager::LoadSounds(std::unordered_map<Kind, Sound>& sounds,
                              const std::vector<std::pair<Kind, AudioSet::Entry>>& entries) {
    for (const auto& [kind, entry] : entries) {
        // The first entry of a kind stays; a later one is ignored and its clip not even loaded. A
        // clip may still be on its way, and until it has succeeded its sound is skipped.
        const auto [sound, isNew] = sounds.try_emplace(kind);
        if (isNew) sound->second = {entry, uses.content.Load<AudioClip>(entry.clip)};
    }
}

void AudioManager::LoadAudioSet(const AudioSet& set) {
    LoadSounds(sfxAudioClips, set.soundEffectSets);
    LoadSounds(abilityAudioClips, set.abilityAudioSets);
}

// Adds what the game did not bring along.
void AudioManager::LoadRemoteEffectsAudioSet() {
    const bool canLoad = uses.assetLoader.AddressablesInit() && uses.content.Has(REMOTE_EFFECTS) &&
                         uses.assetBundles.CanLoadRemoteAssets(AssetBundleType::SOUND_EFFECTS);
    if (!canLoad || remoteEffects.Valid()) return;
    remoteEffects = uses.content.Load<AudioSet>(REMOTE_EFFECTS);
    remoteEffects.OnDone([this] {
        if (remoteEffects.Succeeded()) return LoadAudioSet(*remoteEffects.Result());
        scene.logger.Error("Loading effectsAudioSet addressable failed: {0}", remoteEffects.Error());
    });
}

void AudioManager::PlaySound(SoundType effect, Vector2 position, AudioSource* source, bool loop) {
    const auto sound = sfxAudioClips.find(effect);
    if (sound == sfxAudioClips.end()) return;
    if (!IsMusic(effect)) return PlayEffect(sound->second, GetVolumeLevelToPlayer(position), source, loop);
    // These take the place of the music: position, source and loop are ignored, and the music
    // switch decides, not the one for effects.
    if (settings.musicEnabled && sound->second.clip.Succeeded()) {
        PlayMusicClip(sound->second.clip.Result(), std::min(sound->second.entry.volumePercent, 1.0F), false);
    }
}

void AudioManager::PlayAbilitySound(AbilityType ability, Vector2 position, AudioSource* source, bool loop) {
    const auto sound = abilityAudioClips.find(ability);
    if (sound != abilityAudioClips.end()) {
        PlayEffect(sound->second, GetVolumeLevelToPlayer(position), source, loop);
    }
}

void AudioManager::PlayAbilitySound(const UseAbilityEvent& event) {
    PlayAbilitySound(event.abilityType, {event.xStartPosition, event.yStartPosition});
}

void AudioManager::PlayEffect(const Sound& sound, float volume, AudioSource* source, bool loop) {
    if (!settings.effectsEnabled || !sound.clip.Succeeded()) return;
    // What is too far away to be heard must not hold back the same sound nearby.
    if (volume <= 0 && !loop) return;
    const ClipPtr& clip = sound.clip.Result();
    if (sound.entry.oneAtATime && IsHeldBack(*clip)) return;
    volume *= std::min(sound.entry.volumePercent, 1.0F);
    if (loop && source) {
        // Ended first, because the last step of FadeOutAndStopSound stops the source and sets its
        // old volume, which would undo the lines below.
        scene.tweens.EndFor(*source, true);  // it may still be fading out
        source->SetClip(clip);
        source->SetLoops(true);
        source->SetVolume(settings.effectsVolume * volume);
        source->Play();
    } else {
        if (source) source->SetLoops(false);
        (source ? source : effectsSource)->PlayOneShot(clip, volume);
    }
}

bool AudioManager::IsHeldBack(const AudioClip& clip) {
    // Asking also starts the hold, so this belongs after the other checks. A clip played at 10.00
    // is refused at 10.10, which does not prolong the wait, and plays again from 10.15. The key is
    // the clip, so two kinds that share one hold each other back.
    double& until = heldBackUntil[&clip];
    if (scene.time.realNow < until) return true;
    until = scene.time.realNow + HOLD_BACK_SECONDS;
    return false;
}

void AudioManager::FadeOutAndStopSound(AudioSource& source, float seconds, float startDelay) {
    if (!source.IsPlaying()) return;
    // The volume is noted before the fade begins and put back after the stop, so the source can be
    // used again as it was.
    VolumeTo(source, 0, seconds).SetDelay(startDelay).OnComplete([&source, volume = source.Volume()] {
        source.Stop();
        source.SetVolume(volume);
    });
}

float AudioManager::GetVolumeLevelToPlayer(Vector2 position) const {
    constexpr float NEAR = 6;
    constexpr float FAR = 10;
    constexpr float LOSS = 0.7F;  // from near to far
    const std::optional<Vector2> listener = uses.listener();
    // The point 0,0 stands for a sound without a place, which is heard in full, as is everything
    // while there is no listener.
    if (!listener || position == Vector2{}) return 1;
    const Vector2 way = *listener - position;
    const Vector2 seen = uses.screen.screenExtents;
    const float distance = std::hypot(way.x, way.y);
    if (std::abs(way.x) > seen.x || std::abs(way.y) > seen.y || distance > FAR) return 0;
    // Full up to 6, then down in a straight line: at 8 it is 1 - 0.7 * 2 / 4 = 0.65, at 10 it is
    // 0.3. Farther away or off the screen, the line above has already given 0.
    return 1 - LOSS * std::max(distance - NEAR, 0.0F) / (FAR - NEAR);
}

// --- Music -----------------------------------------------------------------------------------------------------------

void AudioManager::SwitchMusic(MusicType type) {
    if (type == currentMusic) return;
    currentMusic = type;
    PlayCurrentMusic();
}

bool AudioManager::IsMusicPlaying() const {
    return musicSource->IsPlaying();
}

void AudioManager::CheckAndStartOrStopMusic() {
    if (!settings.musicEnabled) {
        StopMusic();
    } else if (!IsMusicPlaying()) {
        PlayCurrentMusic();
    }
}

void AudioManager::PlayCurrentMusic() {
    if (!settings.musicEnabled) return;
    const std::string address = AddressOfMusic();
    // With nothing at the address, the null clip fades out what is playing. For NONE that silence
    // is wanted and not worth a warning.
    if (!uses.content.Has(address)) {
        if (currentMusic != MusicType::NONE) scene.logger.Warn("No match for MusicType {0}", NameOf(currentMusic));
        music.Release();
        return PlayMusicClip(nullptr, 1, false);
    }
    if (!uses.assetBundles.CanLoadRemoteAssets(AssetBundleType::MUSIC)) {
        scene.logger.Warn(
            "AudioManager.PlayCurrentMusic music requires remote bundle, user has not agreed to download, and not using "
            "wifi: {0}, downloadSize {1}",
            NameOf(currentMusic), uses.assetBundles.DownloadSize(AssetBundleType::MUSIC));
        return;
    }
    // The piece may still be loaded though not playing, as after the sound of a round's end; then
    // it starts without another load.
    if (musicAddress == address && music.Succeeded()) return OnMusicLoaded();
    musicAddress = address;
    music = uses.content.Load<AudioClip>(address);  // what was on its way is wanted no more
    music.OnDone([this] { OnMusicLoaded(); });
}

std::string AudioManager::AddressOfMusic() const {
    switch (currentMusic) {
        case MusicType::LOBBY:
            return LOBBY_MUSIC;
        case MusicType::WAITING_FOR_PLAYERS:
            return WAITING_MUSIC;
        case MusicType::IN_GAME: {
            const std::string ofThisMap = MUSIC_OF_MAPS + uses.mapID();
            return uses.content.Has(ofThisMap) ? ofThisMap : MATCH_MUSIC;
        }
        default:
            return {};
    }
}

void AudioManager::OnMusicLoaded() {
    if (music.Succeeded()) return PlayMusicClip(music.Result(), 1, true);
    scene.logger.Warn("{0} Failed to load music audioClip {1}: {2}", scene.time.frame, musicAddress, music.Error());
}

void AudioManager::PlayMusicClip(const ClipPtr& clip, float volumeScale, bool loop) {
    if (clip && musicSource->Clip() == clip && IsMusicPlaying()) return;
    music.OnDone({});  // what is still on its way comes too late
    // The running fade-in ends, so that it does not work against the fade-out. The former source
    // is finished too: the swap makes it the new one, and its old fade would otherwise stop the
    // new piece.
    scene.tweens.EndFor(*musicSource, false);
    scene.tweens.EndFor(*formerMusicSource, true);
    FadeOutAndStopSound(*musicSource, MUSIC_FADE_SECONDS);
    std::swap(musicSource, formerMusicSource);

    musicSource->SetClip(clip);
    musicSource->SetLoops(loop);
    currentMusicVolumeScale = volumeScale;
    const float volume = settings.musicVolume * volumeScale;
    // Looped music rises from 0 over 1.5 seconds; a sound played once starts at its volume, say
    // 0.5 * 0.8 = 0.4.
    musicSource->SetVolume(loop ? 0 : volume);
    musicSource->Play();
    if (loop) VolumeTo(*musicSource, volume, MUSIC_FADE_SECONDS);
}

void AudioManager::StopMusic() {
    // Nothing fades here. The clip is let go, so PlayCurrentMusic has to load it again.
    music.Release();
    musicSource->Stop();
    formerMusicSource->Stop();
}

// --- The player's settings -------------------------------------------------------------------------------------------

// One switch is stored for both, sounds and music.
void AudioManager::LoadSettings() {
    const bool isOn = uses.prefs.GetPrefInt(PlayerPrefKey::SOUND_MUSIC_ENABLED) != 0;
    settings = {isOn, isOn, uses.prefs.GetPrefFloat(PlayerPrefKey::MUSIC_VOLUME),
                uses.prefs.GetPrefFloat(PlayerPrefKey::SFX_VOLUME)};
    RefreshVolumes();
    MuteStateChangedEvent.Raise(IsMuted());
}

void AudioManager::SaveChanges() {
    uses.prefs.SetPrefInt(PlayerPrefKey::SOUND_MUSIC_ENABLED, settings.effectsEnabled ? 1 : 0);
    uses.prefs.SetPrefFloat(PlayerPrefKey::SFX_VOLUME, settings.effectsVolume);
    uses.prefs.SetPrefFloat(PlayerPrefKey::MUSIC_VOLUME, settings.musicVolume);
}

void AudioManager::RefreshVolumes() {
    // A fade-in still running would overwrite the new volume.
    scene.tweens.EndFor(*musicSource, false);
    musicSource->SetVolume(settings.musicVolume * currentMusicVolumeScale);
    effectsSource->SetVolume(settings.effectsVolume);
}

void AudioManager::OnMusicSliderChanged(float volume) {
    settings.musicVolume = volume;
    RefreshVolumes();
}

void AudioManager::OnEffectsSliderChanged(float volume) {
    settings.effectsVolume = volume;
    RefreshVolumes();
    // Comes after RefreshVolumes, so that the click is heard at the new volume.
    PlayUIClickSound();
}

void AudioManager::OnMuteToggleChanged(bool isMuted) {
    settings.effectsEnabled = settings.musicEnabled = !isMuted;
    if (isMuted) effectsSource->Stop();
    CheckAndStartOrStopMusic();
    MuteStateChangedEvent.Raise(isMuted);
}

void AudioManager::OnLobbyMuteButton() {
    OnMuteToggleChanged(!IsMuted());
    // No dialog confirms this button, so its change is stored at once.
    SaveChanges();
}

void AudioManager::OnOptionDialogHidden(bool saveChanges) {
    if (saveChanges) return SaveChanges();
    // Read before the old settings are put back, so that listeners are told only of a real change.
    const bool wasMuted = IsMuted();
    settings = dialogSettings;
    RefreshVolumes();
    CheckAndStartOrStopMusic();
    if (wasMuted != IsMuted()) MuteStateChangedEvent.Raise(IsMuted());
}

}  // namespace zandrel
