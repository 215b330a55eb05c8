#include "client/features/rooms/waiting_seats.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/features/rooms/seat_names.h"
#include "client/screens/legacy_ui/menus/avatar.h"
#include "client/screens/legacy_ui/widgets/check_box.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/requests/requests.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

/// Of a room for pairs: who sits there plays with whom made the room, unless they choose another one.
constexpr std::size_t PartnerSeat = 2;

}  // namespace

// A seat

void WaitingUsersPlayerBoxWidget::Describe(engine::ClassBuilder<WaitingUsersPlayerBoxWidget>& type) {
    type.Base<Node>();
}

void WaitingUsersPlayerBoxWidget::OnAwake() {
    Node::OnAwake();
    checkBoxSelect_ = GetChildCheckBox("CheckboxSelect");
    Extensions::MiscExt::SetActive(checkBoxSelect_, false);
}

void WaitingUsersPlayerBoxWidget::OnStart() {
    Node::OnStart();
    SetHost(isHost_);
    if (checkBoxSelect_)
        checkBoxSelect_->OnTouched = Button::Callback::Of<&WaitingUsersPlayerBoxWidget::RequestPartner>(this);
}

void WaitingUsersPlayerBoxWidget::SetPlayerData(const UserVariables& user) {
    playerId_ = user.PlayerId;
    kestrowId_ = user.KestrowId();
    Extensions::MiscExt::SetActive(GetChildSceneObject("PlayerInfo"), IsUser());
    Extensions::MiscExt::SetActive(GetChildSceneObject("WaitingPlayer"), !IsUser());
    if (!IsUser()) return;
    SetChildText("LabelLevel", std::to_string(user.Level()));
    SetChildText("LabelNickname", NameAtTable(user));
    const std::int64_t won = user.GamesPlayed > 0 ? std::int64_t(user.GamesWon) * 100 / user.GamesPlayed : 0;
    SetChildText("LabelWinValue", Extensions::MiscExt::Percentage(float(won) / 100));
    if (auto* avatar = GetChildWidget<WidgetUserCircleAvatar>("WidgetUserCircleAvatar")) avatar->Init(kestrowId_);
}

void WaitingUsersPlayerBoxWidget::SetHost(bool isHost) {
    isHost_ = isHost;
    Extensions::MiscExt::SetActive(GetChildSceneObject("SpriteHost"), isHost);
}

void WaitingUsersPlayerBoxWidget::ShowSelect(bool canSelect) {
    const bool isOwner = RoomInfo::Current().Owner == IGameServerClient::Current().GetPlayerClientId();
    Extensions::MiscExt::SetActive(checkBoxSelect_, canSelect && isOwner);
}

void WaitingUsersPlayerBoxWidget::SelectPartner(bool isPartner) {
    if (checkBoxSelect_) checkBoxSelect_->SetChecked(!isPartner, false);
}

/// The tap has changed the box already. It shows the partner again when the server has moved the players.
void WaitingUsersPlayerBoxWidget::RequestPartner(Button&) {
    if (checkBoxSelect_->IsActive() && !checkBoxSelect_->IsChecked()) GameRequests::RequestGamePartner(kestrowId_);
    checkBoxSelect_->SetChecked(false, false);
}

// The seats

void WaitingUsersPlayerWidget::Describe(engine::ClassBuilder<WaitingUsersPlayerWidget>& type) {
    type.Base<Node>().Field("playerBoxTemplate", &WaitingUsersPlayerWidget::playerBoxTemplate_);
}

void WaitingUsersPlayerWidget::InitWidget(int seats, int depth) {
    SetDefaultZ(depth);
    for (int i = 1; playerBoxTemplate_ && i <= seats; ++i) {
        engine::SceneObject* const place = GetChildSceneObject("VirtualPositionPlayer" + std::to_string(i));
        if (!place) continue;
        auto* const box = InstantiateObject(*playerBoxTemplate_, place).Get<WaitingUsersPlayerBoxWidget>();
        if (!box) continue;
        box->SetPlayerData(UserVariables());
        playerBoxes_.emplace_back(box);
    }
}

/// Two players sit face to face, whatever the numbers of their seats are.
void WaitingUsersPlayerWidget::UpdatePlayers(const GameScene::Seats& players) {
    if (playerBoxes_.size() != 2) {
        for (const auto& player : players)
            if (player && player->Z >= 0 && std::size_t(player->Z) < playerBoxes_.size())
                playerBoxes_[std::size_t(player->Z)]->SetPlayerData(*player);
        return;
    }
    std::size_t next = 0;
    for (const auto& player : players)
        if (player && player->KestrowId() != 0 && next < playerBoxes_.size())
            playerBoxes_[next++]->SetPlayerData(*player);
    for (; next < playerBoxes_.size(); ++next) playerBoxes_[next]->SetPlayerData(UserVariables());
}

void WaitingUsersPlayerWidget::UpdateHost(std::int32_t owner) {
    for (const auto& box : playerBoxes_) box->SetHost(box->IsUser() && box->GetPlayerId() == owner);
}

void WaitingUsersPlayerWidget::UpdatePartner() {
    for (std::size_t seat = 1; seat < playerBoxes_.size(); ++seat) {
        playerBoxes_[seat]->ShowSelect(playerBoxes_[seat]->IsUser());
        playerBoxes_[seat]->SelectPartner(seat == PartnerSeat);
    }
}

int WaitingUsersPlayerWidget::GetNumPlayers() const {
    return int(std::ranges::count_if(playerBoxes_, [](const auto& box) { return box->IsUser(); }));
}

}  // namespace KestrowLib
