#pragma once

#include "client/servers/settings/i_settings_group.h"

namespace KestrowLib {

/// What a definition knows of one of its buckets: which copy is the newer one. It is stored and sent with the bucket.
class MetaData : public ISettingsGroup {
public:
    const std::string& Bucket() const { return bucket_; }
    void SetBucket(std::string bucket) { bucket_ = std::move(bucket); }

    virtual void NotifySettingsChanged(const ISettingsGroup& /*group*/) {}
    /// Changes of the bucket are being saved on this device.
    virtual void NotifySettingsSaved() {}

    void LoadFromPrefs() override;

protected:
    bool ShouldNotifyChange() const override { return false; }
    /// Each bucket has its own. Earlier builds kept one for all, which is read where a bucket has none yet.
    std::string PrefsKey() const override { return ISettingsGroup::PrefsKey() + "." + bucket_; }

private:
    void SendChangedEvents() override {}

    std::string bucket_;
};

/// Tells whether the server's settings have changed by their checksum.
class ServerSettingsMetaData : public Kestrow::SDK::Serialization::Record<ServerSettingsMetaData, MetaData> {
public:
    static void Describe(ClassBuilder<ServerSettingsMetaData>& type);

    const std::string& Checksum() const { return checksum_; }
    void SetChecksum(std::string checksum) { SetProperty(checksum_, std::move(checksum)); }
    std::int32_t Version() const { return version_; }
    void SetVersion(std::int32_t version) { SetProperty(version_, version); }
    /// The build of the game that has read the settings.
    const std::string& Build() const { return build_; }
    void SetBuild(std::string build) { SetProperty(build_, std::move(build)); }

    bool IsOlderThen(const ServerSettingsMetaData& other) const { return other.checksum_ != checksum_; }
    void CopyFrom(const ServerSettingsMetaData& other) { checksum_ = other.checksum_; }

private:
    std::string checksum_;
    std::int32_t version_ = -1;
    std::string build_;
};

/// Counts the changes that were saved: the copy with more of them is the newer one.
class UserSettingsMetaData : public Kestrow::SDK::Serialization::Record<UserSettingsMetaData, MetaData> {
public:
    static void Describe(ClassBuilder<UserSettingsMetaData>& type);

    std::int32_t Nounce() const { return nounce_; }
    void SetNounce(std::int32_t nounce) { nounce_ = nounce; }
    void NotifySettingsSaved() override { ++nounce_; }

    /// True also for equal ones.
    bool IsOlderThen(const UserSettingsMetaData* other) const { return other && other->nounce_ >= nounce_; }
    void CopyFrom(const UserSettingsMetaData& other) { nounce_ = other.nounce_; }

private:
    std::int32_t nounce_ = 0;
};

}  // namespace KestrowLib
