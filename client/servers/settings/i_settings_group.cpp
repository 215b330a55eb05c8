/*
 * Tracks the changes of one group and announces them together. A changed property marks the group
 * dirty, adds its name to the set and queues one Notify on the main thread, which tells the
 * definition first and the listeners after it. Loading and saving use a key made of the section's
 * and the group's names, so Initialize must have set the definition before.
 */
#include "client/servers/settings/i_settings_group.h"

#include "client/base/core/jobs/task_runner.h"
#include "client/base/core/serialization/record_class.h"
#include "client/base/util/collections/hash_pool.h"
#include "client/servers/settings/i_settings_definition.h"
#include "client/servers/settings/prefs.h"
#include "engine/culture/culture.h"

namespace KestrowLib {

const SettingAttribute& ISettingsGroup::Info() const {
    static const SettingAttribute undeclared;
    const auto* declared = GetRecordType().FindAttribute<SettingAttribute>();
    return declared ? *declared : undeclared;
}

ISettingsGroup& ISettingsGroup::Initialize(ISettingsDefinition& definition) {
    definition_ = &definition;
    return *this;
}

std::string ISettingsGroup::PrefsKey() const { return definition_->SectionName() + "." + Name(); }

void ISettingsGroup::LoadFromPrefs() {
    Deserialize(Prefs::Get<engine::Table>(PrefsKey(), Kestrow::SDK::Caching::HashPool::Empty));
}
void ISettingsGroup::SaveToPrefs() {
    Prefs::Set(PrefsKey(), Serialize());
    isStored_ = true;
}

void ISettingsGroup::StoreAtOnce(engine::FileSafety safety) {
    if (definition_) definition_->SaveDeviceSettings(false, Info().Bucket);
    Prefs::Save(false, safety);
}

void ISettingsGroup::SetToDefault() {
    ResetDefaults();
    // Every field is named as changed, whether or not its value differed from the default.
    for (const auto& field : GetFields()) changedProperties_.insert(engine::Culture::Invariant().ToLower(field.name));
    isNotifyPending_ = false;
    NotifyPropertyChanged();
}

std::string ISettingsGroup::GetPropertyName(const void* field) const {
    for (const auto& known : GetFields()) {
        const engine::Member& member = *known.member;
        if (!member.address) continue;
        // The address function expects an object of the class that declares the member, which may
        // be a base of this one.
        void* const owner = member.declaringType->Cast(const_cast<ISettingsGroup*>(this));
        if (member.address(owner) == field) return known.name;
    }
    return {};
}

void ISettingsGroup::NotifyPropertyChanged(const std::string& propertyName) {
    // Comes before the check, so that metadata, which announce nothing, are still marked for
    // saving.
    SetIsDirty(true);
    if (!ShouldNotifyChange()) return;
    // Names outlive their notification so that listeners can read them, and go with the next
    // change. Two changes in one frame keep both names, as only the first finds nothing pending.
    if (!isNotifyPending_) changedProperties_.clear();
    changedProperties_.insert(engine::Culture::Invariant().ToLower(propertyName));
    NotifyPropertyChanged();
}

void ISettingsGroup::NotifyPropertyChanged() {
    if (std::exchange(isNotifyPending_, true)) return;
    TaskRunner::QueueOnMainThread(engine::Delegate<void()>::Of<&ISettingsGroup::Notify>(this));
}

void ISettingsGroup::Notify() {
    if (definition_) definition_->NotifySettingsSaved(*this);
    isNotifyPending_ = false;  // first: a listener's own changes are told with the next notification
    SendChangedEvents();
}

}  // namespace KestrowLib
