#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "client/base/core/behaviour/singleton.h"
#include "client/screens/fx/sound/shouter_bank.h"

namespace KestrowLib {

namespace Events {
struct AppLifeCycleTravelCompletedEvent;
struct PlayShoutAnimEvent;
}  // namespace Events

/// The shouter: finds the bank of a key and plays it through the audio manager. It knows which sounds repeat, which
/// music is on, and which sounds wait for their turn. A game has a class of its own that brings its banks.
class Shouter : public IShouter {
public:
    engine::AudioSource* Shout(const ShoutKey& key, OnFinished onFinished, float timeOut, bool fadeInOut,
                               float volume) override;
    engine::AudioSource* Shout(const ShoutKey& key, int index, OnFinished onFinished, float timeOut, bool fadeInOut,
                               float volume) override;
    engine::AudioSource* ShoutLoop(const ShoutKey& key, float volume) override;
    void StopShoutLoop(const ShoutKey& key, bool fade, float fateTime) override;
    void StopAllLoops(bool fade = true);
    bool HasShout(const ShoutKey& key) const override { return GetShouterBank(key) != nullptr; }
    void QueueShout(QueuedShout shout) override;
    void PlayIntro() override;

    bool ShoutMusic(const ShoutKey& key, float volume) override;
    bool ShoutMusicFile(const std::string& file, float volume) override;
    bool ShoutMusic(ShouterBank::Clip clip, float volume = -1);
    void ShoutRemoteMusic(const std::string& audioPath, float volume, OnFinished onFailed) override;
    bool IsMusicPlaying() const override { return bgSource_ && bgSource_->IsPlaying(); }
    void MuteMusic(bool mute) override;
    void EnableMusic(bool enable) override;
    engine::AudioSource* GetCurrentMusic() const override { return bgSource_.Get(); }

    bool RegisterBank(Bank bank) override;
    bool UnregisterBank(const Bank& bank) override;
    bool UnregisterBanks(const std::vector<Bank>& banks) override;
    Bank GetShouterBank(const ShoutKey& key) const override;
    void DumpBanks() const override;

protected:
    /// Becomes the one that everybody reaches, and gets its banks.
    void Start();
    virtual void InitBanks() {}

private:
    struct LoopSource {
        std::weak_ptr<ShouterBank> Owner;
        engine::Ref<engine::AudioSource> Audio;
    };

    void OnTravelToSceneCompleted(const Events::AppLifeCycleTravelCompletedEvent&) { StopAllLoops(); }
    void OnPlayShoutAnimEvent(const Events::PlayShoutAnimEvent& event);
    void UpdateBanks();
    void StopLoopsFrom(const Bank& bank);
    bool PlaySource(engine::AudioSource* newSource, float volume);
    void ProcessShoutQueue();
    void OnQueuedShoutFinished(const QueuedShout& shout, const engine::Ref<engine::AudioSource>& audio);

    std::vector<Bank> shouterBanks_;
    std::map<std::string, Bank> bankLUT_;  ///< by their keys in lower case, as the loops
    std::map<std::string, LoopSource> loopBank_;
    std::deque<QueuedShout> shoutQueue_;  ///< the first one plays

    engine::Ref<engine::AudioSource> bgSource_;
    float defaultBackgroundVolume_ = 0.3f;
    float backgroundVolume_ = 0;
    bool musicEnabled_ = true;
    int musicWishes_ = 0;  ///< so far: a download for an earlier one comes too late
};

/// With the sounds that every game of the family has.
class CommonShouter : public Shouter {
protected:
    void InitBanks() override;
};

}  // namespace KestrowLib

namespace TandrelRudivirod::Application::Shouter {

class ZuruvevShouterBankFromResources : public KestrowLib::ShouterBankFromResources {
    bool IsGameBank() const override { return true; }
    bool InitBank() override;
};

/// The shouter of this game. Asking for the instance starts it.
class ZuruvevShouter : public KestrowLib::CommonShouter, public KestrowLib::SingletonDefault<ZuruvevShouter> {
protected:
    void Initialize() override;
    void InitBanks() override;
};

}  // namespace TandrelRudivirod::Application::Shouter
