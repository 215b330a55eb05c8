#include "client/features/chat/older_box/instant_chat_messages.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/node/sorting_layer.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/shell/neighbours/i_friends.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

/// From one phrase to the next: none of its parts lies between those of another one.
constexpr int SortingOrderIncrement = 5;
constexpr float LongestWaitForFace = 10;  ///< seconds; downloads are tried for much longer

}  // namespace

// One of them

void InstantChatMessageWidget::Describe(engine::ClassBuilder<InstantChatMessageWidget>& type) {
    using Self = InstantChatMessageWidget;
    type.Base<Node>()
        .Field("messageEmoji", &Self::messageEmoji_)
        .Field("messageBubble", &Self::messageBubble_)
        .Field("labelMessage", &Self::labelMessage_)
        .Field("userAvatar", &Self::userAvatar_)
        .Field("avatar", &Self::avatar_)
        .Field("message", &Self::message_);
}

void InstantChatMessageWidget::OnRequested() {
    for (const auto& part : {avatar_, message_}) part->Transform().SetLocalPosition(part->Initial().InitialPosition);
    message_->SetOpacity(1);
    message_->DisableNode();
}

void InstantChatMessageWidget::OnReturned() {
    for (Node* const part : {static_cast<Node*>(this), avatar_.Get(), message_.Get()})
        if (part) part->StopAllActions();
}

void InstantChatMessageWidget::Init(std::int64_t sender, const Settings::InstantChatItem& item,
                                    const InstantChatFlight& flight,
                                    engine::Delegate<void(InstantChatMessageWidget&)> onEnd) {
    onEnd_ = std::move(onEnd);
    messageEmoji_->Object().SetActive(item.IsEmoji);
    messageBubble_->SetActive(!item.IsEmoji);
    if (!item.Path.empty()) messageEmoji_->SetSprite(item.Path);
    if (!item.IsEmoji) labelMessage_->SetText(ILocales::Current().Get(item.Text));
    flies_ = false;
    const auto fly = [this, flight] {
        if (!std::exchange(flies_, true)) LaunchAnim(flight);
    };
    userAvatar_->SetAvatarSprite(sender, AvatarType::MediumAvatar, {*this, [fly](bool) { fly(); }});
    if (!flies_)
        RunAction(NodeActionSequence::Create(
            {NodeActionDelay::Create(LongestWaitForFace), NodeActionInvoke::Create({*this, fly})}));
}

void InstantChatMessageWidget::LaunchAnim(const InstantChatFlight& flight) {
    const auto show = [this, flight] { ShowMessage(flight); };
    const auto leave = [this, flight] {
        avatar_->RunAction(NodeActionMoveTo::Create(flight.hideAvatar, flight.removeAvatar, true));
    };
    RunAction(NodeActionSequence::Create(
        {NodeActionMoveTo::Create(flight.showAvatar, flight.release, true), NodeActionInvoke::Create({*this, show}),
         NodeActionDelay::Create(flight.avatarStay), NodeActionInvoke::Create({*this, leave})}));
}

void InstantChatMessageWidget::ShowMessage(const InstantChatFlight& flight) {
    message_->Object().SetActive(true);
    const auto fade = NodeActionSequence::Create(
        {NodeActionDelay::Create(flight.message - flight.fadeOut), NodeActionFadeOut::Create(flight.fadeOut)});
    const auto rise =
        NodeActionMoveTo::Create(flight.message, flight.end, true, std::make_shared<Interpolator::ExpIn>(2.f, 3.f));
    message_->RunAction(
        NodeActionParallel::Create({fade, rise})->OnFinish({*this, [this](NodeAction&) { onEnd_(*this); }}));
}

// All of them

void InstantChatMessageManager::Describe(engine::ClassBuilder<InstantChatMessageManager>& type) {
    using Self = InstantChatMessageManager;
    type.Base<Node>()
        .Field("messageTemplate", &Self::messageTemplate_)
        .Field("positionICMessageLaunch", &Self::launch_)
        .Field("positionICMessageReleaseMessage", &Self::release_)
        .Field("positionICMessageRemoveAvatar", &Self::removeAvatar_)
        .Field("positionICMessageRemove", &Self::remove_)
        .Field("durationAnimShowAvatar", &Self::durationAnimShowAvatar_)
        .Field("durationAnimAvatarStay", &Self::durationAnimAvatarStay_)
        .Field("durationAnimHideAvatar", &Self::durationAnimHideAvatar_)
        .Field("durationAnimMessage", &Self::durationAnimMessage_)
        .Field("durationFadeOutMessage", &Self::durationFadeOutMessage_);
}

void InstantChatMessageManager::OnAwake() {
    Node::OnAwake();
    pool_ = SceneObjectPool::Instance()->InitPool(messageTemplate_.get(), {5, 0, PoolBehaviorType::AutoGrow});
}

void InstantChatMessageManager::RegisterServerCommands() {
    Node::RegisterServerCommands();
    SubscribeToServerExtension("lobby.message",
                               ServerExtensionHandler::Of<&InstantChatMessageManager::OnMessage>(this));
}

/// The house sends some without a sender.
void InstantChatMessageManager::OnMessage(const engine::GameServerObject& message) {
    using Settings::InstantChatServerSettings;
    const engine::GameServerArray parts = Read::GetArray(message, "d", nullptr);
    const std::string text = parts ? Read::GetString(parts, 0, "") : "";
    const auto* const phrase =
        InstantChatServerSettings::IsItem(text) ? InstantChatServerSettings::Current().Find(text) : nullptr;
    if (!phrase) return;
    const engine::GameServerArray sender = Read::GetArray(parts, 4, nullptr);
    const std::int64_t account = sender ? Read::GetLong(sender, 6, 0) : 0;
    if (!IFriends::Current().IsBlocked(account)) CreateNewMessage(account, *phrase);
}

void InstantChatMessageManager::CreateNewMessage(std::int64_t sender, const Settings::InstantChatItem& phrase) {
    engine::SceneObject* const object = pool_ ? pool_->Request(Object(), launch_->Position(), false) : nullptr;
    if (!object) return;
    object->SetActive(true);
    Ground::Adopt(*object);
    const InstantChatFlight flight{.release = release_->Position().Xy(),
                                   .removeAvatar = removeAvatar_->Position().Xy(),
                                   .end = remove_->Position().Xy(),
                                   .showAvatar = durationAnimShowAvatar_,
                                   .avatarStay = durationAnimAvatarStay_,
                                   .hideAvatar = durationAnimHideAvatar_,
                                   .message = durationAnimMessage_,
                                   .fadeOut = durationFadeOutMessage_};
    auto& message = *object->Get<InstantChatMessageWidget>();
    Extensions::MiscExt::IncSortingOrderRecursively(*object, SortingOrderIncrement * int(flying_.size()));
    flying_.emplace_back(&message);
    message.Init(
        sender, phrase, flight,
        engine::Delegate<void(InstantChatMessageWidget&)>::Of<&InstantChatMessageManager::OnMessageDied>(this));
}

/// Those in front of it come closer.
void InstantChatMessageManager::OnMessageDied(InstantChatMessageWidget& message) {
    const auto ended = std::ranges::find(flying_, &message);
    const int behind = int(ended - flying_.begin());
    Extensions::MiscExt::IncSortingOrderRecursively(message.Object(), -SortingOrderIncrement * behind);
    for (auto later = std::next(ended); later != flying_.end(); ++later)
        Extensions::MiscExt::IncSortingOrderRecursively((*later)->Object(), -SortingOrderIncrement);
    flying_.erase(ended);
    pool_->Return(&message.Object());
}

}  // namespace KestrowLib
