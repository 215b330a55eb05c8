#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/servers/settings/settings_definition.h"
#include "client/servers/settings/settings_manager.h"

namespace KestrowLib {

/// Reads the file that fills the groups of the project settings: a table for each, under the group's name.
class IProjectSettingsProvider : public IOC::IService {
public:
    using OnFinished = engine::Delegate<void(bool success, const engine::Table& settings)>;
    virtual void Load(OnFinished onFinished) = 0;
};

/// From the packaged file "settings/project.json".
class DefaultProjectSettingsProvider : public IProjectSettingsProvider {
public:
    void Load(OnFinished onFinished) override;
};

/// There is nothing to compare: the settings only change with the build.
class ProjectSettingsMetaData : public Kestrow::SDK::Serialization::Record<ProjectSettingsMetaData, MetaData> {
public:
    static void Describe(ClassBuilder<ProjectSettingsMetaData>& type);
};

/// The groups that come with the game, see ProjectSettingsGroup. They are never stored or sent.
class ProjectSettingsDefinition : public SettingsDefinition<ProjectSettingsMetaData> {
public:
    static void Describe(engine::ClassBuilder<ProjectSettingsDefinition>& type);

    std::string SectionName() const override { return "project.settings"; }
    void LoadDeviceSettings() override {}
    void SaveDeviceSettings(bool, const BucketName&) override {}

protected:
    void InitializeSettings() override;
    void StartSync(SyncSettingsState syncState, OnFinished onFinished, const engine::Table& overrideHash) override;

private:
    void LoadSettingsFromHash(const engine::Table& hash);

    IOC::ServiceBridge<IProjectSettingsProvider> provider_;
};

class IProjectSettingsManager : public IOC::IService {
public:
    /// Loads the file. What `overrideHash` says holds instead.
    virtual void InitializeSettings(const engine::Table& overrideHash = {}) = 0;
};

class DefaultProjectSettingsManager : public SettingsManager<ProjectSettingsDefinition>,
                                      public IProjectSettingsManager {
public:
    void InitializeSettings(const engine::Table& overrideHash) override {
        SyncSettings(SyncSettingsState::CompleteSync, {}, overrideHash);
    }
};

}  // namespace KestrowLib
