#include "client/features/community/friends/widget_friend_menu.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_private_chats.h"
#include "client/features/community/friends/daily_gifts.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/friends/friend_presence.h"
#include "client/features/community/friends/game_invitations.h"
#include "client/screens/content/texts/locales.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/ports/system_port.h"
#include "engine/render/screen.h"

namespace KestrowLib::UI::Friends {

void WidgetFriendMenu::Describe(engine::ClassBuilder<WidgetFriendMenu>& type) {
    using Self = WidgetFriendMenu;
    type.Base<Actor>()
        .Field("popOver", &Self::popOver_)
        .Field("layoutFriend", &Self::layoutFriend_)
        .Field("layoutConfirmMessage", &Self::layoutConfirmMessage_)
        .Field("writeButton", &Self::write_)
        .Field("joinButton", &Self::join_)
        .Field("giftButton", &Self::gift_)
        .Field("labelFavourite", &Self::labelFavourite_)
        .Field("labelJoin", &Self::labelJoin_)
        .Field("labelConfirmMessage", &Self::labelConfirmMessage_)
        .Operation("write", &Self::Write)
        .Operation("seeCard", &Self::SeeCard)
        .Operation("toggleFavourite", &Self::ToggleFavourite)
        .Operation("join", &Self::Join)
        .Operation("sendGift", &Self::SendGift)
        .Operation("askRemove", &Self::AskRemove)
        .Operation("askBlock", &Self::AskBlock)
        .Operation("confirm", &Self::Confirm)
        .Operation("cancel", &Self::Cancel);
}

void WidgetFriendMenu::ActiveFriendMenu(const FriendExtract& shown, engine::SceneObject& row,
                                        engine::SceneObject& button) {
    if (IsOpen()) return popOver_->Close();
    friend_ = shown;
    popOver_->Object().SetActive(true);
    const FriendPresence presence = PresenceOf(shown);
    write_->SetActive(IPrivateChats::HasCurrent());
    join_->SetActive(presence == FriendPresence::OtherGame ||
                     (presence == FriendPresence::OtherServer && GameInvitations::AreOfferedInLists()));
    gift_->SetActive(DailyGifts::Get().CanSendTo(shown.Id));
    labelJoin_->SetLabelText(presence == FriendPresence::OtherGame ? "Friends.Friend.JoinGame"
                                                                   : "PopupConfiguration.ChangeRoom");
    labelFavourite_->SetLabelText(shown.Favourite ? "Friends.Friend.Unfavourite" : "Friends.Friend.Favourite");
    ShowLayout(*layoutFriend_);
    popOver_->Open(row, button);
}

void WidgetFriendMenu::ShowLayout(Kestrow::SDK::UI::Layouts::GridLayoutGroup& layout) {
    auto& place = layout.Object().MakeTransform<engine::RectTransform>();
    const bool isLow = engine::Application::Current().Get<engine::Screen>().Aspect() > 1;
    const float step = layout.CellSize().x + layout.Spacing().x;
    place.SetSize({(isLow && &layout == layoutFriend_.Get() ? 2 * step : step) - layout.Spacing().x, 0});
    for (auto* const each : {layoutFriend_.Get(), layoutConfirmMessage_.Get()})
        each->Object().SetActive(each == &layout);
    layout.Rebuild();
    popOver_->ShowContent(place);
}

// What can be done

void WidgetFriendMenu::Leave() {
    popOver_->Close();
    OnLeft.InvokeSafe();
}

void WidgetFriendMenu::Write() {
    Leave();
    IPrivateChats::Current().StartPrivateChat(friend_.Id, DisplayNameOf(friend_));
}

void WidgetFriendMenu::SeeCard() {
    Leave();
    IGameClient::Current().RequestUserProfile(friend_.Id);
}

void WidgetFriendMenu::ToggleFavourite() {
    popOver_->Close();
    FriendListManager::Get().ChangeFriendFavourite(friend_.Id, !friend_.Favourite);
}

/// To the server of a friend, or to the page of the game that the friend plays.
void WidgetFriendMenu::Join() {
    Leave();
    if (PresenceOf(friend_) == FriendPresence::OtherServer)
        return IConnectionStateService::Current().MigrateHost(friend_.Server, {});
    std::string game = Locales::LocalizedGameNameKey(friend_.VideoGame);
    if (!friend_.GameName.empty() && game.starts_with("Locales.Games.")) game = friend_.GameName;  // not known here
    engine::SystemPort::Current().OpenUrl(ProjectSettings::GetGameHost() +
                                          RESTClient::MakePath("/home/game/{0}/redirect", {game}));
}

void WidgetFriendMenu::SendGift() {
    popOver_->Close();
    Give(friend_);
}

engine::Task<> WidgetFriendMenu::Give(FriendExtract receiver) {
    const std::string name = DisplayNameOf(receiver);
    std::vector<std::int64_t> friends{receiver.Id};
    using Delivery = DailyGifts::Delivery;
    const Delivery delivery = co_await DailyGifts::Get().PostSendGift(std::move(friends));
    const ILocales& texts = ILocales::Current();
    IToasts& toasts = IToasts::Current();
    if (delivery == Delivery::Arrived) co_return toasts.FireInfoToast(name, texts.Get("Friends.Gift.Sent"));
    if (delivery == Delivery::Refused) co_return toasts.FireErrorToast(name, texts.Get("Friends.Gift.NotToday"));
    toasts.SayWhatBecameOfIt(delivery == Delivery::Lost ? std::optional(false) : std::nullopt);
}

void WidgetFriendMenu::Ask(Question question) {
    question_ = question;
    labelConfirmMessage_->SetLabelText(
        question == Question::Remove ? "Friends.Friend.AskRemove" : "Friends.Friend.AskBlock",
        {DisplayNameOf(friend_)});
    ShowLayout(*layoutConfirmMessage_);
}

void WidgetFriendMenu::Confirm() {
    popOver_->Close();
    if (question_ == Question::Remove)
        FriendListManager::Get().DeleteFriend(friend_.Id);
    else
        FriendListManager::Get().HandleBlockFriend(friend_.Id, true);
}

}  // namespace KestrowLib::UI::Friends
