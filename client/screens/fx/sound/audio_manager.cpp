/*
 * Turns sound keys into AudioSources on the manager's own object, starts them, fades them and
 * takes them away. A key becomes a resource path, then a clip, then a silent source, which a play
 * or fade method starts if the matching switch allows it. Fades are entries in audioFadeList_ that
 * OnLateUpdate moves on each frame; PlayFade adds them and StopFade drops them, so one source
 * never has two. The switches come from the stored prefs first and then from the user settings,
 * and the setters write to both. backgroundVolume_ holds the level the older music has, or would
 * have if it could be heard.
 */
#include "client/screens/fx/sound/audio_manager.h"

#include <algorithm>

#include "client/base/core/behaviour/routine_extensions.h"
#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/base/util/engine/object_utils.h"
#include "client/screens/content/resources/redirector.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/records/audio_user_settings.h"
#include "client/servers/settings/user_settings_manager.h"
#include "client/shell/travel/traveler.h"

namespace KestrowLib {

using Extensions::MiscExt::Fmt;
using Settings::AudioUserSettings;
using Source = AudioManager::Source;
namespace RoutineExtensions = Kestrow::SDK::Behaviour::RoutineExtensions;

// The unnamed pointer only selects this overload by its type. The numbers follow the enum's order,
// Sfx 0 and Music 1, and have to change with it.
std::vector<engine::EnumValue> EnumNames(AudioManager::SoundClass*) { return {{"Sfx", 0}, {"Music", 1}}; }

namespace {

KWLog::DebugLogger Log() { return KWLog::L(CommonLogCategories::AudioManager); }
KWLog::DebugLogger Warn() { return KWLog::W(CommonLogCategories::AudioManager); }

float Clamp01(float value) { return std::clamp(value, 0.f, 1.f); }
std::string PrefsKey(AudioManager::SoundClass soundClass) {
    return Fmt(AudioManager::LAST_AUDIO_PREFS_KEY, Extensions::MiscExt::Name(soundClass, false, false));
}

}  // namespace

void AudioManager::OnAwake() {
    PersistentSingleton::OnAwake();
    const auto& game = Settings::BaseGameSettings::Current();
    defaultSFXVolume_ = game.DefaultSFXVolume;
    defaultBackgroundVolume_ = game.DefaultBackgroundVolume;
    // Until the player's settings are there.
    musicEnabled_ = Prefs::Get(PrefsKey(SoundClass::Music), true);
    sfxEnabled_ = Prefs::Get(PrefsKey(SoundClass::Sfx), true);
}

void AudioManager::OnStart() {
    PersistentSingleton::OnStart();
    // The listeners come before the look at the settings: those that exist already are read below,
    // and those that arrive later are caught by the events.
    AddEventListener<&AudioManager::OnSync>(this);
    AddEventListener<&AudioManager::OnInitialized>(this);
    AddEventListener<&AudioManager::OnSettingsChanged>(this);
    if (AudioUserSettings::Instance()) RefreshFromSettings();
}

// The switches

bool AudioManager::IsSfxEnabled() const { return IsUnmuted() && sfxEnabled_ && !Traveler::IsTraveling(); }

void AudioManager::OnSync(const SyncCompleteEvent& event) {
    // The event is raised with some settings manager; only the one for user settings matters here,
    // so the cast filters out the rest.
    if (dynamic_cast<IUserSettingsManager*>(event.Manager.Get())) RefreshFromSettings();
}

void AudioManager::OnInitialized(const SettingsManagerInitializedEvent& event) {
    if (dynamic_cast<IUserSettingsManager*>(event.Manager.Get())) RefreshFromSettings();
}

void AudioManager::OnSettingsChanged(const Settings::AudioUserSettingsChangedEvent&) { RefreshFromSettings(); }

// Calls a setter only where the value differs. The setters change their field before they write to
// the settings, so a change event raised by that write finds equal values here and goes no
// further.
void AudioManager::RefreshFromSettings() {
    const auto& settings = AudioUserSettings::Current();
    if (settings.IsMusicEnabled() != musicEnabled_) SetMusicEnabled(settings.IsMusicEnabled());
    if (settings.IsSfxEnabled() != sfxEnabled_) SetSfxEnabled(settings.IsSfxEnabled());
}

void AudioManager::Store(SoundClass soundClass, bool value) {
    Prefs::Set(PrefsKey(soundClass), value);
    Prefs::Save();
}

void AudioManager::SetMusicEnabled(bool value) {
    musicEnabled_ = true;  // a fade needs it, also one to silence
    IShouter& shouter = IShouter::Current();
    if (shouter.IsMusicPlaying())
        shouter.MuteMusic(!value);
    else if (IsBackgroundPlaying())
        FadeMusic(*bgSource_, value ? backgroundVolume_ : 0);
    musicEnabled_ = value;
    if (auto* settings = AudioUserSettings::Instance()) settings->SetMusicEnabled(value);
    Store(SoundClass::Music, value);
}

// PlayFade gives none while music is off or the game is muted. The volume is then set directly, so
// that the music has the right level when it is heard again.
void AudioManager::FadeMusic(Source& music, float volume) {
    if (!PlayFade(&music, music.Volume(), volume, 1, false, false, SoundClass::Music)) music.SetVolume(volume);
}

// Names the sources that SetSfxEnabled must pass over: the older background music, the shouter's
// current music and the intro, which is known only by its clip's name.
bool AudioManager::OutlastsEffects(const Source& source) const {
    return bgSource_ == &source || IShouter::Current().GetCurrentMusic() == &source ||
           (source.Clip() && source.Clip()->Name() == INTRO_THEME);
}

void AudioManager::SetSfxEnabled(bool value) {
    sfxEnabled_ = value;
    if (auto* settings = AudioUserSettings::Instance()) settings->SetSfxEnabled(value);
    Store(SoundClass::Sfx, value);
    if (value) return;
    for (Source* source : Object().GetAll<Source>()) {
        if (OutlastsEffects(*source)) continue;
        // One-shot effects are simply stopped. A loop goes on at volume 0 instead, so whoever
        // started it still holds a playing source and can end it in the usual way.
        if (!source->IsLooping()) {
            source->Stop();
            continue;
        }
        source->SetVolume(0);
        // A running fade would set the volume again in the next late update. With both ends at 0
        // it still runs to its end, and still stops or destroys the source if it was meant to, but
        // stays silent.
        for (FadingAudioSource& fade : audioFadeList_)
            if (fade.Audio == source) fade.InitialVolume = fade.TargetVolume = 0;
    }
}

// Sources

std::string AudioManager::GetSoundPath(const std::string& key, bool common) {
    return Fmt("{0}/{1}/{2}", ProjectSettings::GetResourceFolder(common), AUDIO_FOLDER, key);
}

std::pair<std::string, bool> AudioManager::ParseSoundKey(const std::string& key) {
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole key is kept; without a dot
    // the second substr keeps everything too. "Common/Audio/background.ogg" gives "background" and
    // true, "theme" gives "theme" and false.
    std::string name = key.substr(key.rfind('/') + 1);
    name = name.substr(0, name.rfind('.'));
    return {std::move(name), Extensions::MiscExt::ContainsIgnoreCase(key, "Common/Audio")};
}

AudioManager::Clip AudioManager::LoadClip(const std::string& resourcePath) {
    if (resourcePath.empty()) return nullptr;
    Clip clip = Redirector::LoadResource<engine::AudioClip>(resourcePath);
    if (!clip) Log()("No sound found with resource path: {0}", resourcePath);
    return clip;
}

// Each call adds a new source, so the same clip can sound several times at once. The source
// neither plays nor leaves by itself: the caller has to start it and see to its end.
Source* AudioManager::LoadSound(Clip clip, bool loop) {
    if (!clip) return nullptr;
    auto& source = Object().Add<Source>();
    source.SetClip(std::move(clip));
    source.SetLooping(loop);
    return &source;
}

void AudioManager::Discard(Source* source) {
    if (!source) return;
    source->Stop();
    Utils::Destroy(source);
}

// Effects

Source* AudioManager::PlaySound(const std::string& key, bool common, float volume, bool destroy) {
    if (!IsSfxEnabled() || key.empty()) return nullptr;
    Source* const source = LoadSound(key, common);
    if (!source) Warn()("No AudioSource found for {0} (common:{1})", key, common);
    PlaySound(source, volume, destroy);
    return source;
}

// A negative volume stands for the default one, while exactly 0 plays nothing. The delayed destroy
// leaves a second beyond the clip's length, and a looping source is never scheduled, as it has no
// end.
Source* AudioManager::PlaySound(Source* audioSource, float volume, bool destroy) {
    if (volume == 0 || !IsSfxEnabled() || !audioSource || !audioSource->Clip()) return nullptr;
    audioSource->SetVolume(volume < 0 ? defaultSFXVolume_ : volume);
    audioSource->Play();
    if (destroy && !audioSource->IsLooping()) Utils::Destroy(audioSource, audioSource->Clip()->Length() + 1);
    return audioSource;
}

Source* AudioManager::PlaySound(Clip clip, float volume, bool loop, bool destroy) {
    if (volume == 0 || !IsSfxEnabled() || !clip) return nullptr;
    // The inner call gets false for destroy, because the removal is scheduled here, once, after
    // the clip's exact length. The clip is passed on as a copy since its length is still needed
    // below.
    Source* const source = PlaySound(LoadSound(clip, loop), volume, false);
    if (source && destroy && !loop) Utils::Destroy(source, clip->Length());
    return source;
}

Source* AudioManager::PlaySoundFadeIn(const std::string& key, bool common, float volume, bool destroy, bool fadeOut) {
    if (!IsSfxEnabled() || key.empty()) return nullptr;
    Source* const source = LoadSound(key, common);
    if (!source) Warn()("No AudioSource found for {0} (common:{1})", key, common);
    return PlaySoundFadeIn(source, volume, destroy, fadeOut);
}

Source* AudioManager::PlaySoundFadeIn(Source* audioSource, float volume, bool destroy, bool fadeOut) {
    if (!IsSfxEnabled() || !audioSource) return nullptr;
    // The fade starts the source if it isn't playing. After that just one path takes care of the
    // removal: FadeOutTail if the end is to fade as well, otherwise the delayed destroy.
    PlayFade(audioSource, 0, volume < 0 ? defaultSFXVolume_ : volume, ShortFade);
    if (fadeOut)
        FadeOutTail(audioSource, {}, true, destroy);
    else if (destroy && !audioSource->IsLooping() && audioSource->Clip())
        Utils::Destroy(audioSource, audioSource->Clip()->Length() + 1);
    return audioSource;
}

// Fades

Source* AudioManager::PlayFade(Source* targetAudio, float initialVolume, float targetVolume, float fadeTime,
                               bool stopOnFinished, bool destroyOnFinished, SoundClass soundClass) {
    // None means that the sound class is off or there is no source, and callers use this to choose
    // another way, such as stopping at once. Nothing has been changed by then.
    if (!targetAudio || !IsSoundClassEnabled(soundClass)) return nullptr;
    // The old fade has to go first, or two entries would set the volume of the same source in
    // turn. Its stop and destroy flags go with it, so only those of the new fade count.
    StopFade(targetAudio);
    if (!targetAudio->Clip()) return targetAudio;
    targetAudio->SetVolume(initialVolume);
    if (!targetAudio->IsPlaying()) targetAudio->Play();
    audioFadeList_.push_back({targetAudio, initialVolume, targetVolume, fadeTime,
                              engine::Application::Current().Clock().Time(), stopOnFinished, destroyOnFinished});
    return targetAudio;
}

void AudioManager::FadeAway(Source* source, float seconds, SoundClass soundClass) {
    const bool isHeard = Extensions::MiscExt::isPlayingSafe(source);  // a fade would start one that has ended
    if (!isHeard || !PlayFade(source, source->Volume(), 0, seconds, true, true, soundClass)) Discard(source);
}

bool AudioManager::StopFade(Source* targetAudio, bool destroy) {
    // Removes the entry without touching the volume: the source stays at the level that the fade
    // had reached.
    const bool faded = std::erase_if(audioFadeList_, [&](const auto& fade) { return fade.Audio == targetAudio; }) > 0;
    if (destroy) Discard(targetAudio);
    return faded;
}

bool AudioManager::FadingAudioSource::Update(float now) const {
    if (!Audio || !Audio->IsPlaying()) return true;
    const float t = FadeTime > 0 ? Clamp01((now - fadeStartTime) / FadeTime) : 1;
    Audio->SetVolume(engine::Lerp(InitialVolume, TargetVolume, t));
    if (t >= 1 && stopOnFinish && FadeTime > 0) Audio->Stop();
    return t >= 1;
}

void AudioManager::OnLateUpdate() {
    PersistentSingleton::OnLateUpdate();
    const float now = engine::Application::Current().Clock().Time();
    // The predicate does the work: it moves each fade on and tells which ones to erase. Discard
    // may run in here because it doesn't touch audioFadeList_; calling StopFade or PlayFade from
    // this place would change the list while it is being walked. The source may be gone already,
    // and Discard accepts none.
    std::erase_if(audioFadeList_, [&](const FadingAudioSource& fade) {
        if (!fade.Update(now)) return false;
        if (fade.DestroyOnFinish) Discard(fade.Audio.Get());
        return true;
    });
}

void AudioManager::FadeOutTail(Source* targetAudio, engine::Delegate<void()> onFadeStarted, bool stopOnFinished,
                               bool destroyOnFinished) {
    if (!IsSfxEnabled() || !targetAudio) return;
    // The wait can outlast the source, so the callback holds a Ref and looks again. If the sound
    // has ended by then, onFadeStarted isn't called and only the removal is left to do.
    const auto fade = [this, source = engine::Ref<Source>(targetAudio), onFadeStarted, stopOnFinished,
                       destroyOnFinished] {
        if (!source || !source->IsPlaying()) {
            if (destroyOnFinished) Discard(source.Get());
            return;
        }
        // Silenced meanwhile, it can't fade any more: its clip ends by itself.
        if (!PlayFade(source.Get(), source->Volume(), 0, ShortFade, stopOnFinished, destroyOnFinished) &&
            destroyOnFinished)
            Utils::Destroy(source.Get(), 1);
        onFadeStarted();
    };
    // Without a clip the length counts as 0, so there is nothing to wait for.
    const float length = targetAudio->Clip() ? targetAudio->Clip()->Length() : 0;
    RoutineExtensions::WaitForAudioAndExec(*this, length, fade, ShortFade);
}

// The older music

bool AudioManager::PlayBackgroundMusic(const std::string& musicKey, float volume) {
    Log()("PlayBackgroundMusic {0}", musicKey);
    const auto [name, common] = ParseSoundKey(musicKey);
    if (name.empty()) {
        Warn()("Can not play a BG music with a null key!");
        return false;
    }
    const float target = Clamp01(volume <= 0 ? defaultBackgroundVolume_ : volume);
    const float start = Clamp01(backgroundVolume_);
    // The same name still counts as another piece if its source has been destroyed, since it must
    // be loaded anew.
    const bool isOther = name != backgroundKey_ || !bgSource_;
    Source* const source = isOther ? LoadSound(name, common, true) : bgSource_.Get();
    // Two cases end here: nothing could be loaded, which gives false and leaves the old music
    // alone, and the same piece already playing at the wanted volume, which gives true.
    if (!source || (!isOther && target == start && source->IsPlaying())) return source != nullptr;

    Source* const replaced = isOther ? bgSource_.Get() : nullptr;
    if (IsMusicEnabled()) {
        // The new piece takes over at the old one's level. With 0.3 before and 0.5 wanted, it goes
        // from 0.3 to 0.5 in a second while the old one falls from 0.3 to 0 in a quarter of a
        // second and is destroyed. On the first call there is no old one, and PlayFade does
        // nothing for none.
        PlayFade(source, start, target, 1, false, false, SoundClass::Music);
        PlayFade(replaced, start, 0, ShortFade, true, true, SoundClass::Music);
    } else {
        // Music that is off still runs at volume 0, so that SetMusicEnabled finds it playing and
        // can raise it to backgroundVolume_, which is set below in either case.
        source->SetVolume(0);
        source->Play();
        Discard(replaced);  // nobody hears it, but it would go on for ever
    }
    backgroundVolume_ = target;
    bgSource_ = source;
    backgroundKey_ = name;
    return true;
}

// Ends both channels, the shouter's first. The source itself is kept, as the fade stops but
// doesn't destroy it, so the same key can start it again; with backgroundVolume_ at 0 it then
// rises from silence.
void AudioManager::StopBackgroundMusic() {
    IShouter::Current().EnableMusic(false);
    if (!IsBackgroundPlaying()) return;
    if (!PlayFade(bgSource_.Get(), bgSource_->Volume(), 0, ShortFade, true, false, SoundClass::Music))
        bgSource_->Stop();
    backgroundVolume_ = 0;
}

void AudioManager::OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene) {
    PersistentSingleton::OnTravelToSceneCompleted(prevScene, newScene);
    // Clears away what has ended or was never started, such as sounds played without destroy. The
    // background source is spared even when stopped, because PlayBackgroundMusic may use it again.
    for (Source* source : Object().GetAll<Source>())
        if (bgSource_ != source && !source->IsPlaying()) Utils::Destroy(source);
}

}  // namespace KestrowLib
