#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/base/core/neighbours/i_shouter.h"
#include "engine/audio/audio_source.h"

namespace KestrowLib {

/// Says which clips belong to the keys that it serves, and plays them for the shouter that it is registered with.
/// Letter case never matters in a key.
class ShouterBank : public virtual engine::Tracked, public std::enable_shared_from_this<ShouterBank> {
public:
    using OnFinished = IShouter::OnFinished;
    using Clip = std::shared_ptr<const engine::AudioClip>;

    /// False when it has nothing to play.
    bool Init(IShouter& owner);
    void Cleanup();
    IShouter* Owner() const { return owner_.Get(); }

    /// In lower case.
    virtual std::vector<std::string> GetKeys() const = 0;
    bool HasShout(const ShoutKey& key) const { return GetNumClipsForShout(key) > 0; }
    virtual int GetNumClipsForShout(const ShoutKey& key) const = 0;

    // One of the key's clips by chance, or that of the index. None when there is none, or when effects are off.
    static constexpr int AnyClip = -1;
    engine::AudioSource* Shout(const ShoutKey& key, int index = AnyClip, OnFinished onFinished = {}, float timeout = -1,
                               bool fadeInOut = false, float volume = -1) const;
    engine::AudioSource* ShoutLoop(const ShoutKey& key, float volume = -1) const;
    /// Doesn't play yet.
    engine::AudioSource* LoadShout(const ShoutKey& key, bool loop, int index = AnyClip) const;

    /// For the log.
    virtual std::string ToString() const;

protected:
    virtual bool InitBank() = 0;
    virtual void CleanupBank() = 0;
    /// None when it is missing.
    virtual Clip LoadClip(const std::string& key, std::size_t index) const = 0;

private:
    static void CallWhenFinished(const engine::AudioSource* source, OnFinished onFinished, float timeout);

    engine::Ref<IShouter> owner_;
};

/// Sounds that came with the game, by the names of their files.
class ShouterBankFromResources : public ShouterBank {
public:
    std::vector<std::string> GetKeys() const override;
    int GetNumClipsForShout(const ShoutKey& key) const override;
    /// "rudivirod/Audio/background"; empty for a clip that the key doesn't have.
    std::string GetSoundResourcePath(const ShoutKey& key, int index) const;

protected:
    /// In the folder of the game, not in that of all games.
    virtual bool IsGameBank() const = 0;
    void AddToBank(const ShoutKey& key, const std::vector<std::string>& names, const std::string& prefix = {});
    void CleanupBank() override { soundBank_.clear(); }
    Clip LoadClip(const std::string& key, std::size_t index) const override;

private:
    std::map<std::string, std::vector<std::string>> soundBank_;
};

/// What every game of the family brings along for itself and for all.
class CommonShouterBank : public ShouterBankFromResources {
    bool IsGameBank() const override { return false; }
    bool InitBank() override;
};
class GameShouterBank : public ShouterBankFromResources {
    bool IsGameBank() const override { return true; }
    bool InitBank() override;
};

}  // namespace KestrowLib
