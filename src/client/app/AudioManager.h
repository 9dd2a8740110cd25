#pragma once

#include <functional>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "client/app/AudioSet.h"
#include "core/Pending.h"
#include "core/Signal.h"
#include "engine/audio/AudioClip.h"
#include "engine/scene/Component.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class AssetBundleManager;
class AssetLoader;
class AudioSource;
class PlayerPrefsManager;
class ScreenManager;
struct UseAbilityEvent;

enum class MusicType { NONE = 0, LOBBY = 1, WAITING_FOR_PLAYERS = 2, IN_GAME = 3 };

/// The music and all sounds of the client. What has no clip is silent.
class AudioManager final : public Component {
public:
    /// What it uses of the others; all of it outlives this.
    struct Surroundings {
        Content& content;
        PlayerPrefsManager& prefs;
        const ScreenManager& screen;
        AssetLoader& assetLoader;
        AssetBundleManager& assetBundles;
        /// Where the player is who is watched; none: everything is heard as it is.
        std::function<std::optional<Vector2>()> listener;
        std::function<std::string()> mapID;
    };

    explicit AudioManager(Surroundings surroundings);

    // --- Sounds -----------------------------------------------------------------------------------------------------

    /// Softer the farther it is from the player; one at the origin, such as those of the interface, is as loud as it
    /// can be. A loop needs a source, which plays until it is stopped.
    void PlaySound(SoundType effect, Vector2 position = {}, AudioSource* source = nullptr, bool loop = false);
    void PlayAbilitySound(AbilityType ability, Vector2 position, AudioSource* source = nullptr, bool loop = false);
    void PlayAbilitySound(const UseAbilityEvent& event);
    void PlayUIClickSound() { PlaySound(SoundType::CLICK); }
    void PlayUIClickLargeSound() { PlaySound(SoundType::CLICK_LARGE); }
    void PlayUIErrorSound() { PlaySound(SoundType::ERROR); }

    /// All are silent until a set brings them again.
    void ClearCachedClips() {
        sfxAudioClips.clear();
        abilityAudioClips.clear();
    }

    /// The source has its volume back when it has stopped.
    void FadeOutAndStopSound(AudioSource& source, float seconds, float startDelay = 0);
    float GetVolumeLevelToPlayer(Vector2 position) const;

    // --- Music: content/sounds/music has one piece for each kind, and may have others for single maps ---------------

    void SwitchMusic(MusicType type);
    MusicType CurrentMusic() const { return currentMusic; }
    bool IsMusicPlaying() const;

    // --- The player's settings --------------------------------------------------------------------------------------

    struct AudioSettings {
        bool musicEnabled = true;
        bool effectsEnabled = true;
        float musicVolume = 0.25F;
        float effectsVolume = 0.8F;
    };
    const AudioSettings& Settings() const { return settings; }
    bool IsMuted() const { return !settings.effectsEnabled; }
    Signal<bool> MuteStateChangedEvent;

    // All of these are heard at once; those of the dialog are kept when it ends with them.
    void OnLobbyMuteButton();
    void SetOptionInformation() { dialogSettings = settings; }
    void OnMusicSliderChanged(float volume);
    void OnEffectsSliderChanged(float volume);
    void OnMuteToggleChanged(bool isMuted);
    void OnOptionDialogHidden(bool saveChanges);

    void OnCreated() override;
    void OnStarted() override;

private:
    using ClipPtr = std::shared_ptr<const AudioClip>;

    struct Sound {
        AudioSet::Entry entry;
        Pending<ClipPtr> clip;
    };
    template <class Kind>
    void LoadSounds(std::unordered_map<Kind, Sound>& sounds,
                    const std::vector<std::pair<Kind, AudioSet::Entry>>& entries);
    void LoadAudioSet(const AudioSet& set);
    void LoadRemoteEffectsAudioSet();
    void LoadSettings();
    void SaveChanges();

    void PlayEffect(const Sound& sound, float volume, AudioSource* source, bool loop);
    bool IsHeldBack(const AudioClip& clip);

    void CheckAndStartOrStopMusic();
    void PlayCurrentMusic();
    std::string AddressOfMusic() const;
    void OnMusicLoaded();
    void PlayMusicClip(const ClipPtr& clip, float volumeScale, bool loop);
    void StopMusic();
    void RefreshVolumes();

    Surroundings uses;
    AudioSource* effectsSource = nullptr;
    AudioSource* musicSource = nullptr;
    AudioSource* formerMusicSource = nullptr;  // fades out while the new music fades in

    std::unordered_map<SoundType, Sound> sfxAudioClips;
    std::unordered_map<AbilityType, Sound> abilityAudioClips;
    std::unordered_map<const AudioClip*, double> heldBackUntil;
    Pending<std::shared_ptr<const AudioSet>> remoteEffects;

    MusicType currentMusic = MusicType::NONE;
    std::string musicAddress;
    Pending<ClipPtr> music;
    float currentMusicVolumeScale = 1;

    AudioSettings settings;
    AudioSettings dialogSettings;
    Subscription remoteAssets;
};

}  // namespace zandrel
