#pragma once

#include <deque>
#include <memory>
#include <string>

#include "client/base/core/extensions/i_localization_service.h"
#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/features/online/cloud/online_system_feature.h"
#include "client/features/online/push/push_message_action.h"
#include "client/shell/boot/app_services.h"
#include "client/shell/travel/scene_loader_service.h"

namespace Kestrow::SDK::Services::OnlineSystem {

/// The device's address for push messages, and the account that the backend last heard it with.
struct TokenData {
    std::string Token;
    std::int64_t KestrowId = 0;
};

/// Push messages of the cloud.
class IOnlineSystemMessaging : public KestrowLib::IOC::IService {
public:
    /// What an opened notification asks for, until the game has a place for it and it is done; none without one.
    virtual std::shared_ptr<OnlineSystemMessageAction> PendingAction() const = 0;
    virtual void SetPendingAction(std::shared_ptr<OnlineSystemMessageAction> action) = 0;
    /// The player has come past the entry and the login.
    virtual bool GameLoaded() const = 0;
    virtual const OnlineSystem::TokenData& TokenData() const = 0;
    React::Event<const std::string&> OnTokenReceived;
};

/// Tells the backend where the device can be reached, follows the topics that the player belongs to, and hands on each
/// message.
class OnlineSystemMessaging : public IOnlineSystemMessaging, public OnlineSystemFeature {
public:
    static void Describe(engine::ClassBuilder<OnlineSystemMessaging>& type);

    std::shared_ptr<OnlineSystemMessageAction> PendingAction() const override { return pendingAction_; }
    void SetPendingAction(std::shared_ptr<OnlineSystemMessageAction> action) override {
        pendingAction_ = std::move(action);
    }
    bool GameLoaded() const override { return gameLoaded_; }
    const OnlineSystem::TokenData& TokenData() const override { return token_; }

protected:
    void InitializeFeature() override;

private:
    // Topics, one change after the other.

    struct TopicChange {
        std::string leave, join;
        std::string key = {}, value = {};  ///< remembered once it is done: else the old topic would stay for good
    };
    void Change(TopicChange change);
    engine::Task<> CarryOutChanges();
    void Follow(const std::string& key, const std::string& value);

    // The address.

    void OnToken(const std::string& token);
    void OnLogin();
    void RegisterToken();
    engine::Task<> SendPushTokenData();

    // Messages.

    void OnPause(bool) { CheckPendingPush(); }
    void CheckPendingPush();
    void OnMessage(const Cloud::CloudMessage& message);
    void OnTravelCompleted(const std::string& previous, const std::string& next);

    KestrowLib::IOC::ServiceBridge<App::IAppEventService> appEvents_;
    KestrowLib::IOC::ServiceBridge<Scenes::ISceneLoaderService> scenes_;
    KestrowLib::IOC::ServiceBridge<Core::Localization::ILocalizationService> locales_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IConnectionDataProvider> connection_;

    std::deque<TopicChange> changes_;
    bool isChanging_ = false;
    OnlineSystem::TokenData token_;
    std::shared_ptr<OnlineSystemMessageAction> pendingAction_;
    bool gameLoaded_ = false;
};

}  // namespace Kestrow::SDK::Services::OnlineSystem
