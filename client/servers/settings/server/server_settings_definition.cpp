#include "client/servers/settings/server/server_settings_definition.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/jobs/multi_gate.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/server/analytics_server_settings.h"
#include "client/servers/settings/server/asset_bundle_server_settings.h"
#include "client/servers/settings/server/authentications_server_settings.h"
#include "client/servers/settings/server/backend_service_endpoint_settings.h"
#include "client/servers/settings/server/campaigns_server_settings.h"
#include "client/servers/settings/server/connection_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/servers/settings/server/feature_flag_settings.h"
#include "client/servers/settings/server/game_modes_settings.h"
#include "client/servers/settings/server/guest_login_settings.h"
#include "client/servers/settings/server/instant_chat_server_settings.h"
#include "client/servers/settings/server/menu_metro_server_settings.h"
#include "client/servers/settings/server/payments_server_settings.h"
#include "client/servers/settings/server/room_bundle_settings.h"
#include "client/servers/settings/server/theme_settings.h"
#include "client/servers/settings/server/tutorial_server_settings.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Extensions::SafeInvoke;

namespace {

/// Of the form in which the groups are stored.
constexpr std::int32_t Version = 1;

/// Seconds for groups that have a document of their own. The game starts without news of them; what comes later still
/// counts.
constexpr float LongestWaitForDocuments = 5;

}  // namespace

/// Properties on their way into the groups and onto the device.
struct ServerSettingsDefinition::Update {
    std::string checksum;
    OnFinished onFinished;
    bool isWhole = true;
};

void ServerSettingsDefinition::Describe(engine::ClassBuilder<ServerSettingsDefinition>& type) {
    type.Inject(&ServerSettingsDefinition::provider_);
}

void ServerSettingsDefinition::InitializeSettings() {
    RegisterSettingsGroup<DefaultGameServerSettings>();
    RegisterSettingsGroup<Kestrow::SDK::Analytics::Settings::AnalyticsServerSettings>();
    RegisterSettingsGroup<CampaignsServerSettings>();
    RegisterSettingsGroup<PaymentsServerSettings>();
    RegisterSettingsGroup<MenuMetroServerSettings>();
    RegisterSettingsGroup<AssetBundleServerSettings>();
    RegisterSettingsGroup<GameModesSettings>();
    RegisterSettingsGroup<GuestLoginSettings>();
    RegisterSettingsGroup<ThemeSettings>();
    RegisterSettingsGroup<RoomBundleSettings>();
    RegisterSettingsGroup<InstantChatServerSettings>();
    RegisterSettingsGroup<FeatureFlagServerSettings>();
    RegisterSettingsGroup<TutorialServerSettings>();
    RegisterSettingsGroup<ConnectionSettings>();
    RegisterSettingsGroup<BackendServiceEndpointSettings>();
    RegisterSettingsGroup<AuthenticationsServerSettings>();
}

void ServerSettingsDefinition::StartSync(SyncSettingsState, OnFinished onFinished, const engine::Table&) {
    ServerSettingsMetaData& applied = Applied();
    const std::string build = IProjectSettings::Current().GetGameVersionLabel();
    if (applied.Version() != Version || applied.Build() != build) {
        applied.SetChecksum({});  // what the former build had no use for isn't stored here
        applied.SetVersion(Version);
        applied.SetBuild(build);
    }
    const auto onLoaded = [this, onFinished](bool success, const std::string& checksum,
                                             const std::optional<engine::Table>& properties) {
        if (!success || !properties || properties->IsEmpty()) return SafeInvoke(onFinished, success);
        try {
            Apply(*properties, checksum, onFinished);
        } catch (...) {
            Fail(onFinished);
        }
    };
    provider_->Load(applied.Checksum(), {*this, onLoaded});
}

void ServerSettingsDefinition::Apply(const engine::Table& properties, const std::string& checksum,
                                     OnFinished onFinished) {
    std::map<std::string, Groups> bySource;
    for (const auto& group : Settings()) {
        if (group->Info().HasSource())
            bySource[group->Info().Source].push_back(group);
        else
            group->Deserialize(Kestrow::SDK::Extensions::HashtableExtensions::GetHash(properties, group->Name()));
        group->SetIsDirty(true);
    }

    const auto update = std::make_shared<Update>(Update{checksum, std::move(onFinished)});
    const engine::Delegate<void()> finish(*this, [this, update] { Finish(*update); });
    const auto gate = std::make_shared<MultiGate>(int(bySource.size()) + 1, finish);
    for (const auto& [source, groups] : bySource) {
        const auto onFilled = [update, gate](bool success) {
            update->isWhole = update->isWhole && success;
            gate->Knock();
        };
        provider_->LoadExternal(source, groups, {*this, onFilled});
    }
    gate->Knock();
    const auto goOn = [update, gate] {
        if (gate->IsOpen()) return;
        update->isWhole = false;
        gate->Open();
    };
    engine::TaskScheduler::Current().Call(LongestWaitForDocuments, goOn);
}

void ServerSettingsDefinition::Finish(const Update& update) {
    try {
        // Without a checksum the next start asks for everything again, and so for what has not come now.
        Applied().SetChecksum(update.isWhole ? update.checksum : "");
        SaveDeviceSettings();
        Prefs::Save();
    } catch (...) {
        return Fail(update.onFinished);
    }
    SafeInvoke(update.onFinished, true);
}

void ServerSettingsDefinition::Fail(const OnFinished& onFinished) {
    KWLog::F(CommonLogCategories::GlobalProperties, std::current_exception())("Exception parsing response");
    SafeInvoke(onFinished, false);
}

}  // namespace KestrowLib::Settings
