#pragma once

// Only data uses these: older scenes of other games.

#include <cstdint>
#include <string>
#include <vector>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/react/event.h"
#include "client/base/util/text/string_extensions.h"
#include "client/screens/legacy_ui/node/node.h"

namespace engine {
class ClipPlayer;
class SkeletonPlayer;
class SpriteAnimator;
}  // namespace engine

namespace KestrowLib {

class AnimNotify;

namespace AnimationConstants {
/// Raised when a clip of pictures has come to its end.
inline constexpr const char* MANAGER_NOTIFIES_ANIM_END_2D = "manager.anim.end.2d";
/// For clips that tell their own end, by an event.
inline constexpr const char* MANAGER_NOTIFIES_ANIM_END_ENGINE = "manager.anim.end.engine";
}  // namespace AnimationConstants

/// Has things happen at the moments that the animations of its object name: the AnimNotify components on the same
/// object do them. The names come from the events of pictures and skeletons; the clips of a ClipPlayer raise theirs
/// with events for the member "tiggerAnimNotify".
class AnimationEventManager : public Node {
public:
    static void Describe(engine::ClassBuilder<AnimationEventManager>& type);

    /// The notifies that answer to the name fire, the last one first; whoever listens hears it in small letters.
    void TiggerAnimNotify(const std::string& notifyName);
    Kestrow::SDK::React::Event<const std::string&, AnimationEventManager&> OnTriggerEvent;

    /// False when it is known already.
    bool RegisterNotify(AnimNotify& notify);
    bool UnregisterNotify(const AnimNotify& notify);
    const std::vector<engine::Ref<AnimNotify>>& Notifies() const { return notifies_; }
    /// The notifies of a kind with the tag, in any case of letters, the last one first.
    template <class T>
    std::vector<T*> FindNotifies(const std::string& tag) const;

    // What plays: that of the template, or of its own object. None when there is no such thing.
    virtual engine::SpriteAnimator* GetAnimator() const;
    virtual engine::ClipPlayer* GetEngineAnimation() const;
    virtual engine::SkeletonPlayer* GetSkeletalAnimation() const;

    enum class PrintType { Log, Warning, Error };
    /// All but errors only with EnableDebug.
    void DebugPrint(const std::string& text, PrintType type = PrintType::Log) const;
    bool EnableDebug = false;

protected:
    void OnAwake() override;
    void OnDie() override;
    void GatherNotifies();
    /// Listens to what plays. A second time changes nothing.
    void RegisterDelegates();
    void ClearDelegates();

private:
    void OnAnimationCompleted(const std::string&);

    engine::Ref<engine::SpriteAnimator> spriteAnimator_;
    engine::Ref<engine::ClipPlayer> engineAnimation_;
    engine::Ref<engine::SkeletonPlayer> skeletalAnimation_;
    std::vector<engine::Ref<AnimNotify>> notifies_;
};
std::vector<engine::EnumValue> EnumNames(AnimationEventManager::PrintType*);

/// Does something when its name is raised: so often, each time or each so many times; then the notifies of other tags
/// follow. anim_notify_kinds.h has what can be done.
class AnimNotify : public Node {
public:
    static void Describe(engine::ClassBuilder<AnimNotify>& type);

    /// Begins to count anew.
    virtual void Init(AnimationEventManager& manager);
    virtual void ResetNotify();
    /// Whether it answers now; the question counts as one event.
    bool CanTriggerNotify(const std::string& name);
    /// Fires it, whatever its counts say. Not while it is firing.
    void TiggerNotify();
    /// So many more times; -1: without end.
    virtual void SetTriggerCount(int count) { triggerCount_ = triggersLeft_ = count; }
    /// What goes on until somebody stops it must have a tag to be found by.
    virtual bool RequiresTag() const { return false; }

    const std::string& Tag() const { return tag_; }
    const std::string& NotifyName() const { return notifyName_; }
    AnimationEventManager* AnimEventManager() const { return manager_.Get(); }
    /// It has fired. Until the next Init.
    Kestrow::SDK::React::Event<> OnEventTriggered;

protected:
    using PrintType = AnimationEventManager::PrintType;

    virtual void OnTiggerNotify() = 0;
    virtual bool CanTrigger(const std::string& name) const;
    /// It has fired, and so have those that follow it.
    virtual void PostTrigger();
    void DebugPrint(const std::string& text, PrintType type = PrintType::Log, bool fullPath = false) const;

private:
    std::string tag_;
    std::string notifyName_;
    int triggerCount_ = -1;      ///< how often it may fire; below 0: always
    int triggerThreshold_ = -1;  ///< fires at each so many-th event; below 0: at each
    std::string postTriggerTags_;

    engine::Ref<AnimationEventManager> manager_;
    std::uint32_t eventCount_ = 0;
    int triggersLeft_ = -1;
    bool reEntrant_ = false;
};

/// "a,,b" as the tags a and b.
std::vector<std::string> SplitTags(const std::string& tags);

template <class T>
std::vector<T*> AnimationEventManager::FindNotifies(const std::string& tag) const {
    std::vector<T*> found;
    for (std::size_t i = notifies_.size(); i-- > 0;) {
        auto* notify = dynamic_cast<T*>(notifies_[i].Get());
        if (notify && !tag.empty() && Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(notify->Tag(), tag))
            found.push_back(notify);
    }
    return found;
}

/// Which of several tags an event is for.
enum class ElectionType { All, Random, Sequence };
std::vector<engine::EnumValue> EnumNames(ElectionType*);

/// Base of those that act on other notifies, chosen by their tags.
class AnimNotifyTagTarget : public AnimNotify {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyTagTarget>& type);

protected:
    bool CanTrigger(const std::string& name) const override;
    void OnTiggerNotify() override;
    /// The notifies of one tag.
    virtual void TriggerTag(const std::string& tag) = 0;

private:
    std::string targetTags_;
    ElectionType election_ = ElectionType::All;
    std::size_t index_ = 0;  ///< goes on through resets
};
template <class T>
class AnimNotifyTarget : public AnimNotifyTagTarget {
protected:
    virtual void TriggerOnTarget(T& target) = 0;
    void TriggerTag(const std::string& tag) final {
        const auto targets = AnimEventManager()->template FindNotifies<T>(tag);
        for (T* target : targets) TriggerOnTarget(*target);
        if (targets.empty()) DebugPrint("No notify was found with tag " + tag);
    }
};

}  // namespace KestrowLib
