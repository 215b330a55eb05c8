#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/core/behaviour/persistent_singleton.h"
#include "client/core/neighbours/neighbour.h"
#include "engine/anim/skeleton.h"

namespace KestrowLib {

/// What plays for a key.
struct AnimationDefinition {
    static void Describe(engine::ClassBuilder<AnimationDefinition>& type);

    std::string AnimationKey;
    std::shared_ptr<const engine::Skeleton> Library;  ///< none: the figure that the object has
    std::string ClipName;                             ///< of its animations
    bool SyncFrames = true;                           ///< all that play it show the same moment
    /// Plays it where the object can't; carries an AnimationInstance.
    std::shared_ptr<const engine::SceneObject> AnimationInstancePrefab;
};

/// Lists the animations of a content bundle; lies on a template.
class AnimBundle : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<AnimBundle>& type) {
        type.Base<Component>().Field("animationBank", &AnimBundle::AnimationBank);
    }
    std::vector<AnimationDefinition> AnimationBank;
};

/// Answers for the keys of one source. Letter case never matters in a key.
class AnimationBank {
public:
    explicit AnimationBank(std::vector<AnimationDefinition> definitions) : definitions_(std::move(definitions)) {}
    std::vector<std::string> GetKeys() const;
    const AnimationDefinition* GetAnimation(const std::string& key) const;

private:
    std::vector<AnimationDefinition> definitions_;
};

/// Knows what plays for a key. None while a game has no such animations.
class IAnimationManager : public Neighbour<IAnimationManager> {
public:
    virtual const AnimationDefinition* GetAnimation(const std::string& /*animationKey*/) const { return nullptr; }
    /// Where in a clip those are that play it already, in seconds. Counts one more of them until ClearFrameCache.
    virtual float GetCachedFrame(const std::string& /*clip*/) { return 0; }
    virtual void ClearFrameCache(const std::string& /*clip*/) {}
};

/// Of several banks with the same key the last one counts.
class AnimationManager : public PersistentSingleton<AnimationManager, ReuseSceneObject>, public IAnimationManager {
public:
    using Bank = std::shared_ptr<const AnimationBank>;

    /// False when it is, or isn't, there already.
    bool RegisterBank(const Bank& bank);
    bool UnregisterBank(const Bank& bank);

    const AnimationDefinition* GetAnimation(const std::string& animationKey) const override;
    float GetCachedFrame(const std::string& clip) override;
    void ClearFrameCache(const std::string& clip) override;

protected:
    void OnAwake() override;
    void OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene) override;

private:
    struct SharedClip {
        int count = 0;
        double startedAt = 0;
    };
    std::vector<Bank> animBanks_;
    std::map<std::string, SharedClip> animFrameCache_;
};

}  // namespace KestrowLib
