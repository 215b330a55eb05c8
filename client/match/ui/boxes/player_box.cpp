#include "client/match/ui/boxes/player_box.h"

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/neighbours/i_chat_message_item.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/match/ui/seat_look.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {
namespace {

constexpr int Portraits = 8;  ///< of players without a picture

void ShowSprite(const Ref<engine::SpriteRenderer>& part, const std::string& name) {
    if (part) part->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(name));
}

}  // namespace

void PlayerBox::Describe(ClassBuilder<PlayerBox>& type) {
    type.Base<Actor>()
        .Inject(&PlayerBox::signals_)
        .Inject(&PlayerBox::modes_)
        .Field("textNickname", &PlayerBox::textNickname_)
        .Field("nicknameFontLoader", &PlayerBox::nicknameFontLoader_)
        .Field("diceGlowTintableObjects", &PlayerBox::diceGlowTintableObjects_)
        .Field("playerColorsDefinition", &PlayerBox::playerColorsDefinition_)
        .Field("avatarRemoteImage", &PlayerBox::avatarRemoteImage_)
        .Field("textBubble", &PlayerBox::textBubble_)
        .Field("stickerBubble", &PlayerBox::stickerBubble_)
        .Field("avatar", &PlayerBox::avatar_)
        .Field("timer", &PlayerBox::timer_)
        .Field("diceRollManager", &PlayerBox::diceRollManager_)
        .Field("playerColorAdder", &PlayerBox::playerColorAdder_)
        .Field("diceStack", &PlayerBox::diceStack_)
        .Field("panel", &PlayerBox::panel_)
        .Field("emblem", &PlayerBox::emblem_)
        .Field("placeholder", &PlayerBox::placeholder_)
        .Field("note", &PlayerBox::note_)
        .Field("frame", &PlayerBox::frame_)
        .Field("diceArea", &PlayerBox::diceArea_);
}

void PlayerBox::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&PlayerBox::OnChatMessageReceived>(this);
    isLudoMode_ = modes_->SelectedGameMode() == Domain::GameFramework::GameMode::Ludo;
    if (!isLudoMode_) return;
    signals_->Subscribe<&PlayerBox::OnDiceFallen>(this);
    signals_->Subscribe<&PlayerBox::OnRolled>(this);
    diceRollManager_->KeepDice(1);
    if (diceArea_) diceArea_->Children().front()->Transform().SetLocalPosition({});  // it is alone
    if (diceStack_) diceStack_->Object().SetActive(true);
}

void PlayerBox::OnDie() {
    if (diceRollManager_) diceRollManager_->RollingDiceStarted.RemoveListener<&PlayerBox::StartRollingDice>(this);
    if (nicknameFontLoader_) nicknameFontLoader_->OnFontUpdated = {};
    Actor::OnDie();
}

void PlayerBox::SetPlayerInfo(const KestrowLib::PlayerStatusDataWrapper& player, int partnerZone,
                              const std::string& diceSkinUrl) {
    playerZone_ = player.Position;
    nickname_ = player.ShownName();
    kestrowId_ = player.KestrowId;
    isPerson_ = !player.IsNpc;
    diceRollManager_->SetPlayerZone(playerZone_);
    diceRollManager_->SetDiceSkin(diceSkinUrl);
    partnerZone_ = partnerZone;
}

void PlayerBox::SetPresence(const KestrowLib::PlayerStatusDataWrapper& player, bool isPartner) {
    if (!note_) return;
    const bool hasLeft = isPerson_ && player.IsNpc;
    const std::string key = hasLeft ? "Match.HasLeft" : isPartner ? "Match.Partner" : "";
    if (std::exchange(noteKey_, key) == key) return;
    if (key.empty()) return note_->SetPlainText("");
    note_->SetLabelText(key);
    if (hasLeft) engine::PunchScale(Transform(), {0.08f, 0.08f, 0}, 0.5f, 6);
}

void PlayerBox::DrawPlayerInfo() {
    if (playerColorAdder_) playerColorAdder_->Setup(playerZone_);
    const std::string seat = SeatLook::Of(playerZone_).name;
    ShowSprite(panel_, "panel_" + seat);
    ShowSprite(emblem_, "emblem_badge_" + seat);
    ShowSprite(placeholder_, "avatar_" + std::to_string(1 + std::uint64_t(kestrowId_) % Portraits));
    if (textNickname_) textNickname_->SetText(nickname_);
    if (nicknameFontLoader_)
        nicknameFontLoader_->OnFontUpdated = engine::Delegate<void()>::Of<&PlayerBox::SetNickNameColor>(this);
    DelayedSetColor();
    if (playerColorsDefinition_)
        for (const auto& glow : diceGlowTintableObjects_)
            if (glow) glow->SetPlayerColor(playerZone_, playerColorsDefinition_->tintColors);
    if (avatarRemoteImage_) avatarRemoteImage_->SetAvatarSprite(kestrowId_, KestrowLib::AvatarType::BigAvatar);
}

void PlayerBox::Enable() {
    Object().SetActive(true);
    DrawPlayerInfo();
    OnPlayerBoxCreated();
}

void PlayerBox::Disable() {
    if (playerZone_ == INVALID_ZONE) return;
    announcement_.Cancel();
    onPlayerBoxCreated_ = {};
    PlayerBoxClearedSignal cleared;
    cleared.PlayerZone = std::exchange(playerZone_, INVALID_ZONE);
    kestrowId_ = 0;
    for (const auto& bubble : {textBubble_, stickerBubble_})
        if (bubble) bubble->Hide();
    Object().SetActive(false);
    signals_->Publish(cleared);
}

void PlayerBox::OnPlayerBoxCreated() {
    if (onPlayerBoxCreated_.PlayerZone == playerZone_ && onPlayerBoxCreated_.PlayerId == kestrowId_) return;
    ConfigureTeam();
    SendDelayedSignal();
}

/// Team A is the pair of the first seat.
void PlayerBox::ConfigureTeam() {
    const bool arePairs = partnerZone_ >= 0;
    const bool isTeamA = playerZone_ == 0 || partnerZone_ == 0;
    if (avatar_) avatar_->ConfigureTeam(arePairs && isTeamA, arePairs && !isTeamA);
}

engine::Task<> PlayerBox::SendDelayedSignal() {
    announcement_ = engine::CancellationSource();
    const engine::CancellationToken announcement = announcement_.Token();
    co_await engine::Delay(DELAY_TIME_SECONDS, announcement);
    onPlayerBoxCreated_.PlayerZone = playerZone_;
    onPlayerBoxCreated_.PlayerId = kestrowId_;
    signals_->Publish(onPlayerBoxCreated_);
}

engine::Task<> PlayerBox::DelayedSetColor() {
    isColorSet_ = false;
    co_await engine::EndOfFrame();
    if (textNickname_) {
        const auto* color =
            Domain::TintData::TintableUtils::FindColor(playerColorsDefinition_.get(), playerZone_, NICKNAME_COLOR_ID);
        textNickname_->SetColor(color ? *color : engine::Color::Black());
        if (note_) note_->Get<engine::TextRenderer>()->SetColor(textNickname_->Color());
    }
    isColorSet_ = true;
}

// Turns

void PlayerBox::StartTurn() {
    ShowOnTurn(true);
    diceRollManager_->StartTurn();
    timer_->StartTurn();
    ActivateDiceStack();
}

void PlayerBox::ShowOnTurn(bool isOnTurn) {
    if (frame_) frame_->SetActive(isOnTurn);
    if (note_) note_->Object().SetActive(!isOnTurn);
    if (!diceArea_) return;
    if (isOnTurn && !diceArea_->IsActive()) {
        areDiceShown_ = false;
        diceArea_->Transform().SetLocalScale({0.6f, 0.6f, 1});
    }
    diceArea_->SetActive(isOnTurn);
    if (isOnTurn) ShowDice(true);
}

void PlayerBox::ShowDice(bool areShown) {
    if (!diceArea_ || areDiceShown_ == areShown) return;
    areDiceShown_ = areShown;
    engine::KillTweensOf(diceArea_->Transform());
    const float size = areShown ? 1 : 0;
    engine::ScaleTo(diceArea_->Transform(), {size, size, 1}, 0.18f)
        .SetEase(areShown ? engine::Ease::OutBack : engine::Ease::InQuad);
}

void PlayerBox::ShowNextDie() {
    if (diceArea_ && !areDiceShown_) diceArea_->Transform().SetPosition(diceStack_->NextPlace());
    ShowDice(true);
}

void PlayerBox::EndTurn() {
    diceRollManager_->EndTurn();
    timer_->EndTurn();
    ShowOnTurn(false);
    if (!isLudoMode_ || !diceStack_) return;
    stackWait_.Cancel();
    isStackShown_ = false;
    diceStack_->Active(false);
}

void PlayerBox::PrepareRollDices() {
    diceRollManager_->RollingDiceStarted.AddListenerOnce<&PlayerBox::StartRollingDice>(this);
    diceRollManager_->PrepareRollDices();
    if (!isLudoMode_ || !diceStack_) return ShowDice(true);
    diceStack_->UpdateDice(false);
    ShowNextDie();
}

void PlayerBox::StartRollingDice() {
    diceRollManager_->RollingDiceStarted.RemoveListener<&PlayerBox::StartRollingDice>(this);
    timer_->PauseTimer();
}

engine::Task<> PlayerBox::ActivateDiceStack() {
    if (!isLudoMode_ || !diceStack_) co_return;
    stackWait_ = engine::CancellationSource();
    const engine::CancellationToken turn = stackWait_.Token();
    co_await engine::Until([this] { return isColorSet_; }, turn);
    isStackShown_ = true;
    diceStack_->Active(true);
    diceStack_->UpdateDice(false);
    if (diceArea_) diceArea_->Transform().SetPosition(diceStack_->NextPlace());
}

// Chat

void PlayerBox::OnChatMessageReceived(const ChatSignal& signal) {
    using Kestrow::SDK::Services::Chat::MessageType;
    const auto& message = signal.MessageItem;
    if (!message || message->SenderId() != kestrowId_) return;
    switch (message->GetMessageType()) {
        case MessageType::User:
        case MessageType::System:
            return Say(message->Message());
        case MessageType::Instant:
            return Say(message->IsTranslatedFromSender() ? message->Message()
                                                         : KestrowLib::ILocales::Current().Get(message->Message()));
        case MessageType::Sticker:
            if (message->StickerUrl().empty() || !stickerBubble_) return;
            if (textBubble_) textBubble_->Hide();
            stickerBubble_->ShowImage(message->StickerUrl());
            return;
    }
    RudivirodLogger::Rudivirod().Error()("There are no actions implemented for {0}", int(message->GetMessageType()));
}

void PlayerBox::Say(const std::string& text) {
    if (stickerBubble_) stickerBubble_->Hide();
    if (textBubble_) textBubble_->Show(text);
}

}  // namespace TandrelRudivirod::Presentation
