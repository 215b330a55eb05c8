/*
 * Plays animations by key, as pictures, as an engine clip or both. AnimationPlayer looks the key
 * up, finds or copies an AnimationInstance, remembers where it stood and has it play; the instance
 * drives the animators and its notifies. A plain stop lets the instance ease back while another
 * animation may already begin, so home_, hideAnimations_ and the current key must be kept in step.
 * A forced stop undoes everything at once.
 */
#include "client/screens/legacy_ui/keyed/keyed_animation_player.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/util/text/string_extensions.h"
#include "client/screens/content/bundles/asset_bundle_manager.h"
#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "engine/anim/clip_player.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

namespace MiscExt = Extensions::MiscExt;

// One animation

std::vector<engine::EnumValue> EnumNames(AnimationInstance::PlayType*) {
    return {{"All", 0}, {"SpriteAnimation", 1}, {"EngineAnimation", 2}};
}

void AnimationInstance::Describe(engine::ClassBuilder<AnimationInstance>& type) {
    type.Base<AnimationEventManager>()
        .Field("type", &AnimationInstance::Type)
        .Field("initialSpriteFrame", &AnimationInstance::InitialSpriteFrame);
}

void AnimationInstance::OnAwake() {
    AnimationEventManager::OnAwake();
    UpdateHandlers::RegisterUpdateCallback(*this);
}

void AnimationInstance::Init(AnimationPlayer& player, const AnimationDefinition& definition) {
    // Both are stored before any return, since Play and OnUpdate read definition_ even when no
    // pictures are set up here.
    player_ = &player;
    definition_ = definition;
    auto* const animator = GetAnimator();
    if (!animator || !definition.UseSpriteAnimation) return;
    if (!definition.CollectionName.empty()) {
        auto* const bundles = AssetBundleManager::Instance();
        const auto collection = bundles ? bundles->LoadCollection(definition.CollectionName) : nullptr;
        if (!collection) return;  // it shows what it has
        animator->SetCollection(collection);
    }
    if (definition.Library) animator->SetLibrary(definition.Library);
    animator->SetDefaultClip(definition.ClipName);
}

void AnimationInstance::Play() {
    Object().SetActive(true);
    GatherNotifies();
    RegisterDelegates();
    if (Type != PlayType::EngineAnimation) PlayPictures();
    auto* const animator = GetAnimator();
    // Comes after PlayPictures, so it overrides the shared frame: with 3 set here and 7 in the
    // cache, it begins at 3. It also applies to EngineAnimation, where no pictures are played but
    // this one is set.
    if (definition_.UseSpriteAnimation && InitialSpriteFrame >= 0 && animator) animator->SetFrame(InitialSpriteFrame);
    if (Type != PlayType::SpriteAnimation) PlayClip();
}

void AnimationInstance::PlayPictures() {
    auto* const animator = GetAnimator();
    const auto clip = animator ? animator->DefaultClip() : nullptr;
    if (!clip)
        return DebugPrint("Can not play SpriteAnimation due to mising SpriteAnimator or collection!",
                          PrintType::Warning);
    int frame = 0;
    if (definition_.SyncFrames) {
        // The clip of an earlier play is given up before the new one is noted, as sharedClip_
        // holds just one.
        if (sharedClip_) IAnimationManager::Current().ClearFrameCache(sharedClip_);
        sharedClip_ = clip;
        frame = IAnimationManager::Current().GetCachedFrame(clip);
    }
    animator->PlayFromFrame(clip, frame);
}

void AnimationInstance::PlayClip() {
    auto* const player = GetEngineAnimation();
    if (!player)
        return DebugPrint("Can not play Engine Animation due to mising Animation or clip!", PrintType::Warning);
    if (definition_.EngineClip) {
        player->Add(definition_.EngineClip);
        player->Play(definition_.EngineClip->Name());
        return;
    }
    player->Play();
    DebugPrint("Playing default EngineAnimation");
}

/// Tells those that begin later which picture is on.
void AnimationInstance::OnUpdate() {
    AnimationEventManager::OnUpdate();
    const auto* const animator = GetAnimator();
    if (definition_.SyncFrames && animator && animator->IsPlaying())
        IAnimationManager::Current().UpdateFrameCache(animator->CurrentClip(), animator->CurrentFrame());
}

void AnimationInstance::ResetInstance() {
    // Goes from the end and checks the size again each time, as a reset may shorten the list. If
    // resetting number 2 leaves a single notify, number 1 is passed over and 0 still gets its
    // turn.
    for (std::size_t i = Notifies().size(); i-- > 0;)
        if (const auto notify = i < Notifies().size() ? Notifies()[i] : nullptr) notify->ResetNotify();
    if (auto* animator = GetAnimator()) animator->Stop();
    // Emptied as it is cleared, so a second reset, such as OnDie after LetGo, doesn't clear the
    // cache again.
    if (const auto clip = std::exchange(sharedClip_, nullptr)) IAnimationManager::Current().ClearFrameCache(clip);
    if (auto* player = GetEngineAnimation()) player->Stop();
}

void AnimationInstance::OnDie() {
    AnimationEventManager::OnDie();
    ResetInstance();
}

// The player

void AnimationPlayer::Describe(engine::ClassBuilder<AnimationPlayer>& type) {
    type.Base<Node>().Field("hideOriginalSprite", &AnimationPlayer::hideOriginalSprite_);
}

bool AnimationPlayer::IsPlaying(const std::string& animationKey) const {
    // Upper and lower case count as the same. A plain stop clears the key at once, so an animation
    // that is easing back no longer counts as playing.
    return !currentAnimationKey_.empty() &&
           Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(currentAnimationKey_, animationKey);
}

AnimationInstance* AnimationPlayer::FindInstance(const std::string& key, const AnimationDefinition& definition) {
    // An instance on the player's own object comes first, and the definition's template is then
    // ignored.
    if (auto* own = Get<AnimationInstance>()) return own;
    if (!definition.AnimationInstancePrefab) return nullptr;
    engine::SceneObject& object = InstantiateObject(*definition.AnimationInstancePrefab, &Object());
    auto* const instance = object.Get<AnimationInstance>();
    if (!instance) {
        object.Destroy();
        return nullptr;
    }
    // The copy takes the player's layer and order, so that it is drawn where the player's own
    // picture would be.
    MiscExt::SetSortingLayerRecursively(object, MiscExt::GetSortingLayer(*this));
    MiscExt::SetSortingOrderRecursively(object, MiscExt::GetSortingOrder(*this));
    object.SetName("AnimationInstance_" + key);
    return instance;
}

bool AnimationPlayer::PlayAnimation(const std::string& animationKey, std::optional<bool> enableDebug, PlayType type) {
    if (IsPlaying(animationKey)) return true;
    // Precedes the lookup, so an empty or unknown key still stops what plays.
    StopAnimation();
    const auto* known = animationKey.empty() ? nullptr : IAnimationManager::Current().GetAnimation(animationKey);
    if (!known) return false;
    // Copied, so that nothing below depends on the manager's entry staying where it is.
    const AnimationDefinition definition = *known;
    AnimationInstance* const instance = FindInstance(animationKey, definition);
    if (!instance) {
        StopAnimation(true);
        KWLog::E(CommonLogCategories::AnimationManager)("Can not play animation {0}!", animationKey);
        return false;
    }
    // An own instance may be reused in mid-ease. If its home is x = 0 and it has got to x = 40,
    // saving its place now would make 40 the new home; it is put back to 0 first.
    if (home_.instance == instance) GoHome();  // it is on its way back from the one before
    const engine::Transform& place = instance->Transform();
    home_ = {instance, place.LocalPosition(), place.LocalScale(), place.LocalRotation()};
    currentAnimInstance_ = instance;
    currentAnimationKey_ = animationKey;
    instance->Init(*this, definition);
    // What is given here is written to the instance. One on the player's own object therefore
    // keeps it for later plays that leave it out.
    instance->EnableDebug = enableDebug.value_or(instance->EnableDebug);
    instance->Type = type.value_or(instance->Type);
    // Added before Play, so that moments named right at the start are passed on. LetGo takes it
    // off again.
    instance->OnTriggerEvent.AddListener<&AnimationPlayer::Tell>(this);
    instance->Play();
    UpdateHideOriginal(false);
    return true;
}

bool AnimationPlayer::PlayChildAnimation(const std::string& animationKey, std::optional<bool> enableDebug,
                                         PlayType type) {
    if (!currentAnimInstance_) return false;
    // The child gets a player of its own, with its own key and home. As it hangs under this
    // object, MadeObjects finds it, and it ends along with the animation it was started beside.
    auto& child = engine::SceneObject::Create("AnimationPlayer_" + animationKey, Object());
    const bool plays = child.Add<AnimationPlayer>().PlayAnimation(animationKey, enableDebug, type);
    if (plays)
        MiscExt::SetSortingLayerRecursively(child, MiscExt::GetSortingLayer(*currentAnimInstance_));
    else
        child.Destroy();
    return plays;
}

void AnimationPlayer::LetGo(AnimationInstance& instance) {
    instance.ResetInstance();
    instance.OnTriggerEvent.RemoveListener<&AnimationPlayer::Tell>(this);
}

AnimationPlayer::Objects AnimationPlayer::MadeObjects() const {
    Objects made;
    // Goes by component, among direct children only: whichever carries a player or an instance is
    // counted.
    for (const auto& child : Object().Children())
        if (child->Get<AnimationPlayer>() || child->Get<AnimationInstance>()) made.emplace_back(child.get());
    return made;
}

/// At once.
void AnimationPlayer::GoHome() {
    // Emptied first, so that an easing that ends through the Stop below finds no home left to
    // clear.
    const Home home = std::exchange(home_, {});
    if (!home.instance) return;
    // Walks a copy, because the OnEnd of an easing erases it from hideAnimations_. The easing has
    // to stop before the place is set, or it would go on moving the instance.
    for (const NodeActionPtr& easing : std::vector(hideAnimations_))
        if (easing->GameObject == &home.instance->Object()) easing->Stop(true);
    engine::Transform& place = home.instance->Transform();
    place.SetLocalPosition(home.position);
    place.SetLocalScale(home.scale);
    place.SetLocalRotation(home.rotation);
}

void AnimationPlayer::CleanupAnimation() {
    currentAnimationKey_.clear();
    if (const auto instance = std::exchange(currentAnimInstance_, {})) LetGo(*instance);
    // Must run while hideAnimations_ is still filled, since it looks there for the easing of its
    // instance. The next line then empties the list before it stops the rest.
    GoHome();
    for (const NodeActionPtr& easing : std::exchange(hideAnimations_, {})) StopAction(easing);
    UpdateHideOriginal(true);
    for (const auto& object : MadeObjects()) object->Destroy();
}

void AnimationPlayer::StopAnimation(bool force) {
    if (force) return CleanupAnimation();
    if (currentAnimationKey_.empty()) return;
    // The instance is gone though its key is still set: there is nothing to ease, so only the
    // tidying is left.
    if (!currentAnimInstance_) return CleanupAnimation();
    const auto instance = std::exchange(currentAnimInstance_, {});
    currentAnimationKey_.clear();

    constexpr float Seconds = 0.125f;
    const auto back = NodeActionParallel::Create({NodeActionScaleTo::Create(Seconds, home_.scale.x, home_.scale.y),
                                                  NodeActionMoveTo::Create(Seconds, home_.position.Xy()),
                                                  NodeActionRotateToQuat::Create(Seconds, home_.rotation)});
    // Listed before it runs, so that GoHome and CleanupAnimation can find it and OnEnd can take it
    // out.
    hideAnimations_.push_back(back);
    // Another one may have begun by then: only what belongs to this one goes.
    back->OnEnd({*this, [this, instance, made = MadeObjects()](NodeAction& ended) {
                     std::erase_if(hideAnimations_, [&](const auto& easing) { return easing.get() == &ended; });
                     if (home_.instance == instance) home_ = {};
                     // If B began while A was easing back, the key is B's by now: the original
                     // picture stays hidden, and only the objects noted when A was stopped are
                     // destroyed.
                     if (currentAnimationKey_.empty()) UpdateHideOriginal(true);
                     for (const auto& object : made)
                         if (object) object->Destroy();
                 }});
    RunAction(back, instance);
    // Stops the instance's own clip and pictures, leaving its transform to the easing.
    LetGo(*instance);
}

void AnimationPlayer::UpdateHideOriginal(bool show) {
    // With hideOriginalSprite_ off the picture is neither hidden nor shown, so whatever else set
    // its visibility stays in force.
    if (auto* sprite = Get<engine::SpriteRenderer>(); sprite && hideOriginalSprite_) MiscExt::SetVisible(*sprite, show);
}

void AnimationPlayer::OnDie() {
    Node::OnDie();
    StopAnimation(true);
}

void AnimationPlayer::OnActiveChanged(bool active) {
    Node::OnActiveChanged(active);
    // Forced, so that no copy or half-finished easing is left for the next time it is switched on.
    if (!active) StopAnimation(true);
}

}  // namespace KestrowLib
