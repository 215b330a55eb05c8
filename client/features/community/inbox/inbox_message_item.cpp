#include "client/features/community/inbox/inbox_message_item.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_locales.h"

namespace KestrowLib::Settings {
namespace {

/// The only kind of messages so far. The device's file can name no other class.
constexpr const char* PushMessage = "Kestrow.SDK.Services.OnlineSystem.OnlineSystemPushMessageHandle";

std::string Localize(const std::string& given, const char* otherwise) {
    const std::string text = given.empty() ? otherwise : given;
    const ILocales& locales = ILocales::Current();
    return locales.HasKey(text) ? locales.Get(text) : text;
}

}  // namespace

InboxMessageItem::InboxMessageItem(std::shared_ptr<MessageHandle> handle)
    : handleClass_(PushMessage), id_(handle->Id), data_(handle->Data), handle_(std::move(handle)) {}

void InboxMessageItem::Describe(ClassBuilder<InboxMessageItem>& type) {
    type.Field("handleClass", &InboxMessageItem::handleClass_)
        .Field("id", &InboxMessageItem::id_)
        .Field("data", &InboxMessageItem::data_);
}

void InboxMessageItem::FromHash(const engine::Table& hash, bool dataOnly) {
    Record::FromHash(hash, dataOnly);
    handle_ = handleClass_ == PushMessage && !id_.empty() ? std::make_shared<MessageHandle>(id_, data_) : nullptr;
    if (!handle_) KWLog::F(CommonLogCategories::Core)("Failed to load inbox item due to invalid handler");
}

std::string InboxMessageItem::HashKey() const { return id_ + "-push"; }

/// A letter without a title is news all the same; one without a text has none.
std::string InboxMessageItem::LocaleTitle() const { return Localize(handle_->Title, "Toast.PushTitle"); }
std::string InboxMessageItem::LocaleBody() const { return Localize(handle_->Body, ""); }

std::string InboxMessageItem::LocaleCaption() const {
    const std::string& caption = handle_->Caption;
    return Localize(caption.empty() ? handle_->HasGift() ? "inbox.collect" : "inbox.view" : caption, "");
}

std::string InboxMessageItem::LocaleIcon() const {
    if (!handle_->Icon.empty()) return handle_->Icon;
    return handle_->HasGift() ? "gift" : "push_default";
}

}  // namespace KestrowLib::Settings
