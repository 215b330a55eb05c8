#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "client/features/community/inbox/inbox_message_item.h"
#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

using InboxMessages = std::vector<std::shared_ptr<InboxMessageItem>>;

struct UserInboxSettingsChangedEvent : BaseSettingsChangedEvent<class UserInboxSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// The messages that came while the player did something else. They wait on this device until the player acts on them;
/// those for another account wait until that one is back. A message goes when it has nothing more to give: its gift is
/// opened once, by the backend's word, also when the game ends between the tap and the answer.
///   UserInboxSettings::Instance()->BulkCallToAction();
class UserInboxSettings : public SettingsGroup<UserInboxSettings, UserInboxSettingsChangedEvent>,
                          public Kestrow::SDK::Services::OnlineSystem::IInbox {
public:
    static void Describe(ClassBuilder<UserInboxSettings>& type);

    /// The letters of the present player, the oldest first.
    static InboxMessages Messages();

    void AddInboxMessage(std::shared_ptr<InboxMessageItem::MessageHandle> message) override;

    /// Acts on them, one after the other, and tells of all changes together. Those that wait for their turn already are
    /// left out.
    void CallToAction(const InboxMessages& messages);
    /// On all letters of the player, or on those that the filter wants. Says when nothing is left to do; never, when
    /// there was no such letter.
    void BulkCallToAction(const std::function<bool(const InboxMessageItem&)>& filter = {},
                          engine::Delegate<void()> onFinished = {});
    bool IsUnderWay(const InboxMessageItem& message) const;

    ISettingsGroup& Initialize(ISettingsDefinition& definition) override;
    void Deserialize(const engine::Table& hash) override;

private:
    engine::Task<> ProcessQueuedMessages();
    void Remove(const InboxMessageItem& message);
    /// On the device before anything else happens.
    void Store();
    void ShowBadge();

    engine::Table messages_;  ///< as they are stored, by their keys
    InboxMessages items_;
    std::deque<std::shared_ptr<InboxMessageItem>> processQueue_;
    std::vector<engine::Delegate<void()>> onBulkActionFinished_;
};

}  // namespace KestrowLib::Settings
