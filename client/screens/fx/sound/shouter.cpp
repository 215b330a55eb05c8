/*
 * Plays sounds by key: banks know the clips, the shouter finds the right bank, and AudioManager
 * does the playing and fading. A key is looked up in bankLUT_, which is rebuilt whenever a bank
 * comes or goes. On top of single shouts there are loops, held by key in loopBank_, a queue that
 * plays one shout after another, and one piece of music in bgSource_. The music methods, whether
 * by key, file, clip or download, all end in PlaySource. The derived shouters at the end only add
 * their banks in InitBanks, which Start calls.
 */
#include "client/screens/fx/sound/shouter.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/animation_events.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/screens/content/downloads/download_controller.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "client/screens/fx/sound/shouter_bank_from_bundle.h"
#include "client/servers/settings/project/base_game_settings.h"

namespace KestrowLib {
namespace {

using engine::AudioSource;

KWLog::DebugLogger ShouterLog() { return KWLog::L(CommonLogCategories::Shouter); }

}  // namespace

void Shouter::Start() {
    // Set before InitBanks, so code that runs while the banks load already finds this shouter
    // through IShouter::Current().
    SetCurrent(this);
    engine::Application::Current().Get<SceneSounds>();
    defaultBackgroundVolume_ = Settings::BaseGameSettings::Current().DefaultBackgroundVolume;
    InitBanks();
    Events::GlobalEventManager::AddListener<&Shouter::OnTravelToSceneCompleted>(this);
    Events::GlobalEventManager::AddListener<&Shouter::OnPlayShoutAnimEvent>(this);
}

void Shouter::PlayIntro() {
    if (auto* const audio = AudioManager::Instance()) audio->PlayIntroTheme();
}

void Shouter::OnPlayShoutAnimEvent(const Events::PlayShoutAnimEvent& event) { Shout(event.Data, {}, -1, false, -1); }

// Banks

bool Shouter::RegisterBank(Bank bank) {
    // Refuses none and duplicates, so callers may pass the result of a factory that can fail
    // without checking it.
    if (!bank || std::ranges::find(shouterBanks_, bank) != shouterBanks_.end()) return false;
    shouterBanks_.push_back(bank);
    // The bank is in the list before Init runs, so a failure is undone by UnregisterBank, which
    // also lets the bank clean up. Its keys can only be found after UpdateBanks.
    if (!bank->Init(*this)) {
        UnregisterBank(bank);
        return false;
    }
    UpdateBanks();
    return true;
}

bool Shouter::UnregisterBank(const Bank& bank) {
    const auto place = std::ranges::find(shouterBanks_, bank);
    if (place == shouterBanks_.end()) return false;
    const Bank removed = *place;  // the caller's may be the one in the list
    // Erased first, so that the table built at the end no longer holds the bank. Its loops are let
    // go before Cleanup, while the bank is still whole.
    shouterBanks_.erase(place);
    StopLoopsFrom(removed);
    removed->Cleanup();
    UpdateBanks();
    return true;
}

bool Shouter::UnregisterBanks(const std::vector<Bank>& banks) {
    return std::ranges::all_of(banks, [this](const Bank& bank) { return UnregisterBank(bank); });
}

// Builds the table anew in the order of registration, and a later bank overwrites an earlier one.
// If banks A and B both have a key, B plays it; once B is unregistered, the rebuild gives the key
// back to A.
void Shouter::UpdateBanks() {
    bankLUT_.clear();
    for (const Bank& bank : shouterBanks_)
        for (const std::string& key : bank->GetKeys())
            if (bank->HasShout(key)) bankLUT_[key] = bank;
}

Shouter::Bank Shouter::GetShouterBank(const ShoutKey& key) const {
    const auto bank = bankLUT_.find(key.Lower());
    return bank == bankLUT_.end() ? nullptr : bank->second;
}

void Shouter::DumpBanks() const {
    std::string dump = "Shouter Dump\nLoaded Banks";
    for (const Bank& bank : shouterBanks_) dump += "\n - " + bank->ToString();
    ShouterLog()(dump);
}

// Sounds

AudioSource* Shouter::Shout(const ShoutKey& key, OnFinished onFinished, float timeOut, bool fadeInOut, float volume) {
    // AnyClip leaves the choice among a key's clips to the bank, where the overload with an index
    // asks for a certain one.
    return Shout(key, ShouterBank::AnyClip, std::move(onFinished), timeOut, fadeInOut, volume);
}

AudioSource* Shouter::Shout(const ShoutKey& key, int index, OnFinished onFinished, float timeOut, bool fadeInOut,
                            float volume) {
    const auto* audio = AudioManager::Instance();
    if (const Bank bank = GetShouterBank(key); bank && audio && audio->IsSfxEnabled())
        return bank->Shout(key, index, std::move(onFinished), timeOut, fadeInOut, volume);
    ShouterLog()("Failed to play {0}, no ShouterBank registered for it!", key.Text());
    // Called at once when nothing can be played, so that whoever waits for the end isn't left
    // hanging; the queue relies on this to move on.
    onFinished();
    return nullptr;
}

AudioSource* Shouter::ShoutLoop(const ShoutKey& key, float volume) {
    // An older loop of the same key is cut without a fade. Otherwise its entry in loopBank_ would
    // be overwritten below and nothing could stop it any more.
    StopShoutLoop(key, false, 0);
    const auto* audio = AudioManager::Instance();
    const Bank bank = GetShouterBank(key);
    if (!bank || !audio || !audio->IsSfxEnabled()) {
        ShouterLog()("Failed to play {0} as loop, no ShouterBank registered for it!", key.Text());
        return nullptr;
    }
    AudioSource* const source = bank->ShoutLoop(key, volume);
    loopBank_[key.Lower()] = {bank, source};
    return source;
}

void Shouter::StopShoutLoop(const ShoutKey& key, bool fade, float fateTime) {
    auto* const audio = AudioManager::Instance();
    const auto loop = loopBank_.find(key.Lower());
    if (!audio || loop == loopBank_.end()) return;
    AudioSource* const source = loop->second.Audio.Get();
    // The entry goes before the source is looked at, so a loop whose source has been destroyed is
    // forgotten too.
    loopBank_.erase(loop);
    if (!source) return;
    // PlayFade gives none when effects are off, and the source is then discarded at once. While it
    // fades it no longer loops, so AudioManager::SetSfxEnabled treats it like any one-shot effect
    // and stops it.
    if (fade && fateTime > 0 && audio->PlayFade(source, source->Volume(), 0, fateTime, true, true))
        source->SetLooping(false);
    else
        AudioManager::Discard(source);
}

void Shouter::StopAllLoops(bool fade) {
    // Walks a copy, because StopShoutLoop erases from loopBank_ and would invalidate the iterator.
    const auto loops = loopBank_;
    for (const auto& [key, loop] : loops) StopShoutLoop(key, fade, AudioManager::ShortFade);
}

void Shouter::StopLoopsFrom(const Bank& bank) {
    const auto loops = loopBank_;
    // Loops whose bank no longer exists are ended along with those of the given one, as nobody
    // else would claim them.
    for (const auto& [key, loop] : loops)
        if (loop.Owner.expired() || loop.Owner.lock() == bank) StopShoutLoop(key, true, AudioManager::ShortFade);
}

// The queue

void Shouter::QueueShout(QueuedShout shout) {
    shoutQueue_.push_back(std::move(shout));
    // The shout that is playing stays at the front until it is over. A size of 1 therefore means
    // that nothing was under way and this one can start; at 2 or more it waits for
    // OnQueuedShoutFinished.
    if (shoutQueue_.size() == 1) ProcessShoutQueue();
}

namespace {

// Runs a caller's callback and logs what it throws. An exception that got out would skip the pop
// and the next start, and the queue would stand still.
template <class Callback, class... Arguments>
void CallSafely(const Callback& callback, const QueuedShout& shout, const Arguments&... arguments) {
    try {
        callback(shout, arguments...);
    } catch (...) {
        KWLog::F(CommonLogCategories::Traveler, std::current_exception())("A callback of the shout {0} failed",
                                                                          shout.Shout.Text());
    }
}

}  // namespace

void Shouter::ProcessShoutQueue() {
    if (shoutQueue_.empty()) return;
    // A copy, since the front is popped while the callbacks still need the shout.
    const QueuedShout shout = shoutQueue_.front();
    // The callback must exist before the source does, so both share this holder, which is filled
    // once Shout returns. If nothing can be played, whenOver runs inside Shout with the holder
    // still empty.
    const auto audio = std::make_shared<engine::Ref<AudioSource>>();
    const OnFinished whenOver(*this, [this, shout, audio] { OnQueuedShoutFinished(shout, *audio); });
    *audio = Shout(shout.Shout, shout.Index, whenOver, shout.Timeout, false, -1);
    CallSafely(shout.onPlayed, shout, audio->Get());
}

void Shouter::OnQueuedShoutFinished(const QueuedShout& shout, const engine::Ref<AudioSource>& audio) {
    CallSafely(shout.onFinished, shout);
    if (shout.AutoFadeOut && Extensions::MiscExt::isPlayingSafe(audio))
        AudioManager::Instance()->PlayFade(audio.Get(), audio->Volume(), 0, 0.125f);
    // Popped only after onFinished has run. A shout queued from within that callback thus finds
    // the finished one still in the list, makes the size 2 and waits, instead of being started
    // here and there at once.
    if (!shoutQueue_.empty()) shoutQueue_.pop_front();
    ProcessShoutQueue();
}

// Music

bool Shouter::ShoutMusic(const ShoutKey& key, float volume) {
    // Counts each wish for music, even one that comes to nothing, so that a download asked for
    // earlier can tell that it is out of date.
    ++musicWishes_;
    if (!musicEnabled_) {
        ShouterLog()("Can not play music {0} because music has been disabled!", key.Text());
        // Music that is switched off isn't a failure, so callers get true and needn't look for a
        // substitute.
        return true;
    }
    ShouterLog()("ShoutMusic {0}", key.Text());
    if (key.Text().empty()) {
        ShouterLog()("Can not play a BG music with a null key!");
        return false;
    }
    const Bank bank = GetShouterBank(key);
    if (!bank) ShouterLog()("Failed to play {0}, no ShouterBank registered for it!", key.Text());
    return PlaySource(bank ? bank->LoadShout(key, true) : nullptr, volume);
}

bool Shouter::ShoutMusicFile(const std::string& file, float volume) {
    ++musicWishes_;
    auto* const audio = AudioManager::Instance();
    const auto [name, common] = AudioManager::ParseSoundKey(file);
    if (!audio || name.empty()) return false;
    ShouterLog()("ShoutMusicFile {0}", file);
    return !musicEnabled_ || PlaySource(audio->LoadSound(name, common, true), volume);
}

bool Shouter::ShoutMusic(ShouterBank::Clip clip, float volume) {
    if (!clip) {
        ShouterLog()("Can not find BG remote music!");
        return false;
    }
    if (!musicEnabled_) {
        ShouterLog()("Can not play music {0} because music has been disabled!", clip->Name());
        return true;
    }
    ShouterLog()("ShoutMusic {0}", clip->Name());
    auto* const audio = AudioManager::Instance();
    return PlaySource(audio ? audio->LoadSound(std::move(clip), true) : nullptr, volume);
}

void Shouter::ShoutRemoteMusic(const std::string& audioPath, float volume, OnFinished onFailed) {
    constexpr int AnHour = 3600;
    auto* const downloads = DownloadController::Instance();
    if (!downloads) return onFailed();
    // The answer may come much later and only counts if no other wish has been made since. If this
    // one is number 5 and a ShoutMusic by key makes it 6, the clip is dropped without a call to
    // onFailed. EnableMusic(false) raises the number for the same reason.
    const auto onAnswer = [this, volume, onFailed = std::move(onFailed), wish = ++musicWishes_](
                              bool success, const DownloadController::AudioClipHandle& clip) {
        if (wish != musicWishes_) return;
        if (!success || !clip.IsValid()) return onFailed();
        ShoutMusic(clip.Data()->Data(), volume);  // the source holds the clip for as long as it plays
    };
    downloads->DownloadAudio(audioPath, CacheType::Version, AnHour, {*this, onAnswer});
}

/// Lets the new music take the place of the old one. The same music again only changes its volume.
bool Shouter::PlaySource(AudioSource* newSource, float volume) {
    // With nothing new to play the old music goes on, and the result tells whether there is any.
    if (!newSource) return bool(bgSource_);
    auto& audio = *AudioManager::Instance();
    const float target = std::clamp(volume <= 0 ? defaultBackgroundVolume_ : volume, 0.f, 1.f);
    // Music is compared by the name of its clip, as each request brings a new source. The new
    // source must have a clip, which those from LoadSound do.
    const bool isSame = bgSource_ && bgSource_->Clip() && bgSource_->Clip()->Name() == newSource->Clip()->Name();
    if (isSame) {
        AudioManager::Discard(newSource);
        if (target == backgroundVolume_ && bgSource_->IsPlaying()) return true;
    }

    AudioSource* const replaced = isSame ? nullptr : bgSource_.Get();
    AudioSource* const music = isSame ? bgSource_.Get() : newSource;
    // The same piece goes on from its present volume, even in the middle of a fade: at 0.2 on the
    // way to 0.3, a wish for 0.6 fades from 0.2 to 0.6. Another piece starts at the level the old
    // one was meant to have.
    const float start = isSame && music->IsPlaying() ? music->Volume() : std::clamp(backgroundVolume_, 0.f, 1.f);
    using enum AudioManager::SoundClass;
    if (!audio.PlayFade(music, start, target, 1, false, false, Music)) {
        music->SetVolume(0);  // it goes on unheard, and comes in when music is switched on
        if (!music->IsPlaying()) music->Play();
    }
    audio.FadeAway(replaced, AudioManager::ShortFade, Music);
    // Kept even when music is silent, because MuteMusic(false) fades back to this value.
    backgroundVolume_ = target;
    bgSource_ = music;
    return true;
}

// Leaves backgroundVolume_ alone, so that unmuting knows where to return to.
void Shouter::MuteMusic(bool mute) {
    if (!IsMusicPlaying()) return;
    AudioManager::Instance()->FadeMusic(*bgSource_, mute ? 0 : backgroundVolume_);
}

// Switching on only lets later wishes through and starts nothing. Switching off fades the music
// out but keeps its source; as backgroundVolume_ is 0 by then, the same piece shouted again rises
// from silence.
void Shouter::EnableMusic(bool enable) {
    musicEnabled_ = enable;
    if (enable) return;
    ++musicWishes_;
    if (!bgSource_) return;
    backgroundVolume_ = 0;
    if (!IsMusicPlaying()) return;
    if (!AudioManager::Instance()->PlayFade(bgSource_.Get(), bgSource_->Volume(), 0, AudioManager::ShortFade, true,
                                            false, AudioManager::SoundClass::Music))
        bgSource_->Stop();
}

// Order matters, since a later bank wins a key that several have: the game's bank overrides the
// common one.
void CommonShouter::InitBanks() {
    Shouter::InitBanks();
    RegisterBank(std::make_shared<CommonShouterBank>());
    RegisterBank(std::make_shared<GameShouterBank>());
}

}  // namespace KestrowLib

namespace TandrelRudivirod::Application::Shouter {

using KestrowLib::CommonShouterKeys;

bool ZuruvevShouterBankFromResources::InitBank() {
    // Both keys lead to the same clip, so going from one to the other only adjusts the volume in
    // PlaySource and doesn't start the music again.
    AddToBank(CommonShouterKeys::BackgroundMusicEntry, {"background"});
    AddToBank(CommonShouterKeys::BackgroundMusic, {"background"});
    return true;
}

void ZuruvevShouter::Initialize() {
    KestrowLib::SingletonDefault<ZuruvevShouter>::Initialize();
    Start();
}

// Comes after the common banks, so its background music takes precedence over theirs. The bundle's
// bank is last and wins over all before it; if it can't be created, RegisterBank turns the null
// down and the others stay as they are.
void ZuruvevShouter::InitBanks() {
    CommonShouter::InitBanks();
    RegisterBank(std::make_shared<ZuruvevShouterBankFromResources>());
    // Most sounds come with the scenes' content; these are there from the start.
    RegisterBank(KestrowLib::CommonShouterBankFromBundle::CreateOrNull("templates/sounds/rudivirod"));
}

}  // namespace TandrelRudivirod::Application::Shouter
