#pragma once

#include <map>
#include <set>
#include <string_view>

#include "client/base/core/ioc/service_bridge.h"
#include "client/servers/settings/settings_definition.h"
#include "client/servers/settings/user_settings_provider.h"

namespace KestrowLib {

/// The settings of the player: on this device, and for the remote groups also on the backend, so that they follow the
/// player. Each bucket counts its saved changes; at a login the copy with more of them wins.
///
/// A complete synchronisation compares all buckets with the backend, one that only saves sends those that have changed
/// and those that couldn't be sent before. The groups are those of the TypeRegistry that stand in a list of this class.
class UserSettingsDefinition : public SettingsDefinition<UserSettingsMetaData> {
public:
    static void Describe(engine::ClassBuilder<UserSettingsDefinition>& type);

    std::string SectionName() const override { return "user.config"; }
    /// Saves the bucket on the device and sends it, if it has changed. Looks at the backend's copy first, unless that
    /// was done since the login.
    void SaveRemoteSettings(const std::string& bucket, OnFinished onFinished);
    /// The player may have been on another device: what isn't sent yet is compared with the backend's copy again.
    void DoubtUnsent();
    /// Another device may play while the line is lost: whatever changes from then on is compared first, too.
    void DoubtAll() { comparedBuckets_.clear(); }
    /// A guest joins an account that may have settings of its own: nothing is sent until the login has compared them.
    void EndSession() { isSessionOver_ = true; }

protected:
    void InitializeSettings() override;
    /// For groups that live with what they configure: none while the program has no such class.
    void RegisterGroupIfKnown(std::string_view className);
    void StartSync(SyncSettingsState syncState, OnFinished onFinished, const engine::Table& overrideHash) override;

private:
    /// Another player's settings must neither be shown to this one nor be sent under this one's name.
    void ForgetOtherPlayer();
    void Push(const std::string& bucket, OnFinished onFinished);
    void OnAnswer(const std::string& bucket, bool success);
    /// With the backend's copy, which may hold more than this device knows of: until then nothing takes its place.
    void Compare(const std::string& bucket, OnFinished onFinished);
    void Reconcile(const std::string& bucket, const engine::Table& settings, OnFinished onFinished);
    void TakeOver(const std::string& bucket, const engine::Table& settings, const UserSettingsMetaData& metaData);
    /// Of the backend's copy: what no group of this version reads.
    engine::Table FindUnknown(const std::string& bucket, const engine::Table& settings) const;

    IOC::ServiceBridge<IUserSettingsProvider> provider_;
    bool isSessionOver_ = false;
    std::set<std::string> owedBuckets_;      ///< saved here, not yet on the backend
    std::set<std::string> comparedBuckets_;  ///< since the login, and not in doubt
    /// By bucket, in game time: before that only a change is sent.
    std::map<std::string, double> nextTries_;
    /// By bucket. A newer version on another device wants it back.
    std::map<std::string, engine::Table> unknown_;
};

}  // namespace KestrowLib
