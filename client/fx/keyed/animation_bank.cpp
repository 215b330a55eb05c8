/*
 * Finds what plays for an animation key and keeps players of one clip in step. The manager asks
 * its banks and hands out pointers into them, so whoever wants to keep a definition copies it. For
 * each shared clip it holds a count of players and the time when the first began, and a
 * GetCachedFrame has to be balanced by one ClearFrameCache.
 */
#include "client/fx/keyed/animation_bank.h"

#include <algorithm>

#include "client/core/diagnostics/kw_log.h"
#include "client/util/text/string_extensions.h"
#include "engine/app/application.h"
#include "engine/culture/culture.h"

namespace KestrowLib {

using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;

void AnimationDefinition::Describe(engine::ClassBuilder<AnimationDefinition>& type) {
    type.Field("animationKey", &AnimationDefinition::AnimationKey)
        .Field("library", &AnimationDefinition::Library)
        .Field("clipName", &AnimationDefinition::ClipName)
        .Field("syncFrames", &AnimationDefinition::SyncFrames)
        .Field("animationInstancePrefab", &AnimationDefinition::AnimationInstancePrefab);
}

std::vector<std::string> AnimationBank::GetKeys() const {
    std::vector<std::string> keys;
    for (const auto& definition : definitions_)
        keys.push_back(engine::Culture::Invariant().ToLower(definition.AnimationKey));
    return keys;
}

// Within a bank the first match wins. The pointer lasts only as long as the bank does.
const AnimationDefinition* AnimationBank::GetAnimation(const std::string& key) const {
    const auto found = std::ranges::find_if(
        definitions_, [&](const auto& definition) { return EqualsIgnoreCase(definition.AnimationKey, key); });
    return found == definitions_.end() ? nullptr : &*found;
}

void AnimationManager::OnAwake() {
    PersistentSingleton::OnAwake();
    SetCurrent(this);
}

bool AnimationManager::RegisterBank(const Bank& bank) {
    // Compares pointers, not contents: two banks with equal lists can both be in.
    if (std::ranges::find(animBanks_, bank) != animBanks_.end()) return false;
    animBanks_.push_back(bank);
    return true;
}

bool AnimationManager::UnregisterBank(const Bank& bank) { return std::erase(animBanks_, bank) > 0; }

const AnimationDefinition* AnimationManager::GetAnimation(const std::string& animationKey) const {
    for (std::size_t i = animBanks_.size(); i-- > 0;)
        if (const auto* definition = animBanks_[i]->GetAnimation(animationKey)) return definition;
    KWLog::L(CommonLogCategories::AnimationManager)(
        ":AnimationManager: Failed to load {0}, no AnimationBank registered for it!", animationKey);
    return nullptr;
}

float AnimationManager::GetCachedFrame(const std::string& clip) {
    SharedClip& shared = animFrameCache_[clip];
    const double now = engine::Application::Current().Clock().PreciseTime();
    // The first player sets the start: at 10.0 s it gets 0, and a second one at 10.75 s gets 0.75.
    if (shared.count++ == 0) shared.startedAt = now;
    return float(now - shared.startedAt);
}

void AnimationManager::ClearFrameCache(const std::string& clip) {
    const auto shared = animFrameCache_.find(clip);
    // With two players the count falls from 2 to 1 and the start stays; the last one erases it, so
    // the next begins at 0.
    if (shared != animFrameCache_.end() && --shared->second.count < 1) animFrameCache_.erase(shared);
}

void AnimationManager::OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene) {
    PersistentSingleton::OnTravelToSceneCompleted(prevScene, newScene);
    animFrameCache_.clear();
}

}  // namespace KestrowLib
