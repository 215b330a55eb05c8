/*
 * Holds the groups of a section and one metadata object for each of their buckets, and takes them
 * through loading, saving and synchronising. Initialize has to come first, since registration
 * fills both collections. Saving writes the changed groups, then lets the metadata count the save.
 * The derived class does the synchronising in StartSync and reports back through a callback, which
 * resets the state here before the caller hears of the end.
 */
#include "client/servers/settings/i_settings_definition.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/collections/list_extensions.h"

namespace KestrowLib {

using Kestrow::SDK::Extensions::SafeInvoke;

std::vector<engine::EnumValue> EnumNames(SyncSettingsState*) {
    return {{"NotSyncing", 0}, {"CompleteSync", 1}, {"SaveOnly", 2}};
}

void ISettingsDefinition::Initialize() {
    // Only the groups are dropped. The metadata stay in their map, and registration takes them up
    // again for a bucket it finds there.
    settings_.clear();
    InitializeSettings();
}

ISettingsDefinition& ISettingsDefinition::RegisterSettingsGroup(const engine::Type& type) {
    if (!type.IsAssignableTo(engine::TypeOf<ISettingsGroup>())) throw NotASettingsGroup(type);
    const auto group = std::dynamic_pointer_cast<ISettingsGroup>(IOC::ActiveContainer::CreateInstance(type));
    group->Initialize(*this);
    settings_.push_back(group);

    const std::string& bucket = group->Info().Bucket;
    // Groups of one bucket share its metadata, made with the first of them. The bucket must be set
    // before anything is loaded or saved, because the key of the stored copy contains it.
    if (std::shared_ptr<MetaData>& metaData = metaDatas_[bucket]; !metaData) {
        metaData = CreateMetaData();
        metaData->SetBucket(bucket);
        metaData->Initialize(*this);
    }
    return *this;
}

void ISettingsDefinition::LoadDeviceSettings() {
    for (const auto& [bucket, metaData] : metaDatas_) metaData->LoadFromPrefs();
    for (const auto& group : settings_) group->LoadFromPrefs();
}

void ISettingsDefinition::SaveDeviceSettings(bool updateDirty, const BucketName& bucket) {
    bool isAnySaved = false;
    for (const auto& group : settings_) {
        if (!group->IsDirty() || (bucket && group->Info().Bucket != *bucket)) continue;
        if (!group->IsStored()) {  // each save counts as a change of the bucket
            // This also makes the metadata count as not stored, which the loop below looks for.
            // Two groups of one bucket saved in one call are counted once: a Nounce of 4 becomes
            // 5.
            MetaDataOf(group->Info().Bucket).SetIsDirty(true);
            group->SaveToPrefs();
            isAnySaved = true;
        }
        // Without updateDirty the group stays dirty but is stored, so the next call doesn't write
        // it again unless it has changed since.
        if (updateDirty) group->SetIsDirty(false);
    }
    if (!isAnySaved) return;
    for (const auto& [name, metaData] : metaDatas_) {
        if (metaData->IsStored()) continue;  // it may still be marked as changed, but has counted what changed
        metaData->NotifySettingsSaved();
        metaData->SaveToPrefs();
        if (updateDirty) metaData->SetIsDirty(false);
    }
}

bool ISettingsDefinition::SyncSettings(SyncSettingsState syncState, OnFinished onFinished,
                                       const engine::Table& overrideHash) {
    if (syncState != SyncSettingsState::CompleteSync && syncState_ != SyncSettingsState::NotSyncing) {
        KWLog::L(CommonLogCategories::Settings)("Sync for Settings [{0}] already in progress.", SectionName());
        SafeInvoke(onFinished, false);
        return false;
    }
    syncState_ = syncState;
    // The number tells this run from later ones. If run 3 is under way and a complete one starts
    // as 4, the end of 3 still reaches its own caller but leaves the state to 4. FinishSync goes
    // first, so that the callback of the newest run can start another.
    const OnFinished finish(*this, [this, number = ++newestSync_, onFinished](bool success) mutable {
        FinishSync(number);
        SafeInvoke(engine::Take(onFinished), success);
    });
    try {
        StartSync(syncState, finish, overrideHash);
    } catch (...) {
        KWLog::F(CommonLogCategories::Settings, std::current_exception())("Failed to sync Settings [{0}]",
                                                                          SectionName());
        // A throw ends the run as a failure, yet the answer stays true because the run was not
        // refused.
        finish(false);
    }
    return true;
}

void ISettingsDefinition::FinishSync(int number) {
    if (number != newestSync_ || syncState_ == SyncSettingsState::NotSyncing) return;
    // Reset before the groups are told, so that OnReady finds no synchronisation running and a
    // repeated end of this run returns above.
    syncState_ = SyncSettingsState::NotSyncing;
    for (const auto& group : settings_) SafeInvoke(engine::Delegate<void()>::Of<&ISettingsGroup::OnReady>(group.get()));
}

void ISettingsDefinition::SetToDefault(bool wipe) {
    if (wipe)
        for (const auto& [bucket, metaData] : metaDatas_) metaData->SetToDefault();
    for (const auto& group : settings_) group->SetToDefault();
}

engine::Table ISettingsDefinition::Serialize(bool remote, const std::string& bucket) const {
    engine::Table table;
    for (const auto& group : settings_) {
        if (group->Info().Bucket != bucket) continue;
        // Looked up only once a group has matched, so a bucket without groups gives an empty table
        // instead of throwing.
        const MetaData& metaData = MetaDataOf(bucket);
        if (!remote || metaData.Info().IsRemote) table.Add(metaData.Name(), metaData.Serialize());
        if (!remote || group->Info().IsRemote) table.Set(group->Name(), group->Serialize(true));
    }
    return table;
}

engine::Table ISettingsDefinition::Values() const {
    engine::Table values;
    for (const auto& group : settings_) values.Set(group->Name(), group->Serialize(true));
    return values;
}

bool ISettingsDefinition::IsBucketDirty(const std::string& bucket) const {
    const auto isDirty = [&](const auto& group) { return group->Info().Bucket == bucket && group->IsDirty(); };
    return std::any_of(settings_.begin(), settings_.end(), isDirty);
}

bool ISettingsDefinition::IsRemote(const std::string& bucket) const {
    const auto isRemote = [&](const auto& group) { return group->Info().Bucket == bucket && group->Info().IsRemote; };
    return std::any_of(settings_.begin(), settings_.end(), isRemote);
}

std::vector<std::string> ISettingsDefinition::Buckets() const {
    std::vector<std::string> buckets;
    for (const auto& group : settings_)
        Kestrow::SDK::Extensions::ListExtensions::AddUnique(buckets, group->Info().Bucket);
    return buckets;
}

void ISettingsDefinition::NotifySettingsSaved(const ISettingsGroup& group) {
    const auto metaData = metaDatas_.find(group.Info().Bucket);
    // Metadata are groups too and report their changes the same way; the comparison keeps them
    // from being told of their own.
    if (metaData != metaDatas_.end() && metaData->second.get() != &group)
        metaData->second->NotifySettingsChanged(group);
}

}  // namespace KestrowLib
