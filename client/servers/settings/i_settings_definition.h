#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/servers/settings/meta_data.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

enum class SyncSettingsState {
    NotSyncing,
    CompleteSync,  ///< fetches the source's copy and brings the two together
    SaveOnly       ///< saves what has changed, and sends it where the section does that
};
std::vector<engine::EnumValue> EnumNames(SyncSettingsState*);

class NotASettingsGroup : public engine::EngineException {
public:
    explicit NotASettingsGroup(const engine::Type& type)
        : EngineException(type.FullName() + " must implement the ISettingsGroup interface") {}
};

/// A section of the settings as its manager sees it. Make one from SettingsDefinition.
class ISettingsDefinition : public virtual engine::Tracked {
public:
    /// Called once at the end of a synchronisation.
    using OnFinished = engine::Delegate<void(bool success)>;
    using BucketName = std::optional<std::string>;

    virtual std::string SectionName() const = 0;
    /// Registers the section's groups. Must be called first.
    void Initialize();
    /// Throws NotASettingsGroup for another class. Groups are loaded and saved in the order of their registration.
    ISettingsDefinition& RegisterSettingsGroup(const engine::Type& type);
    template <std::derived_from<ISettingsGroup> T>
    ISettingsDefinition& RegisterSettingsGroup() {
        return RegisterSettingsGroup(engine::TypeOf<T>());
    }

    virtual void LoadDeviceSettings();
    /// Saves the groups that have changed, those of one bucket or all.
    virtual void SaveDeviceSettings(bool updateDirty = true, const BucketName& bucket = {});

    SyncSettingsState SyncState() const { return syncState_; }
    /// A complete synchronisation starts even while another one runs, which then no longer counts. Any other is refused
    /// meanwhile: it ends at once, without success, and the answer is false.
    bool SyncSettings(SyncSettingsState syncState, OnFinished onFinished = {}, const engine::Table& overrideHash = {});

    /// All groups; with `wipe` also what is known of their buckets.
    void SetToDefault(bool wipe = false);
    /// One bucket as the source gets it, or with its local groups too.
    engine::Table Serialize(bool remote, const std::string& bucket) const;
    /// What all groups say now, by their names.
    engine::Table Values() const;
    bool IsBucketDirty(const std::string& bucket) const;
    /// Some group of the bucket is.
    bool IsRemote(const std::string& bucket) const;

    void NotifySettingsSaved(const ISettingsGroup& group);

protected:
    using Groups = std::vector<std::shared_ptr<ISettingsGroup>>;

    /// The place for RegisterSettingsGroup. Those who extend a section call the base's first.
    virtual void InitializeSettings() {}
    /// Has to call `onFinished`, now or later. Throwing ends the synchronisation without success.
    virtual void StartSync(SyncSettingsState syncState, OnFinished onFinished, const engine::Table& overrideHash) = 0;
    virtual std::shared_ptr<MetaData> CreateMetaData() const = 0;

    const Groups& Settings() const { return settings_; }
    /// In order of their first groups.
    std::vector<std::string> Buckets() const;
    MetaData& MetaDataOf(const std::string& bucket) const { return *metaDatas_.at(bucket); }

private:
    void FinishSync(int number);

    Groups settings_;
    std::map<std::string, std::shared_ptr<MetaData>> metaDatas_;  ///< by bucket
    SyncSettingsState syncState_ = SyncSettingsState::NotSyncing;
    int newestSync_ = 0;
};

}  // namespace KestrowLib
