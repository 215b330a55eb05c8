#include "client/features/community/panel/friends_notification_element.h"

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_locales.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib::UI::Friends {
namespace {

std::string KeyOf(FriendsNotificationType type, const char* what = "") {
    static constexpr const char* Names[] = {"Received", "Sent", "Blocked"};
    return std::string("Friends.Requests.") + Names[int(type)] + what;
}

}  // namespace

void FriendsNotificationSection::Describe(engine::ClassBuilder<FriendsNotificationSection>& type) {
    type.Base<ScrollViewItem>()
        .Field("headerLabel", &FriendsNotificationSection::headerLabel_)
        .Field("countLabel", &FriendsNotificationSection::countLabel_);
}

void FriendsNotificationSection::Show(FriendsNotificationType type, std::size_t count) {
    headerLabel_->SetLabelText(KeyOf(type));
    countLabel_->SetText(std::to_string(count));
}

void FriendsNotificationElement::Describe(engine::ClassBuilder<FriendsNotificationElement>& type) {
    using Self = FriendsNotificationElement;
    type.Base<ScrollViewItem>()
        .Field("avatar", &Self::avatar_)
        .Field("labelRealName", &Self::labelRealName_)
        .Field("labelDate", &Self::labelDate_)
        .Field("buttonAccept", &Self::buttonAccept_)
        .Field("buttonReject", &Self::buttonReject_)
        .Field("buttonBlock", &Self::buttonBlock_)
        .Field("buttonUnblock", &Self::buttonUnblock_)
        .Operation("accept", &Self::Accept)
        .Operation("reject", &Self::Reject)
        .Operation("block", &Self::Block);
}

void FriendsNotificationElement::Show(FriendsNotificationType type, const UserNotifcation& shown) {
    const bool isBlocked = type == FriendsNotificationType::Blocked;
    const bool isReceived = type == FriendsNotificationType::Received;
    const ILocales& texts = ILocales::Current();
    type_ = type;
    owner_.Set(shown.Id);
    avatar_->Show(shown.Id);
    labelRealName_->SetText(shown.Nickname.empty() ? texts.Get("Generic.Player") : shown.Nickname);
    const std::int64_t time = TimeUtils::GetOffsetedTimeSpanInMiliSeconds(shown.LastUpdate);
    const auto date = TimeUtils::GetLocalDateTime(TimeUtils::DateTimeFromUnixTimestampMilliseconds(time));
    labelDate_->SetText(isBlocked              ? texts.Get(KeyOf(type, "Subtitle"))
                        : shown.LastUpdate < 0 ? ""
                                               : texts.Get(KeyOf(type, "Date"), {texts.CI().Format(date, "d")}));
    buttonAccept_->SetActive(isReceived);
    buttonReject_->SetActive(!isBlocked);
    buttonBlock_->SetActive(isReceived);
    buttonUnblock_->SetActive(isBlocked);
}

void FriendsNotificationElement::Accept() {
    if (owner_.IsMeant()) FriendListManager::Get().HandleFriendRequest(owner_.Account(), true);
}

void FriendsNotificationElement::Reject() {
    if (!owner_.IsMeant()) return;
    if (type_ == FriendsNotificationType::Sent)
        FriendListManager::Get().DeleteFriendRequest(owner_.Account());
    else
        FriendListManager::Get().HandleFriendRequest(owner_.Account(), false);
}

void FriendsNotificationElement::Block() {
    if (owner_.IsMeant())
        FriendListManager::Get().HandleBlockFriend(owner_.Account(), type_ != FriendsNotificationType::Blocked);
}

}  // namespace KestrowLib::UI::Friends
