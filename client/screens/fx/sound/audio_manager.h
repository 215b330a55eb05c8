#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/base/core/jobs/simple_mutex.h"
#include "engine/audio/audio_source.h"

namespace KestrowLib {

namespace Settings {
struct AudioUserSettingsChangedEvent;
}
struct SettingsManagerInitializedEvent;
struct SyncCompleteEvent;

/// Owns everything that sounds, and the player's two switches for effects and for music. Screens name sounds by their
/// keys and leave it to the shouter, see IShouter, to play them here; a sound of one screen alone can be played by its
/// file:
///   AudioManager::Instance()->PlaySound("btn-click", true);
///
/// Each sound is an AudioSource on the manager's object, which it leaves when it has ended. A volume of -1 is the usual
/// one; the results are none when nothing is to be heard.
class AudioManager : public PersistentSingleton<AudioManager, ReuseSceneObject> {
public:
    using Source = engine::AudioSource;
    using Clip = std::shared_ptr<const engine::AudioClip>;

    static constexpr const char* AUDIO_FOLDER = "Audio";
    static constexpr const char* INTRO_THEME = "kestrow-intro";
    static constexpr const char* LAST_AUDIO_PREFS_KEY = "kw.audio.last.{0}";

    static constexpr float ShortFade = 0.25f;  ///< seconds

    enum class SoundClass { Sfx, Music };

    // What may sound. Effects are silent during a travel to another scene, too.

    bool IsSfxEnabled() const;
    bool IsMusicEnabled() const { return IsUnmuted() && musicEnabled_; }
    bool IsSoundClassEnabled(SoundClass soundClass) const {
        return soundClass == SoundClass::Music ? IsMusicEnabled() : IsSfxEnabled();
    }
    /// What the player has chosen.
    bool IsMusicConfiguredAsEnabled() const { return musicEnabled_; }
    bool IsSfxConfiguredAsEnabled() const { return sfxEnabled_; }
    /// Music that is off goes on in silence.
    void SetMusicEnabled(bool value);
    /// Off: effects stop, but for the intro.
    void SetSfxEnabled(bool value);
    void RefreshFromSettings();

    /// While anybody mutes it nothing new is played.
    void Mute() { muteMutex_.Acquire(); }
    void UnMute() { muteMutex_.Release(); }
    void ClearMute() { muteMutex_.Reset(); }
    bool IsUnmuted() const { return muteMutex_.IsOpen(); }

    // Effects. With `destroy` they leave when they have ended, otherwise at the end of the next travel.

    /// By its file in the sound folder of the game, or in that of all games.
    Source* PlaySound(const std::string& key, bool common, float volume = -1, bool destroy = true);
    Source* PlaySound(Source* audioSource, float volume = -1, bool destroy = true);
    Source* PlaySound(Clip clip, float volume = -1, bool loop = false, bool destroy = true);
    Source* PlaySoundFadeIn(const std::string& key, bool common, float volume = -1, bool destroy = true,
                            bool fadeOut = false);
    Source* PlaySoundFadeIn(Source* audioSource, float volume = -1, bool destroy = true, bool fadeOut = false);
    void PlayIntroTheme() { PlaySound(INTRO_THEME, true, -1, false); }

    // Sources that don't play yet.

    Source* LoadSound(const std::string& key, bool common, bool loop = false) {
        return LoadSoundAbs(GetSoundPath(key, common), loop);
    }
    Source* LoadSound(Clip clip, bool loop = false);
    Source* LoadSoundAbs(const std::string& absolutePath, bool loop = false) {
        return LoadSound(LoadClip(absolutePath), loop);
    }
    /// None when it is missing, which is logged.
    static Clip LoadClip(const std::string& resourcePath);
    static std::string GetSoundPath(const std::string& key, bool common);
    /// The name of the file, and whether it lies in the folder of all games.
    static std::pair<std::string, bool> ParseSoundKey(const std::string& key);

    // Fades. They stand still while the game's time does.

    Source* PlayFade(Source* targetAudio, float initialVolume = 0, float targetVolume = 1, float fadeTime = 1,
                     bool stopOnFinished = false, bool destroyOnFinished = false,
                     SoundClass soundClass = SoundClass::Sfx);
    /// Takes music that plays to another volume: at once where nothing may fade, while somebody mutes the game.
    void FadeMusic(Source& music, float volume);
    /// Lets go of a sound: it fades out and is gone then, or at once when nobody hears it. Nothing for none.
    void FadeAway(Source* source, float seconds, SoundClass soundClass = SoundClass::Sfx);
    /// False when it didn't fade.
    bool StopFade(Source* targetAudio, bool destroy = false);
    /// Fades the sound's last quarter of a second.
    void FadeOutTail(Source* targetAudio, engine::Delegate<void()> onFadeStarted = {}, bool stopOnFinished = true,
                     bool destroyOnFinished = true);

    // The older channel for music, for a piece by its file: "Common/Audio/background". Most music is shouted.

    /// False when there is none then.
    bool PlayBackgroundMusic(const std::string& musicKey, float volume = -1);
    void StopBackgroundMusic();
    bool IsBackgroundPlaying() const { return bgSource_ && bgSource_->IsPlaying(); }

    float DefaultSFXVolume() const { return defaultSFXVolume_; }
    float DefaultBackgroundVolume() const { return defaultBackgroundVolume_; }

    /// Stops a source and takes it away at once; nothing for none.
    static void Discard(Source* source);

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnLateUpdate() override;
    void OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene) override;

private:
    struct FadingAudioSource {
        engine::Ref<Source> Audio;
        float InitialVolume, TargetVolume, FadeTime;
        float fadeStartTime;
        bool stopOnFinish, DestroyOnFinish;

        /// True when it has ended.
        bool Update(float now) const;
    };

    void OnSync(const SyncCompleteEvent& event);
    void OnInitialized(const SettingsManagerInitializedEvent& event);
    void OnSettingsChanged(const Settings::AudioUserSettingsChangedEvent&);
    static void Store(SoundClass soundClass, bool value);
    /// Of those that are never cut short.
    bool OutlastsEffects(const Source& source) const;

    float defaultSFXVolume_ = 0.5f;
    float defaultBackgroundVolume_ = 0.3f;
    bool sfxEnabled_ = true;
    bool musicEnabled_ = true;
    SimpleMutex muteMutex_{"MUSIC_MUTE"};

    engine::Ref<Source> bgSource_;
    float backgroundVolume_ = 0;
    std::string backgroundKey_;
    std::vector<FadingAudioSource> audioFadeList_;
};

std::vector<engine::EnumValue> EnumNames(AudioManager::SoundClass*);

}  // namespace KestrowLib
