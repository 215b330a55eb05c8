#include "client/features/progress/ranking/ranking_player_widget.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_messages.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/game_client/game_client.h"
#include "client/screens/legacy_ui/menus/avatar.h"
#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {
namespace {

std::string Points(std::int64_t points) { return Extensions::MiscExt::ToStringLocale(points) + " XP"; }

void SetSprite(engine::SpriteRenderer* renderer, const std::string& name) {
    if (renderer) renderer->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(name));
}

}  // namespace

void RankingPlayerWidget::OnAwake() {
    Node::OnAwake();
    if (GameClient* const client = GameClient::Get())
        client->Player().OnFriendsUpdated.AddListener<&RankingPlayerWidget::OnFriendsUpdated>(this);
    const auto onTouch = [this](const char* button, void (RankingPlayerWidget::*offer)()) {
        return OnChildTouched(button, [this, offer] {
            if (friend_) (this->*offer)();
        });
    };
    onTouch("ButtonChallenge", &RankingPlayerWidget::RequestChallenge);
    onTouch("ButtonInvite", &RankingPlayerWidget::RequestInvite);
    if (Button* const change = onTouch("ButtonChangeRoom", &RankingPlayerWidget::ChangeServer))
        change->BlockBehaviour = BlockInputBehaviour::WidgetOnly;
}

void RankingPlayerWidget::Init(const Friend& shown, int defaultZ, bool ranking, int pos) {
    friend_ = shown;
    SetDefaultZ(defaultZ);
    ranking_ = ranking;
    pos_ = pos;
    UpdateWidget();
}

/// A place in a ranking comes with points, which the list of friends doesn't know.
void RankingPlayerWidget::OnFriendsUpdated() {
    if (!friend_ || ranking_) return;
    const auto& friends = GameClient::Get()->Player().Friends;
    const auto known = std::ranges::find(friends, friend_->KestrowId, &Friend::KestrowId);
    if (known != friends.end()) friend_ = *known;
    UpdateWidget();
}

// What it shows

void RankingPlayerWidget::UpdateWidget() {
    ShowFace();
    SetChildText("LabelName", friend_->Realname.empty() ? " " : friend_->Realname);
    SetChildText("LabelWeekExp", Points(friend_->WeekPoints));
    SetChildText("LabelTotalExp", Points(friend_->TotalPoints));
    SetChildText("LabelLevel", std::to_string(friend_->Level));
    ranking_ ? ShowPlace() : ShowPresence();
}

void RankingPlayerWidget::ShowFace() {
    constexpr float Scale = 0.77f, Rise = 0.26f;
    auto* const avatar = Get<Avatar>();
    if (!avatar) return;
    const auto* const ground = Get<engine::Renderer>();
    const float height = ground ? ground->WorldBounds().size.y : 0;
    avatar->InitImage(friend_->KestrowId, {.scale = Scale,
                                           .scaleDefault = Scale,
                                           .position = {0, height * Rise, 0},
                                           .sortingLayerName = "Game popups",
                                           .sortingOrder = DefaultZ() + 1});
}

void RankingPlayerWidget::Show(const char* child, bool isShown) const {
    if (auto* const object = GetChildSceneObject(child)) object->SetActive(isShown);
}

/// The first three have pictures of their own.
void RankingPlayerWidget::ShowPlace() {
    for (const char* const part :
         {"ButtonChallenge", "ButtonChangeRoom", "ButtonInvite", "LabelInGame", "SpriteOnline"})
        Show(part, false);
    const bool isBest = pos_ < 3;
    SetSprite(GetChildSprite("SpritePosition"), "number" + std::to_string(isBest ? pos_ + 1 : 4));
    Show("LabelPosition", !isBest);
    SetChildText("LabelPosition", std::to_string(pos_ + 1));
}

void RankingPlayerWidget::ShowPresence() {
    Show("SpritePosition", false);
    Show("LabelTitleTotal", false);
    const bool isInMatch = friend_->Online && friend_->Room && ServerObject(friend_->Room).GetBool("g", false);
    Show("LabelInGame", isInMatch);
    Show("ButtonChallenge", friend_->Online && friend_->Room && !isInMatch);
    Show("ButtonChangeRoom", friend_->Online && !friend_->Room);
    Show("ButtonInvite", !friend_->Online);
    SetSprite(GetChildSprite("SpriteOnline"), friend_->Online ? "conectado_on" : "conectado_off");
}

// What it offers

void RankingPlayerWidget::RequestChallenge() { GameClient::Get()->Rooms().RequestInvite({friend_->Nickname}); }

void RankingPlayerWidget::RequestInvite() {
    FacebookController::Current().SendInvitation(ILocales::Current().Get("Facebook.Invitation"),
                                                 {std::to_string(friend_->PlatformId)});
}

void RankingPlayerWidget::ChangeServer() {
    auto& connection = IConnectionStateService::Current();
    const auto host = connection.FindHostWithId(friend_->Server);
    const auto say = [](const char* key, FeedbackType type) {
        IMessages::Current().ShowMessage(ILocales::Current().Get(key), type);
    };
    if (!friend_->Online || !host)
        say("RankingPlayerWidget.RoomNotAvailable", FeedbackType::Error);
    else if (host->IsCurrentHost())
        say("RankingPlayerWidget.AlreadyInSameRoom", FeedbackType::Neutral);
    else
        connection.MigrateHost(host->Id, {});
}

}  // namespace KestrowLib
