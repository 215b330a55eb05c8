#pragma once

// Only data uses these: older scenes of other games.

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/neighbour.h"
#include "engine/anim/animation_clip.h"
#include "engine/anim/sprite_animator.h"

namespace KestrowLib {

class BundleDescriptor;

/// What plays for a key: pictures, a clip, or both.
struct AnimationDefinition {
    static void Describe(engine::ClassBuilder<AnimationDefinition>& type);

    std::string AnimationKey;
    bool UseSpriteAnimation = true;
    std::shared_ptr<const engine::SpriteAnimation> Library;  ///< none: that of the object
    std::string ClipName;                                    ///< of the library
    bool SyncFrames = true;                                  ///< all that play it show the same picture
    std::string CollectionName;  ///< of a bundle that brings the pictures; empty: the game's
    bool UseEngineAnimation = false;
    std::shared_ptr<const engine::AnimationClip> EngineClip;
    /// Plays it where the object can't; carries an AnimationInstance.
    std::shared_ptr<const engine::SceneObject> AnimationInstancePrefab;
};

/// Wants to know when the bundle that it stands on goes.
class IAnimationBankFromBundle : public virtual engine::Tracked {
public:
    virtual void OnBundleDestroyed() = 0;
};

/// Lists the animations of a content bundle; lies on a template, beside its BundleDescriptor.
class AnimBundle : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<AnimBundle>& type);

    /// All that the bundle brings along, named in a definition or not.
    std::vector<std::shared_ptr<const engine::SpriteAnimation>> GetSpriteAnimations() const;
    std::vector<std::shared_ptr<const engine::AnimationClip>> GetEngineAnimations() const;
    /// None for an unknown key. Letter case doesn't matter.
    const AnimationDefinition* GetAnimationDefinition(const std::string& animKey) const;
    std::vector<std::string> GetKeys() const;
    bool HasKey(const std::string& key) const { return GetAnimationDefinition(key) != nullptr; }

    engine::Ref<IAnimationBankFromBundle> Owner;
    std::vector<AnimationDefinition> AnimationBank;

protected:
    void Destroyed() override;

private:
    const BundleDescriptor* GetBundle() const;

    engine::Ref<BundleDescriptor> bundle_;  ///< none: that of its own object
};

class IAnimationManager;

/// Answers for the keys of one source, which a class of its own reads. Letter case never matters in a key.
class AnimationBank : public virtual engine::Tracked, public std::enable_shared_from_this<AnimationBank> {
public:
    void Init(IAnimationManager& owner);
    void Cleanup();
    /// In lower case.
    const std::vector<std::string>& GetKeys();
    /// After the source has changed.
    void CleanKeyCache() { keyCache_.clear(); }
    bool HasAnimation(const std::string& key) const { return HasBankAnimation(Lower(key)); }
    const AnimationDefinition* GetAnimation(const std::string& key) const { return GetBankAnimation(Lower(key)); }
    /// Where it is registered.
    IAnimationManager* Owner() const { return owner_.Get(); }

protected:
    virtual void InitBank() {}
    virtual void CleanupBank() {}
    virtual std::vector<std::string> GetBankKeys() const = 0;
    // The keys are in lower case.
    virtual bool HasBankAnimation(const std::string& key) const = 0;
    virtual const AnimationDefinition* GetBankAnimation(const std::string& key) const = 0;

private:
    static std::string Lower(const std::string& key);

    engine::Ref<IAnimationManager> owner_;
    std::vector<std::string> keyCache_;
};

/// The animations of a bundle, for as long as it is there.
class AnimationBankFromBundle : public AnimationBank, public IAnimationBankFromBundle {
public:
    explicit AnimationBankFromBundle(AnimBundle& bundle);
    void OnBundleDestroyed() override;

protected:
    std::vector<std::string> GetBankKeys() const override;
    bool HasBankAnimation(const std::string& key) const override { return GetBankAnimation(key) != nullptr; }
    const AnimationDefinition* GetBankAnimation(const std::string& key) const override;

private:
    engine::Ref<AnimBundle> bundle_;
};

/// Knows what plays for a key. None while a game has no such animations.
class IAnimationManager : public Neighbour<IAnimationManager> {
public:
    using Clip = engine::SpriteAnimator::Clip;

    /// The picture that those show who play the clip already. Counts one more of them until ClearFrameCache.
    virtual int GetCachedFrame(const Clip& /*clip*/) { return 0; }
    virtual void UpdateFrameCache(const Clip& /*clip*/, int /*frame*/) {}
    virtual void ClearFrameCache(const Clip& /*clip*/) {}
    virtual void ResetFrameCache() {}
    virtual const AnimationDefinition* GetAnimation(const std::string& /*animationKey*/) const { return nullptr; }
};

/// Of several banks with the same key the last one counts. A game with such animations derives its own manager and
/// registers its banks in InitBanks, or does so with this one.
class AnimationManager : public PersistentSingleton<AnimationManager, ReuseSceneObject>, public IAnimationManager {
public:
    using Bank = std::shared_ptr<AnimationBank>;

    // False when it is, or isn't, there already. With several the first such one is the last that is looked at.
    bool RegisterBank(const Bank& bank);
    bool UnregisterBank(const Bank& bank);
    bool RegisterBanks(const std::vector<Bank>& banks);
    bool UnregisterBanks(const std::vector<Bank>& banks);

    Bank GetBank(const std::string& animationKey) const;
    bool HasAnimation(const std::string& animationKey) const;
    const AnimationDefinition* GetAnimation(const std::string& animationKey) const override;
    // A value of an enumeration goes by its full name: "game.moves.jump".
    template <engine::NamedEnum T>
    bool HasAnimation(T key) const {
        return HasAnimation(Extensions::MiscExt::Name(key));
    }
    template <engine::NamedEnum T>
    const AnimationDefinition* GetAnimation(T key) const {
        return GetAnimation(Extensions::MiscExt::Name(key));
    }

    int GetCachedFrame(const Clip& clip) override;
    void UpdateFrameCache(const Clip& clip, int frame) override;
    void ClearFrameCache(const Clip& clip) override;
    void ResetFrameCache() override { animFrameCache_.clear(); }

protected:
    void OnAwake() override;
    void OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene) override;
    virtual void InitBanks() {}

private:
    void UpdateBanks();

    struct AnimationFrameCache {
        int Count = 0;  ///< how many share it
        int Frame = 0;
    };
    std::vector<Bank> animBanks_;
    std::map<std::string, Bank> bankLUT_;
    std::map<const engine::SpriteClip*, AnimationFrameCache> animFrameCache_;
};

}  // namespace KestrowLib
