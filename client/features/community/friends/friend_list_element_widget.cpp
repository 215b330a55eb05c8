#include "client/features/community/friends/friend_list_element_widget.h"

#include "client/features/community/friends/daily_gifts.h"
#include "client/features/community/friends/friend_presence.h"
#include "client/features/community/friends/game_invitations.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib::UI::Friends {
namespace {

constexpr engine::Color HereColor = engine::Color::Hex(0x2FB574), RestColor = engine::Color::Hex(0xE6D9C3);
constexpr engine::Color HereText = engine::Color::Hex(0x1B8551), RestText = engine::Color::Hex(0x6B6080);
constexpr engine::Vec2 MiddleOfButton{0, 4};  ///< of its face: below is its edge

/// Whom the player knows by their real name goes by the other one at the table and in the chat.
std::string NamesOf(const FriendExtract& one) {
    const std::string name = DisplayNameOf(one);
    return one.Nickname.empty() || name == one.Nickname ? name : name + " (" + one.Nickname + ")";
}

}  // namespace

void FriendListElementWidget::Describe(engine::ClassBuilder<FriendListElementWidget>& type) {
    using Self = FriendListElementWidget;
    type.Base<Actor>()
        .Field("card", &Self::card_)
        .Field("name", &Self::name_)
        .Field("place", &Self::place_)
        .Field("face", &Self::face_)
        .Field("ring", &Self::ring_)
        .Field("hereMark", &Self::hereMark_)
        .Field("busyMark", &Self::busyMark_)
        .Field("awayMark", &Self::awayMark_)
        .Field("star", &Self::star_)
        .Field("gift", &Self::gift_)
        .Field("play", &Self::play_)
        .Field("playLabel", &Self::playLabel_)
        .Field("price", &Self::price_)
        .Field("more", &Self::more_);
}

void FriendListElementWidget::OnAwake() {
    Actor::OnAwake();
    play_->OnClick.AddListener<&FriendListElementWidget::Play>(this);
    for (const auto& button : {card_, more_}) button->OnClick.AddListener<&FriendListElementWidget::Select>(this);
    GameInvitations::Get().OnChanged.AddListener<&FriendListElementWidget::ShowPlayButton>(this);
    DailyGifts::Get().OnChanged.AddListener<&FriendListElementWidget::ShowGift>(this);
}

void FriendListElementWidget::Show(const FriendExtract& shown) {
    friend_ = shown;
    owner_.Set(shown.Id);
    const FriendPresence presence = PresenceOf(shown);
    const bool isHere = presence == FriendPresence::Here, isAway = presence == FriendPresence::Away;
    name_->SetText(NamesOf(shown));
    place_->SetText(DescribePresence(shown));
    place_->SetColor(isHere ? HereText : RestText);
    ring_->SetColor(isHere ? HereColor : RestColor);
    hereMark_->SetActive(isHere);
    busyMark_->SetActive(!isHere && !isAway);
    awayMark_->SetActive(isAway);
    star_->SetActive(shown.Favourite);
    face_->Show(shown.Id);
    ShowPlayButton();
    ShowGift();
}

/// Whoever has got the player's present of today.
void FriendListElementWidget::ShowGift() { gift_->SetActive(DailyGifts::Get().HasSentTo(friend_.Id)); }

/// Once asked, it is the friend's turn.
void FriendListElementWidget::ShowPlayButton() {
    const bool isAsked = GameInvitations::Get().IsAsked(friend_.Id);
    const FriendPresence presence = PresenceOf(friend_);
    const bool isHere = presence == FriendPresence::Here || presence == FriendPresence::InMatch;
    play_->Object().SetActive(isHere && GameInvitations::CanInvite(friend_.Id));
    play_->ToggleInteractable(!isAsked && GameInvitations::AreOfferedInLists());
    playLabel_->SetLabelText(isAsked ? "Friends.Asked" : "Friends.Play");
    GameInvitations::ShowPrice(*price_);
    if (!price_->Object().IsActive()) playLabel_->Transform().AsRect()->SetAnchoredPosition(MiddleOfButton);
}

void FriendListElementWidget::Play() {
    if (owner_.IsMeant()) GameInvitations::Get().Invite(friend_.Id, friend_.Nickname);
}

}  // namespace KestrowLib::UI::Friends
