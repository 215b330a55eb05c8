#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/servers/settings/server/server_settings_provider.h"
#include "client/servers/settings/settings_definition.h"

namespace KestrowLib::Settings {

/// The global properties: what the server tells every client about services, options, campaigns and so on, a table for
/// each group. The device keeps the last ones, and the game runs on them when no new ones come. The server sends them
/// only when they have changed.
class ServerSettingsDefinition : public SettingsDefinition<ServerSettingsMetaData> {
public:
    std::string SectionName() const override { return "server.config"; }

    static void Describe(engine::ClassBuilder<ServerSettingsDefinition>& type);

protected:
    void InitializeSettings() override;
    void StartSync(SyncSettingsState syncState, OnFinished onFinished, const engine::Table& overrideHash) override;

private:
    struct Update;

    ServerSettingsMetaData& Applied() const { return MetaDataOf(SettingAttribute::DEFAULT_BUCKET); }
    void Apply(const engine::Table& properties, const std::string& checksum, OnFinished onFinished);
    void Finish(const Update& update);
    static void Fail(const OnFinished& onFinished);

    IOC::ServiceBridge<IServerSettingsProvider> provider_;
};

}  // namespace KestrowLib::Settings
