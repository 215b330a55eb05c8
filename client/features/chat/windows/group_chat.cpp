#include "client/features/chat/windows/group_chat.h"

#include <algorithm>

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/features/game_client/game_client.h"
#include "engine/culture/collation.h"

namespace KestrowLib {
namespace {

constexpr const char* UserListDisabled = "chat.disable.userlist";

}  // namespace

void GroupChatWidgetManager::Describe(engine::ClassBuilder<GroupChatWidgetManager>& type) {
    type.Base<ChatWidgetManager>()
        .Inject(&GroupChatWidgetManager::server_)
        .Inject(&GroupChatWidgetManager::features_)
        .Field("userList", &GroupChatWidgetManager::userList_)
        .Field("nobodyHere", &GroupChatWidgetManager::nobodyHere_)
        .Field("roomName", &GroupChatWidgetManager::roomName_)
        .Field("peopleCount", &GroupChatWidgetManager::peopleCount_);
}

void GroupChatWidgetManager::OnAwake() {
    ChatWidgetManager::OnAwake();
    SetAnalyticsEvent(std::make_shared<Analytics::PublicChatUIAnalyticsEvent>());
    ChatMessageManager::Current().OnPlayerForgotten.AddListener<&GroupChatWidgetManager::OnPlayerForgotten>(this);
    if (usersButton_ && features_->IsEnabled(UserListDisabled)) {
        usersButton_->Object().SetActive(false);
        usersButton_ = nullptr;
    }
    if (usersButton_) usersButton_->OnTouched += Button::Callback(*this, [this](Button&) { ShowPeople(); });
    UpdateUIState(ChatUIState::Hidden);
}

void GroupChatWidgetManager::OnStart() {
    ChatWidgetManager::OnStart();
    SetData(PublicTalk::Current().HereAndNow());
    if (userList_) userList_->SetData(userListProvider_);
    if (roomName_) roomName_->SetLabelText(ChatSettings::CurrentRoomPreset().roomName);
    ShowPeople();
    for (const char* const event : {"userEnterRoom", "userExitRoom"})
        server_->SubscribeToServerEvent(*this, event,
                                        ServerCommandHandler::Of<&GroupChatWidgetManager::OnPeopleChanged>(this));
    if (const std::string draft = PublicTalk::Current().Draft; !draft.empty()) SetDraft(draft);
}

void GroupChatWidgetManager::OnDie() {
    PublicTalk::Current().Draft = Draft();
    ChatWidgetManager::OnDie();
}

void GroupChatWidgetManager::OnPlayerForgotten() {
    SetDraft("");
    FullHideChat();
}

std::span<const ChatWidgetManager::ButtonRule> GroupChatWidgetManager::ButtonRules() const {
    using Self = GroupChatWidgetManager;
    static constexpr ButtonRule Rules[] = {{&Self::chatShowButton_, true, false, false},
                                           {&Self::chatHideButton_, false, true, false},
                                           {&Self::chatHideKeyboardButton_, false, false, true},
                                           {&Self::chatSendButton_, false, false, true},
                                           {&Self::usersButton_, true, true, false},
                                           {&Self::stickersButton_, false, true, true},
                                           {&Self::settingsButton_, false, true, false},
                                           {&Self::instantMessagesButton_, true, true, false}};
    return Rules;
}

bool GroupChatWidgetManager::ShouldShowMessage(const ChatMessageItem& item) const {
    return item.ChatMessageItemData().ReceiverId == 0 && IChatService::Current().IsChatEnabled();
}

void GroupChatWidgetManager::OnStateChanged(ChatUIState) {
    if (State() == ChatUIState::Hidden) return OnChatToggled.InvokeSafe(false);
    if (State() != ChatUIState::ShowingConversations) return;
    ShowPeople();
    OnChatToggled.InvokeSafe(true);
    UpdateOldNotificationsSystem(0);
    ICampaigns::Current().KnockDecisionPoint("OPEN_CHAT");
}

GenericUserListProvider::Items GroupChatWidgetManager::PeopleHere() const {
    GenericUserListProvider::Items people;
    const auto room = server_->GetLastJoinedRoom();
    const GameClient* const client = GameClient::Get();
    if (!room || !client) return people;
    const auto& friends = client->Player().Friends;
    for (const auto& [id, user] : room->users) {
        if (!user || user->isItMe) continue;
        const auto person = people.emplace_back(std::make_shared<ChatUserItem>());
        person->Id = server_->GetKestrowId(user);
        person->NickName = user->name;
        person->IsFriend =
            std::ranges::any_of(friends, [&](const Friend& each) { return each.KestrowId == person->Id; });
    }
    std::ranges::sort(people, [](const auto& a, const auto& b) {
        return a->IsFriend != b->IsFriend ? a->IsFriend : engine::CompareWords(a->NickName, b->NickName) < 0;
    });
    return people;
}

void GroupChatWidgetManager::ShowPeople() {
    auto people = PeopleHere();
    const std::int32_t count = std::int32_t(people.size()) + 1;
    if (peopleCount_) peopleCount_->SetLabelText(count == 1 ? "Chat.OnlyYou" : "Chat.PeopleHere", {count});
    if (nobodyHere_) nobodyHere_->SetActive(people.empty());
    userListProvider_->Clear();
    userListProvider_->AddRange(std::move(people));
    userListProvider_->NotifyChanged();
}

}  // namespace KestrowLib
