/*
 * Makes banks out of content that is loaded and dropped while the game runs. A component names the
 * clips of each key, the BundleDescriptor beside it has the clips, and the bank joins the two in
 * InitBank. Bundle and bank refer to each other: when the component is destroyed, it has its bank
 * unregistered through the bank's owner. SceneSounds makes and registers the banks of a scene and
 * takes them out again on Release.
 */
#include "client/screens/fx/sound/shouter_bank_from_bundle.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/screens/content/bundles/asset_bundle_manager.h"
#include "client/screens/content/bundles/bundle_descriptor.h"
#include "client/screens/content/resources/redirector.h"

namespace KestrowLib {

void ShouterBankBundle::Describe(engine::ClassBuilder<ShouterBankBundle>& type) {
    type.Base<Component>().Field("shouterBank", &ShouterBankBundle::shouterBank_);
}

std::vector<std::string> ShouterBankBundle::GetKeys() const {
    using Extensions::MiscExt::EnumNames;
    // InitBank asks for these keys alone, so an entry of the table under any other key is never
    // read. A subclass adds keys of its own through GetBankKeys.
    auto keys = EnumNames<CommonShouterKeys>();
    for (const auto& more : {EnumNames<CommonSFXKeys>(), EnumNames<ProgressSFXKeys>(), GetBankKeys()})
        keys.insert(keys.end(), more.begin(), more.end());
    return keys;
}

std::vector<std::string> ShouterBankBundle::GetBank(const std::string& key) const {
    const auto* names = shouterBank_[key].If<std::string>();
    std::vector<std::string> split;
    // "tap_1;tap_2" is cut at 5 and then at its end, 11, which leaves start at 12 and ends the
    // loop. Empty parts, as in "a;;b", are left out, but spaces stay part of a name.
    for (std::size_t start = 0; names && start < names->size();) {
        const std::size_t end = std::min(names->find(';', start), names->size());
        if (end > start) split.push_back(names->substr(start, end - start));
        start = end + 1;
    }
    return split;
}

void ShouterBankBundle::Unregister() {
    if (bank_) bank_->OnBundleDestroyed();
}

CommonShouterBankFromBundle::CommonShouterBankFromBundle(ShouterBankBundle* bundle) : bundle_(bundle) {
    if (!bundle) return;
    // A copy, so that the log can still name the bank when the bundle has gone.
    name_ = bundle->Object().Name();
    bundle->SetBank(*this);
}

std::shared_ptr<CommonShouterBankFromBundle> CommonShouterBankFromBundle::CreateOrNull(
    const std::shared_ptr<engine::SceneObject>& holder) {
    auto* const bundle = holder ? holder->Get<ShouterBankBundle>() : nullptr;
    if (!bundle) return nullptr;
    auto bank = std::make_shared<CommonShouterBankFromBundle>(bundle);
    // The bank shares ownership of the template, because the caller may hold it just for the call,
    // as the overload below does.
    bank->holder_ = holder;
    return bank;
}

std::shared_ptr<CommonShouterBankFromBundle> CommonShouterBankFromBundle::CreateOrNull(const std::string& bankName) {
    // A packaged template wins over a loaded bundle of the same name. One without a
    // ShouterBankBundle counts as not found, and the search goes on among the bundles.
    if (auto bank = CreateOrNull(Redirector::LoadResource<engine::SceneObject>(bankName))) return bank;
    auto* const bundles = AssetBundleManager::Instance();
    auto* const bundle = bundles ? bundles->LoadAssetBundle<ShouterBankBundle>(bankName) : nullptr;
    return bundle ? std::make_shared<CommonShouterBankFromBundle>(bundle) : nullptr;
}

bool CommonShouterBankFromBundle::InitBank() {
    if (!bundle_) {
        KWLog::E(CommonLogCategories::Shouter)("Can not init bank from bundle if no bundle has been provided!");
        return false;
    }
    const auto* descriptor = bundle_->Get<BundleDescriptor>();
    if (!descriptor || descriptor->Audios.empty()) {
        KWLog::W(CommonLogCategories::Shouter)("Can not init bank from bundle that has no audios!");
        return false;
    }
    for (const std::string& key : bundle_->GetKeys())
        for (const std::string& name : bundle_->GetBank(key))
            if (const auto clip = descriptor->FindAudio(name)) audioCache_[key].push_back(clip);
    return true;
}

std::vector<std::string> CommonShouterBankFromBundle::GetKeys() const {
    std::vector<std::string> keys;
    for (const auto& [key, clips] : audioCache_) keys.push_back(key);
    return keys;
}

int CommonShouterBankFromBundle::GetNumClipsForShout(const ShoutKey& key) const {
    const auto entry = audioCache_.find(key.Lower());
    return entry == audioCache_.end() ? 0 : int(entry->second.size());
}

std::string CommonShouterBankFromBundle::ToString() const { return "<" + name_ + ":" + ShouterBank::ToString() + ">"; }

void CommonShouterBankFromBundle::OnBundleDestroyed() {
    // There is no owner before Init or after Cleanup, and then nothing is left to undo. The shared
    // pointer made here also keeps the bank alive until UnregisterBank has returned. It needs a
    // bank that is held by a shared_ptr, as CreateOrNull makes it.
    if (Owner()) Owner()->UnregisterBank(shared_from_this());
}

engine::Task<> SceneSounds::Open(std::vector<std::string> bundles,
                                 std::vector<std::shared_ptr<engine::SceneObject>> templates) {
    const auto open = [this](const IShouter::Bank& bank) {
        // Keeps just the banks that the shouter accepted, so Release takes out no others.
        if (bank && IShouter::Current().RegisterBank(bank)) banks_.push_back(bank);
    };
    for (const std::string& bundle : bundles) open(CommonShouterBankFromBundle::CreateOrNull(bundle));
    for (const auto& holder : templates) open(CommonShouterBankFromBundle::CreateOrNull(holder));
    IShouter::Current().DumpBanks();
    return engine::Task<>::Done();
}

// The list is emptied before the first bank is taken out, so a second Release finds nothing to do.
void SceneSounds::Release() {
    // One by one: a bank may have gone with its bundle already.
    for (const IShouter::Bank& bank : std::exchange(banks_, {})) IShouter::Current().UnregisterBank(bank);
}

}  // namespace KestrowLib

namespace TandrelRudivirod::Application::Shouter {

void ZuruvevShouterBankBundle::Describe(engine::ClassBuilder<ZuruvevShouterBankBundle>& type) {
    type.Base<ShouterBankBundle>();
}

}  // namespace TandrelRudivirod::Application::Shouter
