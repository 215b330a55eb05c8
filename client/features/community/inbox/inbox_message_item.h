#pragma once

#include <memory>
#include <string>

#include "client/base/core/serialization/hashable.h"
#include "client/features/online/push/push_message.h"

namespace KestrowLib::Settings {

/// A message in the inbox: what is kept of it on the device, and what the player reads.
class InboxMessageItem : public Kestrow::SDK::Serialization::Record<InboxMessageItem> {
public:
    using MessageHandle = Kestrow::SDK::Services::OnlineSystem::OnlineSystemPushMessageHandle;

    InboxMessageItem() = default;
    explicit InboxMessageItem(std::shared_ptr<MessageHandle> handle);
    static void Describe(ClassBuilder<InboxMessageItem>& type);

    /// None after reading a message of a kind that there isn't any more.
    const std::shared_ptr<MessageHandle>& Handle() const { return handle_; }
    const std::string& Id() const { return id_; }
    /// The letter's place in the inbox.
    std::string HashKey() const;

    // Each a text of the string tables, when there is one under what the message says.
    std::string LocaleTitle() const;
    std::string LocaleBody() const;
    /// On its button.
    std::string LocaleCaption() const;
    /// The name of its picture.
    std::string LocaleIcon() const;

    void FromHash(const engine::Table& hash, bool dataOnly = false) override;

private:
    std::string handleClass_, id_;
    engine::Table data_;
    std::shared_ptr<MessageHandle> handle_;
};

}  // namespace KestrowLib::Settings
