#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/base/core/neighbours/neighbour.h"
#include "client/base/core/neighbours/sound_keys.h"
#include "engine/base/delegate.h"

namespace engine {
class AudioSource;
}

namespace KestrowLib {

class ShouterBank;

/// A sound that waits for its turn.
struct QueuedShout {
    ShoutKey Shout;
    int Index = -1;      ///< of the clip; -1: any
    float Timeout = -1;  ///< seconds until the next one; below 0: the clip's length
    bool AutoFadeOut = false;
    engine::Delegate<void(const QueuedShout&, engine::AudioSource*)> onPlayed;
    engine::Delegate<void(const QueuedShout&)> onFinished;
};

/// Plays sounds by their keys:
///   IShouter::Current().Shout(CommonShouterKeys::ButtonClick);
/// Nothing is heard while there is no shouter, no bank with that key, or no effects at all; `onFinished` is called in
/// any case, at once then. A volume of -1 is the usual one. The sources are there for changing what sounds right now.
class IShouter : public Neighbour<IShouter> {
public:
    using Bank = std::shared_ptr<ShouterBank>;
    using OnFinished = engine::Delegate<void()>;

    /// One of the key's clips, by chance. It has finished after `timeOut` seconds; below 0, after the clip's length.
    virtual engine::AudioSource* Shout(const ShoutKey& /*key*/, OnFinished onFinished = {}, float /*timeOut*/ = -1,
                                       bool /*fadeInOut*/ = false, float /*volume*/ = -1) {
        onFinished();
        return nullptr;
    }
    /// The key's clip of that number.
    virtual engine::AudioSource* Shout(const ShoutKey& /*key*/, int /*index*/, OnFinished onFinished = {},
                                       float /*timeOut*/ = -1, bool /*fadeInOut*/ = false, float /*volume*/ = -1) {
        onFinished();
        return nullptr;
    }
    /// Until StopShoutLoop, or until the player travels to another scene.
    virtual engine::AudioSource* ShoutLoop(const ShoutKey& /*key*/, float /*volume*/ = -1) { return nullptr; }
    virtual void StopShoutLoop(const ShoutKey& /*key*/, bool /*fade*/ = true, float /*fateTime*/ = 0.25f) {}
    virtual bool HasShout(const ShoutKey& /*key*/) const { return false; }

    /// After those that were queued before; they never overlap.
    virtual void QueueShout(QueuedShout /*shout*/) {}

    /// The jingle of the house, while the game starts.
    virtual void PlayIntro() {}

    // The music. It plays on through travels, and crosses over into the next one.
    virtual bool ShoutMusic(const ShoutKey& /*key*/, float /*volume*/ = -1) { return false; }
    /// By its file: "Common/Audio/background".
    virtual bool ShoutMusicFile(const std::string& /*file*/, float /*volume*/ = -1) { return false; }
    /// From the content server, unless other music is wanted by the time that it comes.
    virtual void ShoutRemoteMusic(const std::string& /*audioPath*/, float /*volume*/ = -1, OnFinished onFailed = {}) {
        onFailed();
    }
    virtual bool IsMusicPlaying() const { return false; }
    /// The music goes on, but isn't heard.
    virtual void MuteMusic(bool /*mute*/) {}
    /// Off: the music ends, and none is played until it is on again.
    virtual void EnableMusic(bool /*enable*/) {}
    virtual engine::AudioSource* GetCurrentMusic() const { return nullptr; }

    // The banks say which clips belong to a key. Of several with the same key the last one counts.
    virtual bool RegisterBank(Bank /*bank*/) { return false; }
    virtual bool UnregisterBank(const Bank& /*bank*/) { return false; }
    /// Up to the first one that wasn't registered.
    virtual bool UnregisterBanks(const std::vector<Bank>& /*banks*/) { return false; }
    virtual Bank GetShouterBank(const ShoutKey& /*key*/) const { return nullptr; }
    /// Writes them to the log, if the category Shouter is on.
    virtual void DumpBanks() const {}
};

}  // namespace KestrowLib
