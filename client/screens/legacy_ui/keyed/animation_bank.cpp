/*
 * Answers which AnimationDefinition belongs to a key, and keeps a frame that all players of a clip
 * share. A bundle's AnimBundle lists definitions, a bank wraps such a source and caches its keys
 * in lower case, and AnimationManager merges its banks into one lookup table. Registering or
 * unregistering a bank rebuilds that table, so a lookup goes from key to bank to definition. When
 * a bundle is destroyed, it tells its bank, which takes itself out of the manager. The frame cache
 * is separate, counted per clip and emptied after travel to another scene.
 */
#include "client/screens/legacy_ui/keyed/animation_bank.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/util/text/string_extensions.h"
#include "client/screens/content/bundles/bundle_descriptor.h"
#include "engine/culture/culture.h"

namespace KestrowLib {

void AnimationDefinition::Describe(engine::ClassBuilder<AnimationDefinition>& type) {
    using Self = AnimationDefinition;
    type.Field("animationKey", &Self::AnimationKey)
        .Field("useSpriteAnimation", &Self::UseSpriteAnimation)
        .Field("library", &Self::Library)
        .Field("clipName", &Self::ClipName)
        .Field("syncFrames", &Self::SyncFrames)
        .Field("collectionName", &Self::CollectionName)
        .Field("useEngineAnimation", &Self::UseEngineAnimation)
        .Field("engineClip", &Self::EngineClip)
        .Field("animationInstancePrefab", &Self::AnimationInstancePrefab);
}

// What a bundle brings

void AnimBundle::Describe(engine::ClassBuilder<AnimBundle>& type) {
    type.Base<Component>().Field("bundle", &AnimBundle::bundle_).Field("animationBank", &AnimBundle::AnimationBank);
}

const BundleDescriptor* AnimBundle::GetBundle() const { return bundle_ ? bundle_.Get() : Get<BundleDescriptor>(); }

namespace {

// Keeps the bundle's order and drops repeats by pointer, not by content. Assets of another type,
// or null ones, fail the cast and are left out.
template <class T>
std::vector<std::shared_ptr<const T>> AllOf(const BundleDescriptor* bundle) {
    std::vector<std::shared_ptr<const T>> all;
    if (!bundle) return all;
    for (const auto& asset : bundle->Scriptables)
        if (auto found = std::dynamic_pointer_cast<const T>(asset); found && std::ranges::find(all, found) == all.end())
            all.push_back(std::move(found));
    return all;
}

}  // namespace

std::vector<std::shared_ptr<const engine::SpriteAnimation>> AnimBundle::GetSpriteAnimations() const {
    return AllOf<engine::SpriteAnimation>(GetBundle());
}

std::vector<std::shared_ptr<const engine::AnimationClip>> AnimBundle::GetEngineAnimations() const {
    return AllOf<engine::AnimationClip>(GetBundle());
}

// The first match wins within a bundle. The pointer leads into AnimationBank, so it holds only
// until that vector changes.
const AnimationDefinition* AnimBundle::GetAnimationDefinition(const std::string& animKey) const {
    using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;
    const auto found = std::ranges::find_if(
        AnimationBank, [&](const auto& definition) { return EqualsIgnoreCase(definition.AnimationKey, animKey); });
    return found == AnimationBank.end() ? nullptr : &*found;
}

std::vector<std::string> AnimBundle::GetKeys() const {
    std::vector<std::string> keys;
    for (const auto& definition : AnimationBank) keys.push_back(definition.AnimationKey);
    return keys;
}

void AnimBundle::Destroyed() {
    if (Owner) Owner->OnBundleDestroyed();
}

// Banks

std::string AnimationBank::Lower(const std::string& key) { return engine::Culture::Invariant().ToLower(key); }

// The cache is cleared after InitBank, so keys read before or during it don't outlive the setup.
void AnimationBank::Init(IAnimationManager& owner) {
    owner_ = &owner;
    InitBank();
    CleanKeyCache();
}

void AnimationBank::Cleanup() {
    CleanupBank();
    CleanKeyCache();
    owner_ = nullptr;
}

// An empty cache counts as not filled, so a bank without keys asks its source each time. The
// reference shows an empty list after CleanKeyCache.
const std::vector<std::string>& AnimationBank::GetKeys() {
    if (keyCache_.empty())
        for (const std::string& key : GetBankKeys()) keyCache_.push_back(Lower(key));
    return keyCache_;
}

// The bundle has room for one owner, so the bank made last on it is the one that is told of its
// end. The bank must be held by a shared_ptr, as OnBundleDestroyed calls shared_from_this.
AnimationBankFromBundle::AnimationBankFromBundle(AnimBundle& bundle) : bundle_(&bundle) { bundle.Owner = this; }

void AnimationBankFromBundle::OnBundleDestroyed() {
    auto* const manager = dynamic_cast<AnimationManager*>(Owner());
    if (manager) manager->UnregisterBank(shared_from_this());
}

std::vector<std::string> AnimationBankFromBundle::GetBankKeys() const {
    return bundle_ ? bundle_->GetKeys() : std::vector<std::string>();
}

const AnimationDefinition* AnimationBankFromBundle::GetBankAnimation(const std::string& key) const {
    return bundle_ ? bundle_->GetAnimationDefinition(key) : nullptr;
}

// Their manager

void AnimationManager::OnAwake() {
    PersistentSingleton::OnAwake();
    SetCurrent(this);
    InitBanks();
}

bool AnimationManager::RegisterBank(const Bank& bank) {
    if (!bank || std::ranges::find(animBanks_, bank) != animBanks_.end()) return false;
    animBanks_.push_back(bank);
    // Init has to come before UpdateBanks, which reads the bank's keys.
    bank->Init(*this);
    UpdateBanks();
    return true;
}

bool AnimationManager::UnregisterBank(const Bank& bank) {
    const Bank removed = bank;  // the caller's may be the one in the list
    if (std::erase(animBanks_, removed) == 0) return false;
    removed->Cleanup();
    UpdateBanks();
    return true;
}

// Stops at the first refusal and undoes nothing: for {A, A, B} A stays registered, the second A
// gives false and B isn't tried. An empty list gives true.
bool AnimationManager::RegisterBanks(const std::vector<Bank>& banks) {
    return std::ranges::all_of(banks, [this](const Bank& bank) { return RegisterBank(bank); });
}

bool AnimationManager::UnregisterBanks(const std::vector<Bank>& banks) {
    return std::ranges::all_of(banks, [this](const Bank& bank) { return UnregisterBank(bank); });
}

// Later banks overwrite earlier ones: if A has "Jump" and B, registered after it, has "JUMP", both
// become "jump" and B answers. Once B is unregistered, A answers again. Keys added to a source
// later appear only after CleanKeyCache and another rebuild.
void AnimationManager::UpdateBanks() {
    bankLUT_.clear();
    for (const Bank& bank : animBanks_)
        for (const std::string& key : bank->GetKeys())
            if (bank->HasAnimation(key)) bankLUT_[key] = bank;
    ICurrentScene::Current().UnloadUnusedAssets();
}

AnimationManager::Bank AnimationManager::GetBank(const std::string& animationKey) const {
    const auto bank = bankLUT_.find(engine::Culture::Invariant().ToLower(animationKey));
    return bank == bankLUT_.end() ? nullptr : bank->second;
}

bool AnimationManager::HasAnimation(const std::string& animationKey) const {
    // The bank is asked again, since its source may have changed since the table was built.
    const Bank bank = GetBank(animationKey);
    return bank && bank->HasAnimation(animationKey);
}

// Only a key without a bank is logged; a bank that no longer knows the key gives null silently.
const AnimationDefinition* AnimationManager::GetAnimation(const std::string& animationKey) const {
    if (const Bank bank = GetBank(animationKey)) return bank->GetAnimation(animationKey);
    KWLog::L(CommonLogCategories::AnimationManager)(
        ":AnimationManager: Failed to load {0}, no AnimationBank registered for it!", animationKey);
    return nullptr;
}

// Each call with a clip needs one ClearFrameCache. Two players bring Count to 2, the first clear
// leaves 1, and the second removes the entry, so the next player starts at frame 0.
int AnimationManager::GetCachedFrame(const Clip& clip) {
    if (!clip) return 0;
    AnimationFrameCache& shared = animFrameCache_[clip.get()];
    ++shared.Count;
    return shared.Frame;
}

// Never creates an entry, so a frame for a clip that nobody has counted is dropped.
void AnimationManager::UpdateFrameCache(const Clip& clip, int frame) {
    const auto shared = animFrameCache_.find(clip.get());
    if (shared != animFrameCache_.end()) shared->second.Frame = frame;
}

void AnimationManager::ClearFrameCache(const Clip& clip) {
    const auto shared = animFrameCache_.find(clip.get());
    if (shared != animFrameCache_.end() && --shared->second.Count < 1) animFrameCache_.erase(shared);
}

void AnimationManager::OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene) {
    PersistentSingleton::OnTravelToSceneCompleted(prevScene, newScene);
    ResetFrameCache();
}

}  // namespace KestrowLib
