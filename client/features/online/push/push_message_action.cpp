#include "client/features/online/push/push_message_action.h"

#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/features/online/online_system_logger.h"
#include "client/features/online/push/push_messaging.h"
#include "client/shell/travel/scene_loader_service.h"

namespace Kestrow::SDK::Services::OnlineSystem {
namespace {

const KestrowLib::Core::ScenesLogic::IScene* SceneThatIsOn() {
    return KestrowLib::IOC::ActiveContainer::Resolve<Scenes::ISceneLoaderService>()->GetCurrentScene();
}

}  // namespace

OnlineSystemMessageAction::OnlineSystemMessageAction(IOnlineSystemMessaging& owner, const Cloud::CloudMessage& message)
    : owner_(&owner),
      message_(std::make_shared<OnlineSystemPushMessageHandle>(message.Id, message.Data)),
      notificationOpened_(message.NotificationOpened) {}

void OnlineSystemMessageAction::Log(const char* step) const {
    OnlineSystemLogger::Messaging().Info()("Push '{0}' with id '{1}'", step, message_->Id);
}

/// Whom it is for can only be told once somebody plays.
bool OnlineSystemMessageAction::IsReady() {
    const auto* scene = SceneThatIsOn();
    return message_->IdUser == 0 || (scene && (scene->IsLobby() || scene->IsGame()));
}

bool OnlineSystemMessageAction::CanProcess() {
    const bool isSeen = notificationOpened_ || message_->ShowOnOpen;
    const char* const why = message_->IdUser == 0      ? "the IdUser is 0"
                            : !isSeen                  ? "ShowOnOpen is false"
                            : !message_->IsForPlayer() ? "it is for somebody else"
                                                       : nullptr;
    if (why) OnlineSystemLogger::Messaging().Info()("Push can not be processed because {0}", why);
    return !why;
}

void OnlineSystemMessageAction::Ignore() {
    Log("IGNORED");
    message_->Count(OnlineMessageStat::IGNORED);
}

void OnlineSystemMessageAction::Process() {
    Log("PROCESSED");
    message_->Count(OnlineMessageStat::PROCESSED);
    if (message_->IsExpired()) {
        Log("EXPIRED");
        return message_->Count(OnlineMessageStat::EXPIRED);
    }
    if (!notificationOpened_) {
        Log("TO_NOTIFICATION_CENTER");
        return IInbox::Current().AddInboxMessage(message_);
    }
    const auto* scene = SceneThatIsOn();
    if (owner_ && !owner_->GameLoaded() && !(scene && scene->IsGame())) {
        Log("PENDING");
        return owner_->SetPendingAction(shared_from_this());
    }
    KestrowLib::ICampaigns::Current().HTML5CampaignFailed();
    CallToAction();
}

void OnlineSystemMessageAction::CallToAction(engine::Delegate<void(bool success)> onFinished) {
    if (std::exchange(isCalled_, true)) return;
    Log("CTA");
    Act(shared_from_this(), std::move(onFinished));
}

engine::Task<> OnlineSystemMessageAction::Act(std::shared_ptr<OnlineSystemMessageAction> action,
                                              engine::Delegate<void(bool)> onFinished) {
    const MessageOutcome outcome = co_await action->message_->CallToAction();
    const bool isDone = outcome.isDone;
    if (!isDone) IInbox::Current().AddInboxMessage(action->message_);
    if (action->owner_ && action->owner_->PendingAction() == action) action->owner_->SetPendingAction(nullptr);
    Extensions::SafeInvoke(onFinished, isDone);
}

}  // namespace Kestrow::SDK::Services::OnlineSystem
