#pragma once

#include "client/servers/settings/i_settings_definition.h"

namespace KestrowLib {

/// Owns the settings groups of one section, with a TMetaData for each of their buckets: loads them, saves them and
/// brings them in step with the section's source. A new section registers its groups and says how it synchronises:
///   class PetSettingsDefinition : public SettingsDefinition<UserSettingsMetaData> {
///   public:
///       std::string SectionName() const override { return "pets"; }
///   protected:
///       void InitializeSettings() override { RegisterSettingsGroup<FoodSettings>(); }
///       void StartSync(SyncSettingsState state, OnFinished onFinished, const engine::Table&) override { … }
///   };
template <std::derived_from<MetaData> TMetaData>
class SettingsDefinition : public ISettingsDefinition {
protected:
    std::shared_ptr<MetaData> CreateMetaData() const override { return std::make_shared<TMetaData>(); }
    TMetaData& MetaDataOf(const std::string& bucket) const {
        return static_cast<TMetaData&>(ISettingsDefinition::MetaDataOf(bucket));
    }
};

}  // namespace KestrowLib
