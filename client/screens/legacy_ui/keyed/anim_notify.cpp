/*
 * Turns the named events of playing animations into actions. On waking, the manager gathers the
 * notifies on its object and subscribes to the sprite animator and the skeleton player; a raised
 * name then goes to TiggerAnimNotify, which asks the notifies whether they answer and fires those
 * that do. A fired notify does its own work, then fires the notifies of its follow-up tags
 * directly, without asking about their name, counts or switches. A standard exception thrown by a
 * firing notify ends in the log instead of reaching the animation.
 */
#include "client/screens/legacy_ui/keyed/anim_notify.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/util/text/string_extensions.h"
#include "engine/anim/clip_player.h"
#include "engine/anim/skeleton_player.h"
#include "engine/anim/sprite_animator.h"
#include "engine/app/application.h"
#include "engine/culture/culture.h"

namespace KestrowLib {

using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;
using NamedEvent = engine::Delegate<void(const std::string&)>;

std::vector<engine::EnumValue> EnumNames(AnimationEventManager::PrintType*) {
    return {{"Log", 0}, {"Warning", 1}, {"Error", 2}};
}
std::vector<engine::EnumValue> EnumNames(ElectionType*) { return {{"All", 0}, {"Random", 1}, {"Sequence", 2}}; }

std::vector<std::string> SplitTags(const std::string& tags) {
    std::vector<std::string> split;
    for (std::size_t start = 0; start < tags.size();) {
        // Without a further comma, find gives npos and min makes the end of the string the end of
        // the tag. Blanks are kept: "a, b" yields "a" and " b".
        const std::size_t end = std::min(tags.find(',', start), tags.size());
        if (end > start) split.push_back(tags.substr(start, end - start));
        start = end + 1;
    }
    return split;
}

// The manager

void AnimationEventManager::Describe(engine::ClassBuilder<AnimationEventManager>& type) {
    // The last one has no getter: writing a name to it calls TiggerAnimNotify. Clips refer to the
    // member by this spelling, so it has to stay.
    type.Base<Node>()
        .Field("spriteAnimator", &AnimationEventManager::spriteAnimator_)
        .Field("engineAnimation", &AnimationEventManager::engineAnimation_)
        .Field("skeletalAnimation", &AnimationEventManager::skeletalAnimation_)
        .Field("enableDebug", &AnimationEventManager::EnableDebug)
        .Property("tiggerAnimNotify", nullptr, &AnimationEventManager::TiggerAnimNotify);
}

engine::SpriteAnimator* AnimationEventManager::GetAnimator() const {
    return spriteAnimator_ ? spriteAnimator_.Get() : Get<engine::SpriteAnimator>();
}
engine::ClipPlayer* AnimationEventManager::GetEngineAnimation() const {
    return engineAnimation_ ? engineAnimation_.Get() : Get<engine::ClipPlayer>();
}
engine::SkeletonPlayer* AnimationEventManager::GetSkeletalAnimation() const {
    return skeletalAnimation_ ? skeletalAnimation_.Get() : Get<engine::SkeletonPlayer>();
}

void AnimationEventManager::OnAwake() {
    Node::OnAwake();
    GatherNotifies();
    RegisterDelegates();
}

void AnimationEventManager::OnDie() {
    Node::OnDie();
    ClearDelegates();
}

void AnimationEventManager::RegisterDelegates() {
    // Removes first, so that a second call does not make events arrive twice.
    ClearDelegates();
    const auto trigger = NamedEvent::Of<&AnimationEventManager::TiggerAnimNotify>(this);
    if (auto* animator = GetAnimator()) {
        animator->OnEvent(trigger);
        animator->OnCompleted(NamedEvent::Of<&AnimationEventManager::OnAnimationCompleted>(this));
    }
    if (auto* skeleton = GetSkeletalAnimation()) skeleton->OnEvent(trigger);
}

void AnimationEventManager::ClearDelegates() {
    // Removal relies on a delegate built anew from the same method and object matching the one
    // added, and on the getters still giving the same players.
    const auto trigger = NamedEvent::Of<&AnimationEventManager::TiggerAnimNotify>(this);
    if (auto* animator = GetAnimator()) {
        animator->RemoveEvent(trigger);
        animator->RemoveCompleted(NamedEvent::Of<&AnimationEventManager::OnAnimationCompleted>(this));
    }
    if (auto* skeleton = GetSkeletalAnimation()) skeleton->RemoveEvent(trigger);
}

void AnimationEventManager::OnAnimationCompleted(const std::string&) {
    TiggerAnimNotify(AnimationConstants::MANAGER_NOTIFIES_ANIM_END_2D);
}

void AnimationEventManager::GatherNotifies() {
    // If something was registered before waking, the components of the object are not gathered.
    if (!notifies_.empty()) return;
    for (AnimNotify* notify : Object().GetAll<AnimNotify>()) RegisterNotify(*notify);
}

bool AnimationEventManager::RegisterNotify(AnimNotify& notify) {
    if (std::ranges::find(notifies_, &notify) != notifies_.end()) return false;
    notifies_.emplace_back(&notify);
    // Init starts the counts anew and clears OnEventTriggered, so listeners of the notify must
    // subscribe after it is registered.
    notify.Init(*this);
    return true;
}

bool AnimationEventManager::UnregisterNotify(const AnimNotify& notify) {
    return std::erase_if(notifies_, [&](const auto& known) { return known == &notify; }) > 0;
}

void AnimationEventManager::TiggerAnimNotify(const std::string& notifyName) {
    const std::string name = notifyName;  // what fires may end the clip that the name lies in
    // A notify may add and remove others.
    for (std::size_t i = name.empty() ? 0 : notifies_.size(); i-- > 0;) {
        // Notifies that fired earlier in this walk may have shortened the list. The reference is
        // copied below because the vector may also reallocate while it fires.
        if (i >= notifies_.size()) continue;
        const auto notify = notifies_[i];
        if (notify && notify->CanTriggerNotify(name)) notify->TiggerNotify();
    }
    // Raised after the notifies, also when none answered or the name is empty. The invariant
    // culture keeps the small letters independent of the player's language.
    OnTriggerEvent.Invoke(engine::Culture::Invariant().ToLower(name), *this);
}

void AnimationEventManager::DebugPrint(const std::string& text, PrintType type) const {
    constexpr auto Category = CommonLogCategories::AnimationManager;
    if (type == PrintType::Error) return KWLog::E(Category)("{0}", text);
    if (!EnableDebug) return;
    type == PrintType::Warning ? KWLog::W(Category)("{0}", text) : KWLog::D(Category)("{0}", text);
}

// A notify

void AnimNotify::Describe(engine::ClassBuilder<AnimNotify>& type) {
    type.Base<Node>()
        .Field("tag", &AnimNotify::tag_)
        .Field("notifyName", &AnimNotify::notifyName_)
        .Field("triggerCount", &AnimNotify::triggerCount_)
        .Field("triggerThreshold", &AnimNotify::triggerThreshold_)
        .Field("postTriggerTags", &AnimNotify::postTriggerTags_);
}

void AnimNotify::Init(AnimationEventManager& manager) {
    manager_ = &manager;
    eventCount_ = 0;
    reEntrant_ = false;
    triggersLeft_ = triggerCount_;
    OnEventTriggered.Clear();
}

void AnimNotify::ResetNotify() {
    if (manager_) Init(*manager_);
}

bool AnimNotify::CanTrigger(const std::string& name) const {
    if (reEntrant_ || !IsEnabled() || !IsActive()) return false;
    // A count of 0 refuses each event; below 0 the remaining count is not looked at.
    if (triggerCount_ >= 0 && triggersLeft_ < 1) return false;
    return !(RequiresTag() && tag_.empty()) && EqualsIgnoreCase(name, notifyName_);
}

bool AnimNotify::CanTriggerNotify(const std::string& name) {
    if (!CanTrigger(name)) return false;
    // Events refused above are not counted. With a threshold of 3 it answers the 3rd, 6th and 9th
    // accepted event; with 0 it answers none, and the test also keeps the modulo from dividing by
    // zero.
    ++eventCount_;
    return triggerThreshold_ < 0 || (triggerThreshold_ > 0 && eventCount_ % std::uint32_t(triggerThreshold_) == 0);
}

void AnimNotify::PostTrigger() {
    // Listeners run before the count goes down: one that sets the trigger count to 2 leaves 1.
    OnEventTriggered.Invoke();
    if (triggerCount_ > 0) --triggersLeft_;
}

void AnimNotify::TiggerNotify() {
    // Follow-up tags can lead back here, as when a fires b and b fires a; the flag ends such a
    // ring with an error in the log.
    if (reEntrant_) return DebugPrint("Can not trigger due to reentrant loop!", PrintType::Error, true);
    reEntrant_ = true;
    try {
        OnTiggerNotify();
        for (const std::string& tag : SplitTags(postTriggerTags_)) {
            // Its own tag would lead straight into the guard above. This also passes over other
            // notifies that share the tag.
            if (EqualsIgnoreCase(tag, tag_) || !manager_) continue;
            const auto next = manager_->FindNotifies<AnimNotify>(tag);
            for (AnimNotify* notify : next) notify->TiggerNotify();
            if (next.empty()) DebugPrint("No notify was found with tag " + tag);
        }
        // An exception skips this step, so a failed firing uses up none of the trigger count.
        PostTrigger();
    } catch (const std::exception& e) {
        DebugPrint(std::string("Failed to execute anim notify: ") + e.what(), PrintType::Error, true);
    }
    reEntrant_ = false;
}

void AnimNotify::DebugPrint(const std::string& text, PrintType type, bool fullPath) const {
    if (!manager_ || (type != PrintType::Error && !manager_->EnableDebug)) return;
    std::string name = GetType().FullName();
    if (fullPath) name += " (" + Path() + ")";
    const double now = engine::Application::Current().Clock().RealTime();
    manager_->DebugPrint(Extensions::MiscExt::Fmt(":{0}: [{1}] [{2}:{3}] => {4}", name, now,
                                                  tag_.empty() ? "NO-TAG" : tag_, notifyName_, text),
                         type);
}

// Those that act on others

void AnimNotifyTagTarget::Describe(engine::ClassBuilder<AnimNotifyTagTarget>& type) {
    type.Base<AnimNotify>()
        .Field("targetTags", &AnimNotifyTagTarget::targetTags_)
        .Field("election", &AnimNotifyTagTarget::election_);
}

bool AnimNotifyTagTarget::CanTrigger(const std::string& name) const {
    return AnimNotify::CanTrigger(name) && !SplitTags(targetTags_).empty();
}

void AnimNotifyTagTarget::OnTiggerNotify() {
    const auto tags = SplitTags(targetTags_);
    // Tested again because firing by a tag goes around CanTrigger.
    if (tags.empty() || !AnimEventManager()) return;
    if (election_ == ElectionType::All) {
        for (const std::string& tag : tags) TriggerTag(tag);
    } else {
        const auto random = std::size_t(engine::Application::Current().Random().Below(int(tags.size())));
        // index_ moves on for Sequence only: three tags are taken as 0, 1, 2, 0 and so on.
        TriggerTag(tags[election_ == ElectionType::Random ? random : index_++ % tags.size()]);
    }
}

}  // namespace KestrowLib
