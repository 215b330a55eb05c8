#include "client/features/community/invitations/popup_invite_friends.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/community/invitations/invite_all_friends.h"
#include "client/features/game_client/game_client.h"

using KestrowLib::CommonLogCategories;
using KestrowLib::FacebookController;
using KestrowLib::FacebookFriend;
using KestrowLib::KWLog;

namespace {

/// Goes on without the window in which it was begun. Only those count whose group went out: presents are given for
/// them.
engine::Task<> Invite(std::vector<std::string> chosen) {
    int sent = 0;
    const auto batches = KestrowLib::InviteAllFriends::Group(chosen);
    for (const std::vector<std::string>& batch : batches) {
        const bool isSent = co_await KestrowLib::InviteAllFriends::Send(batch);
        if (isSent) sent += int(batch.size());
    }
    if (sent > 0) {
        KWLog::L(CommonLogCategories::Friends)("????? OnInviteSuccess id {0}, send to {1}", "", sent);
        KestrowLib::GameClient::Get()->OnFriendsInvited.InvokeSafe(sent);
    } else {
        KWLog::L(CommonLogCategories::Friends)("????? OnInviteFailure");
    }
}

}  // namespace

namespace KestrowLib {

void FacebookFriend::UpdateObject(const ServerObject& source) {
    id = source.GetString("id");
    name = source.GetString("name");
    urlImage = source.GetObject("picture").GetObject("data").GetString("url");
}

void InviteCornerButton::OnAwake() {
    CornerMenuButton::OnAwake();
    OnTouched += Callback(*this, [](Button&) { PopupInviteFriends::Open(); });
}

void InviteFriendsFriendWidget::Describe(engine::ClassBuilder<InviteFriendsFriendWidget>& type) {
    type.Base<Actor>()
        .Field("labelName", &InviteFriendsFriendWidget::labelName_)
        .Field("avatar", &InviteFriendsFriendWidget::avatar_)
        .Field("checkBoxSelect", &InviteFriendsFriendWidget::checkBoxSelect_)
        .Field("button", &InviteFriendsFriendWidget::button_);
}

void InviteFriendsFriendWidget::OnAwake() {
    Actor::OnAwake();
    button_->OnClick.AddListener({*this, [this] { onTouched_(); }});
}

void InviteFriendsFriendWidget::Init(const FacebookFriend& shown, std::function<void()> onTouched) {
    onTouched_ = std::move(onTouched);
    labelName_->SetText(shown.name);
    checkBoxSelect_->SetActive(shown.selected);
    avatar_->SwitchTo(shown.urlImage);
}

void InviteFriendsList::ShowCell(engine::SceneObject& cell, int index) {
    const auto touch = [this, index] {
        friends[std::size_t(index)].selected = !friends[std::size_t(index)].selected;
        onChanged();
    };
    cell.Get<InviteFriendsFriendWidget>()->Init(friends[std::size_t(index)], touch);
}

}  // namespace KestrowLib

void PopupInviteFriends::Describe(engine::ClassBuilder<PopupInviteFriends>& type) {
    using Self = PopupInviteFriends;
    type.Base<BaseUIView>()
        .Field("listFriends", &Self::listFriends_)
        .Field("labelFacebook", &Self::labelFacebook_)
        .Field("labelInvite", &Self::labelInvite_)
        .Field("labelPlaying", &Self::labelPlaying_)
        .Field("buttonClose", &Self::buttonClose_)
        .Field("buttonInvite", &Self::buttonInvite_)
        .Field("buttonSelectAll", &Self::buttonSelectAll_)
        .Field("checkBoxSelectAll", &Self::checkBoxSelectAll_);
}

void PopupInviteFriends::Open() {
    const auto open = [] { KestrowLib::IPopups::Current().Open({.popup = "PopupInviteFriends", .unique = true}); };
    FacebookController::Current().EnsureLoggedIn(FacebookController::OnDone::Free(open), "facebook.loginreminder",
                                                 "PopupSystem.FacebookLoginReminder");
}

engine::Task<> PopupInviteFriends::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    buttonClose_->OnClick.AddListener({*this, [this] { Cancel(); }});
    buttonSelectAll_->OnClick.AddListener<&PopupInviteFriends::CheckAll>(this);
    buttonInvite_->OnClick.AddListener({*this, [this] { InviteFriends(); }});
    listFriends_->onChanged = [this] { ShowChoice(); };
    ShowChoice();
    RequestFriends();
    return BaseUIView::Initialize(parameters);
}

// Whom there is to invite

void PopupInviteFriends::RequestFriends() {
    Say("PopupInviteFriends.LoadingFriends");
    const auto onFriends = [this](const KestrowLib::SocialResult& result) {
        const auto people = KestrowLib::ServerObject::FromJson(result.RawResult).GetCollection("data");
        if (!result.Error.empty() || !people) return Say("PopupInviteFriends.LoadingFriendsError");
        people.Read(listFriends_->friends);
        for (FacebookFriend& each : listFriends_->friends) each.selected = true;
        listFriends_->friends.empty() ? Say("PopupInviteFriends.NoInvitableFriends")
                                      : labelFacebook_->Object().SetActive(false);
        ShowChoice();
    };
    FacebookController::Current().ListInvitableFriends(
        {*this, onFriends}, {*this, [this] { Say("PopupInviteFriends.FailedToLoadFriends"); }});
}

void PopupInviteFriends::Say(const char* key) {
    labelFacebook_->Object().SetActive(true);
    labelFacebook_->SetLabelText(key);
}

// The choice

int PopupInviteFriends::GetNumFriendsChecked() const {
    return int(std::ranges::count(listFriends_->friends, true, &FacebookFriend::selected));
}

void PopupInviteFriends::CheckAll() {
    const bool isAll = GetNumFriendsChecked() == int(listFriends_->friends.size());
    for (FacebookFriend& each : listFriends_->friends) each.selected = !isAll;
    ShowChoice();
}

void PopupInviteFriends::ShowChoice() {
    const int chosen = GetNumFriendsChecked(), all = int(listFriends_->friends.size());
    checkBoxSelectAll_->SetActive(chosen == all);
    buttonSelectAll_->Object().SetActive(all > 0);
    buttonInvite_->Object().SetActive(all > 0);
    buttonInvite_->ToggleInteractable(!isSending_);
    labelInvite_->SetLabelText("PopupInviteFriends.Invite", {chosen});
    const int playing = int(KestrowLib::GameClient::Get()->Player().Friends.size());
    labelPlaying_->SetLabelText("PopupInviteFriends.Playing", {playing});
    listFriends_->Refresh();
}

// Sending

void PopupInviteFriends::Cancel() {
    KWLog::L(CommonLogCategories::Friends)("????? OnInviteCancel");
    Quit();
}

engine::Task<> PopupInviteFriends::InviteFriends() {
    if (std::exchange(isSending_, true)) co_return;
    ShowChoice();
    std::vector<std::string> chosen;
    for (const FacebookFriend& each : listFriends_->friends)
        if (each.selected) chosen.push_back(each.id);
    if (chosen.empty()) co_return Cancel();
    co_await Invite(std::move(chosen));
    Quit();
}
