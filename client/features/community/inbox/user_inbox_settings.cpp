#include "client/features/community/inbox/user_inbox_settings.h"

#include <algorithm>
#include <map>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/doors.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/app/application.h"

namespace KestrowLib::Settings {
namespace {

using Kestrow::SDK::Services::OnlineSystem::MessageOutcome;

constexpr const char* MessagesProperty = "messages";
constexpr float NewsSeconds = 5;
/// Of letters that are opened together, for each outcome: notices of hundreds would lie over the lobby for minutes.
constexpr int MostNotices = 3;

struct LastMail {
    double saidUntil = 0;
};

/// Several letters that come together are told of once. In a match the player has other things to do.
void AnnounceMail() {
    if (ICurrentScene::Current().IsGame() || IPopups::Current().IsOpen("PopupInbox")) return;
    const double now = engine::Application::Current().Clock().RealTime();
    auto& last = engine::Application::Current().Get<LastMail>();
    if (now < last.saidUntil) return;
    last.saidUntil = now + 3;
    const ILocales& locales = ILocales::Current();
    IToasts::Current().AddNews(locales.Get("Toast.PushTitle"), locales.Get("Toast.PushMessage"), NewsSeconds);
}

/// Whatever goes wrong with one message keeps that one alone.
engine::Task<MessageOutcome> Act(std::shared_ptr<InboxMessageItem> message) {
    try {
        co_return co_await message->Handle()->CallToAction();
    } catch (...) {
        KWLog::F(CommonLogCategories::Inbox, std::current_exception())("The message {0} can't be opened",
                                                                       message->Id());
    }
    co_return MessageOutcome{.isDone = false, .isOver = false};
}

void Tell(const InboxMessageItem& message, const MessageOutcome& outcome, std::map<std::string, int>& told) {
    if (outcome.isDone && !message.Handle()->HasGift()) return;
    const std::string problem = outcome.problem.empty() ? "Inbox.TryAgain" : outcome.problem;
    const std::string text = ILocales::Current().Get(outcome.isDone ? "Inbox.Collected" : problem);
    if (++told[text] > MostNotices) return;
    if (outcome.isDone)
        IToasts::Current().FireInfoToast(message.LocaleTitle(), text);
    else
        IToasts::Current().FireErrorToast(message.LocaleTitle(), text);
}

}  // namespace

void UserInboxSettings::Describe(ClassBuilder<UserInboxSettings>& type) {
    type.With(NameAttribute("inbox")).With(SettingAttribute()).Field(MessagesProperty, &UserInboxSettings::messages_);
}

ISettingsGroup& UserInboxSettings::Initialize(ISettingsDefinition& definition) {
    if (!IInbox::HasCurrent()) IInbox::SetCurrent(this);
    ConnectionEvents::OnLoginComplete.AddListener<&UserInboxSettings::ShowBadge>(this);
    return SettingsGroup::Initialize(definition);
}

void UserInboxSettings::Deserialize(const engine::Table& hash) {
    SettingsGroup::Deserialize(hash);
    items_.clear();
    for (const auto& [key, stored] : messages_) {
        const auto item = std::make_shared<InboxMessageItem>();
        if (const auto* const table = stored.If<engine::Table>()) item->FromHash(*table, true);
        if (item->Handle()) items_.push_back(item);
    }
}

InboxMessages UserInboxSettings::Messages() {
    InboxMessages messages = SettingsGroup::Current().items_;
    std::erase_if(messages, [](const auto& message) { return !message->Handle()->IsForPlayer(); });
    return messages;
}

void UserInboxSettings::AddInboxMessage(std::shared_ptr<InboxMessageItem::MessageHandle> message) {
    if (message->Id.empty()) return KWLog::E(CommonLogCategories::Core)("Can not add inbox messages with invalid Id");
    const auto item = std::make_shared<InboxMessageItem>(std::move(message));
    if (messages_.Contains(item->HashKey())) return;
    items_.push_back(item);
    Store();
    NotifyPropertyChanged(MessagesProperty);
    ShowBadge();
    AnnounceMail();
}

void UserInboxSettings::Remove(const InboxMessageItem& message) {
    std::erase_if(items_, [&](const auto& item) { return item->HashKey() == message.HashKey(); });
    Store();
}

void UserInboxSettings::Store() {
    messages_.Clear();
    for (const auto& item : items_) messages_.Set(item->HashKey(), item->ToHash(true));
    SetIsDirty(true);
    StoreAtOnce();
}

void UserInboxSettings::ShowBadge() { Doors::Current().SetBadge("post", int(Messages().size())); }

// Acting on them

bool UserInboxSettings::IsUnderWay(const InboxMessageItem& message) const {
    return std::ranges::any_of(processQueue_,
                               [&](const auto& queued) { return queued->HashKey() == message.HashKey(); });
}

void UserInboxSettings::CallToAction(const InboxMessages& messages) {
    const bool isIdle = processQueue_.empty();
    for (const auto& message : messages)
        if (!IsUnderWay(*message)) processQueue_.push_back(message);
    if (isIdle && !processQueue_.empty()) ProcessQueuedMessages();
}

void UserInboxSettings::BulkCallToAction(const std::function<bool(const InboxMessageItem&)>& filter,
                                         engine::Delegate<void()> onFinished) {
    InboxMessages messages = Messages();
    if (filter) std::erase_if(messages, [&filter](const auto& message) { return !filter(*message); });
    if (messages.empty()) return;
    if (onFinished) onBulkActionFinished_.push_back(std::move(onFinished));
    CallToAction(messages);
}

engine::Task<> UserInboxSettings::ProcessQueuedMessages() {
    const engine::Ref<UserInboxSettings> self = this;
    std::map<std::string, int> told;
    while (!processQueue_.empty()) {
        const std::shared_ptr<InboxMessageItem> message = processQueue_.front();
        if (!message->Handle()->IsForPlayer()) {  // who was logged in when its turn was far
            processQueue_.pop_front();
            continue;
        }
        const MessageOutcome outcome = co_await Act(message);
        if (!self) co_return;
        if (outcome.isOver) Remove(*message);
        if (message->Handle()->IsForPlayer()) Tell(*message, outcome, told);
        processQueue_.pop_front();
    }
    NotifyPropertyChanged(MessagesProperty);
    ShowBadge();
    for (const auto& onFinished : std::exchange(onBulkActionFinished_, {}))
        Kestrow::SDK::Extensions::SafeInvoke(onFinished);
}

}  // namespace KestrowLib::Settings
