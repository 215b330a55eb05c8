#include "client/match_ui/player_box.h"

#include "client/match/model/player_status.h"
#include "client/match_ui/seat_look.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {
namespace {

constexpr int Avatars = 8;

std::shared_ptr<const engine::Sprite> SpriteNamed(const std::string& name) {
    return engine::Application::Current().Assets().Load<const engine::Sprite>(name);
}

}  // namespace

void PlayerBox::Describe(ClassBuilder<PlayerBox>& type) {
    type.Base<Actor>()
        .Field("panel", &PlayerBox::panel_)
        .Field("portrait", &PlayerBox::portrait_)
        .Field("avatar", &PlayerBox::avatar_)
        .Field("face", &PlayerBox::face_)
        .Field("emblem", &PlayerBox::emblem_)
        .Field("playerColorsDefinition", &PlayerBox::colors_)
        .Field("name", &PlayerBox::name_)
        .Field("frame", &PlayerBox::frame_)
        .Field("sleep", &PlayerBox::sleep_)
        .Field("timer", &PlayerBox::timer_)
        .Field("dice", &PlayerBox::dice_)
        .Field("diceArea", &PlayerBox::diceArea_)
        .Field("diceStack", &PlayerBox::diceStack_);
}

void PlayerBox::Fill(const KestrowLib::PlayerStatusDataWrapper& player, bool isLocal, bool isLudo) {
    zone_ = player.Position;
    isLudoMode_ = isLudo && diceStack_;
    if (isLudoMode_) diceStack_->Object().SetActive(true);
    const SeatLook& look = SeatLook::Of(zone_);
    if (panel_) panel_->SetSprite(SpriteNamed("panel_" + look.name));
    if (avatar_)
        avatar_->SetSprite(SpriteNamed("avatar_" + std::to_string(1 + std::uint64_t(player.KestrowId) % Avatars)));
    Tint(portrait_, "PortraitLight");
    Tint(avatar_, "PortraitDark");
    if (emblem_) emblem_->SetSprite(SpriteNamed("emblem_badge_" + look.name));
    if (face_) face_->SetAvatarSprite(player.KestrowId, KestrowLib::AvatarType::MediumAvatar);
    if (name_ && isLocal)
        name_->SetLabelText("Match.You");
    else if (name_)
        name_->SetPlainText(player.ShownName());
    if (dice_) {
        dice_->SetMainPlayer(isLocal);
        dice_->SetPlayerZone(zone_);
        if (isLudo) dice_->KeepDice(1);
    }
    Object().SetActive(true);
}

void PlayerBox::Tint(const Ref<engine::SpriteRenderer>& part, const char* variantName) {
    const auto* color = Domain::TintData::TintableUtils::FindColor(colors_.get(), zone_, variantName);
    if (part && color) part->SetColor(*color);
}

void PlayerBox::StartTurn() {
    if (frame_) frame_->SetActive(true);
    if (diceArea_) {
        diceArea_->SetActive(true);
        engine::KillTweensOf(diceArea_->Transform());
        diceArea_->Transform().SetLocalScale({0.6f, 0.6f, 1});
        engine::ScaleTo(diceArea_->Transform(), {1, 1, 1}, 0.18f).SetEase(engine::Ease::OutBack);
    }
    if (dice_) dice_->StartTurn();
    if (isLudoMode_) diceStack_->Active(true);
}

void PlayerBox::PrepareRollDices() {
    if (dice_) {
        dice_->RollingDiceStarted.AddListenerOnce<&PlayerBox::StartRollingDice>(this);
        dice_->PrepareRollDices();
    }
    if (isLudoMode_) diceStack_->UpdateDice(false);
}

void PlayerBox::StartRollingDice() {
    if (timer_) timer_->PauseTimer();
}

void PlayerBox::EndTurn() {
    if (frame_) frame_->SetActive(false);
    if (timer_) timer_->StopTimer();
    if (dice_) dice_->EndTurn();
    if (isLudoMode_) diceStack_->Active(false);
    if (diceArea_) diceArea_->SetActive(false);
}

void PlayerBox::ShowAutoMove(bool on) {
    if (sleep_) sleep_->SetActive(on);
}

}  // namespace TandrelRudivirod::Presentation
