#pragma once

#include <memory>

#include "client/base/core/neighbours/i_online_system_service.h"
#include "client/features/online/cloud/cloud_library.h"
#include "client/features/online/push/push_message.h"

namespace Kestrow::SDK::Services::OnlineSystem {

class IOnlineSystemMessaging;

/// What is done with a push message: nothing, when it isn't for this player or doesn't want to be seen; else it goes
/// into the inbox, or, if the player came by its notification, opens its gift and its campaign.
class OnlineSystemMessageAction : public KestrowLib::IOnlineSystemAction,
                                  public std::enable_shared_from_this<OnlineSystemMessageAction> {
public:
    OnlineSystemMessageAction(IOnlineSystemMessaging& owner, const Cloud::CloudMessage& message);

    bool HasCampaign() const { return message_->HasCampaign(); }
    /// Once. What can't be opened now waits in the inbox.
    void CallToAction(engine::Delegate<void(bool success)> onFinished = {});

    bool IsReady() override;
    bool CanProcess() override;
    void Process() override;
    void Ignore() override;

private:
    static engine::Task<> Act(std::shared_ptr<OnlineSystemMessageAction> action,
                              engine::Delegate<void(bool)> onFinished);
    void Log(const char* step) const;

    engine::Ref<IOnlineSystemMessaging> owner_;
    std::shared_ptr<OnlineSystemPushMessageHandle> message_;
    bool notificationOpened_;
    bool isCalled_ = false;
};

}  // namespace Kestrow::SDK::Services::OnlineSystem
