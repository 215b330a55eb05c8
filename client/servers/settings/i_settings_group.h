#pragma once

#include <set>
#include <string>

#include "client/base/core/serialization/hashable.h"
#include "client/servers/settings/setting_attribute.h"
#include "engine/files/files.h"

namespace KestrowLib {

class ISettingsDefinition;

/// A settings group as its definition sees it. Make one from SettingsGroup.
class ISettingsGroup : public Kestrow::SDK::Serialization::Hashable {
public:
    using SettingAttribute = KestrowLib::SettingAttribute;

    /// What its class declares.
    const SettingAttribute& Info() const;
    /// The address that the values came from, when that is not the usual one.
    virtual std::string ExternalSource() const { return externalSource_; }
    virtual void SetExternalSource(std::string url) { externalSource_ = std::move(url); }

    /// Changed since it was last saved.
    bool IsDirty() const { return isDirty_; }
    void SetIsDirty(bool isDirty) {
        isDirty_ = isDirty;
        isStored_ = !isDirty;
    }
    /// The copy on this device has all changes, also those that keep the group dirty until they are sent.
    bool IsStored() const { return isStored_; }
    /// The names of what has changed, in lower case, for those who hear of the change.
    const std::set<std::string>& ChangedProperties() const { return changedProperties_; }

    /// Makes it the one of its class.
    virtual ISettingsGroup& Initialize(ISettingsDefinition& definition);
    /// A synchronisation has ended.
    virtual void OnReady() {}

    /// The copy on this device; without one all values get their defaults.
    virtual void LoadFromPrefs();
    void SaveToPrefs();

    virtual engine::Table Serialize(bool withDefaults = false) const { return ToHash(true, withDefaults); }
    virtual void Deserialize(const engine::Table& hash) { FromHash(hash, true); }
    /// Announced, but stored only with a later change.
    void SetToDefault();

    /// For changes that go past SetProperty.
    void NotifyPropertyChanged(const std::string& propertyName);
    /// Tells of a change in the next frame, without a name and without marking the group as changed.
    void NotifyPropertyChanged();

protected:
    /// Stores a new value in a described member and tells everybody, once for all changes of a frame:
    ///   void SetVolume(float volume) { SetProperty(volume_, volume); }
    template <class T>
    void SetProperty(T& field, std::type_identity_t<T> value, bool force = false) {
        if (!force && field == value) return;
        field = std::move(value);
        NotifyPropertyChanged(GetPropertyName(&field));
    }
    /// For a change that must outlive the program even if that ends right now. It stays marked as changed, so that the
    /// next synchronisation sends it. Where the power may take it, no frame waits for the disk.
    void StoreAtOnce(engine::FileSafety safety = engine::FileSafety::PowerLoss);
    /// The name of the described member at this address; empty when there is none.
    std::string GetPropertyName(const void* field) const;

    /// False for groups whose changes are nobody's business.
    virtual bool ShouldNotifyChange() const { return true; }
    /// Where the copy on this device lies.
    virtual std::string PrefsKey() const;
    ISettingsDefinition* Definition() const { return definition_.Get(); }

private:
    virtual void SendChangedEvents() = 0;
    void Notify();

    std::string externalSource_;
    engine::Ref<ISettingsDefinition> definition_;
    std::set<std::string> changedProperties_;
    bool isDirty_ = false;
    bool isStored_ = true;
    bool isNotifyPending_ = false;
};

}  // namespace KestrowLib
