#include "client/features/community/profile/player_face.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/screens/views/kit/button.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

constexpr double SecondsOfRest = 0.1;

double Now() { return engine::Application::Current().Clock().RealTime(); }

}  // namespace

void PlayerFace::Describe(engine::ClassBuilder<PlayerFace>& type) {
    type.Base<Actor>().Field("picture", &PlayerFace::picture_);
}

void PlayerFace::OnAwake() {
    Actor::OnAwake();
    if (auto* const button = Get<Kestrow::SDK::UI::Button>()) button->OnClick.AddListener<&PlayerFace::OpenCard>(this);
}

void PlayerFace::Show(std::int64_t account) {
    if (std::exchange(account_, account) == account) return;
    picture_->ShowParent();
    loadAt_ = Now() + SecondsOfRest;
}

void PlayerFace::Frame() {
    if (loadAt_ == 0 || Now() < loadAt_) return;
    loadAt_ = 0;
    picture_->SetAvatarSprite(account_, AvatarType::MediumAvatar);
}

void PlayerFace::OpenCard() {
    const std::int64_t account = account_ > 0 ? account_ : picture_ ? picture_->UserId() : 0;
    if (account <= 0) return;
    IGameClient::Current().RequestUserProfile(account);
    OnOpened.InvokeSafe();
}

}  // namespace KestrowLib
