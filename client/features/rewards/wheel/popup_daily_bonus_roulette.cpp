#include "client/features/rewards/wheel/popup_daily_bonus_roulette.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/game_client/game_client.h"
#include "client/features/missions/progress/missions_manager.h"
#include "client/features/missions/quests/atom.h"
#include "client/features/rewards/wheel/extra_bonus.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/render/camera.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

using Minigames::ExtraBonusMinigame;

namespace {

constexpr float SlideSeconds = 0.8f;

/// For quests that want the wheel to be seen. The popup has gone by then.
engine::Task<> TellMissions() {
    co_await engine::Delay(PopupDailyBonusRoulette::ATOM_TRIGGER_DELAY);
    MissionsManager::Get().CreateNewAtom(Quests::QAtomInventory::CloseExtraBonus);
}

/// Where nothing of the popup is seen.
engine::Vec2 Beside(const engine::Transform& place) {
    const engine::Camera* const camera = engine::Camera::Main();
    return {camera ? camera->WorldView().width : 0, place.LocalPosition().y};
}

template <class Record>
std::optional<Record> ReadRecord(const engine::Table& data, const char* key) {
    const auto* const table = data[key].If<engine::Table>();
    return table && !table->IsEmpty() ? std::optional(Record::CreateOrEmpty(*table)) : std::nullopt;
}

}  // namespace

// The prize

void RouletteEventsWidget::Describe(engine::ClassBuilder<RouletteEventsWidget>& type) {
    type.Base<Node>()
        .Field("popup", &RouletteEventsWidget::popup_)
        .Field("minigame", &RouletteEventsWidget::minigame_)
        .Operation("OnPrizeShown", &RouletteEventsWidget::OnPrizeShown)
        .Operation("UnMuteNotifications", &RouletteEventsWidget::UnMuteNotifications)
        .Operation("OnAnimationEnded", &RouletteEventsWidget::OnAnimationEnded);
}

void RouletteEventsWidget::OnActiveChanged(bool enabled) {
    Node::OnActiveChanged(enabled);
    auto* const clips = Get<engine::ClipPlayer>();
    if (!enabled || !clips) return;
    isCollected_ = false;
    clips->SetSpeed(1);
    clips->Play();
}

void RouletteEventsWidget::OnPrizeShown() {
    if (auto* const clips = Get<engine::ClipPlayer>(); clips && !isCollected_) clips->SetSpeed(0);
}

void RouletteEventsWidget::OnPrizeCollected() {
    isCollected_ = true;
    if (auto* const clips = Get<engine::ClipPlayer>()) clips->SetSpeed(1);
}

void RouletteEventsWidget::UnMuteNotifications() {
    if (minigame_) minigame_->FreeNotificationsMuted();
}

/// Whoever has paid for a spin may want another one. Without an offer the wheel itself is one.
void RouletteEventsWidget::OnAnimationEnded() {
    if (!minigame_ || !popup_) return;
    if (minigame_->SpinAmount() > 0) return popup_->ResetMinigame();
    if (!minigame_->IsPaymentRoulette()) return popup_->Close();
    popup_->ResetMinigame();
    ICampaigns::Current().KnockDecisionPoint("OPEN_EXTRA_BONUS_PAYMENT");
}

// The content

void DailyBonusRouletteTemplate::Describe(engine::ClassBuilder<DailyBonusRouletteTemplate>& type) {
    type.Base<Node>()
        .Field("minigame", &DailyBonusRouletteTemplate::minigame_)
        .Field("prize", &DailyBonusRouletteTemplate::prize_);
}

/// The wheel appears when it is ready.
void DailyBonusRouletteTemplate::OnAwake() {
    Node::OnAwake();
    minigame_->Transform().SetLocalScale({});
    OnChildTouched("ButtonCollect", [this] { prize_->OnPrizeCollected(); });
    OnChildTouched("ButtonShare", [] {
        if (GameClient* const client = GameClient::Get()) client->ShareGame();
    });
    OnChildTouched("ButtonInvite", [this] { InviteFriends(); });
}

void DailyBonusRouletteTemplate::Init(ExtraBonusMinigame::Offer offer) { minigame_->Init(std::move(offer)); }

void DailyBonusRouletteTemplate::InviteFriends() {
    const auto open = [] { IPopups::Current().Open({.popup = "PopupInviteFriends", .unique = true}); };
    FacebookController::Current().EnsureLoggedIn(engine::Delegate<void()>::Free(open), "facebook.loginreminder",
                                                 "PopupSystem.FacebookLoginReminder");
}

// The popup

void PopupDailyBonusRoulette::Describe(engine::ClassBuilder<PopupDailyBonusRoulette>& type) {
    type.Base<Popup>().Field("overrideIntroTween", &PopupDailyBonusRoulette::overridesIntroTween_);
}

void PopupDailyBonusRoulette::OnAwake() {
    Popup::OnAwake();
    template_ = Get<DailyBonusRouletteTemplate>();
    OnChildTouched("ButtonClose", [this] { Close(); });
    OnClosed += Callback::Free([](Popup&) {
        TellMissions();
        ExtraBonus::Current().Refresh();  // what has turned it is used up
    });
}

void PopupDailyBonusRoulette::SetOverrideIntroTween(const bool& overrides) {
    overridesIntroTween_ = overrides;
    Minigame().DoIntroAnim = overrides;
}

void PopupDailyBonusRoulette::ShowData(const engine::Table& data) {
    SetOverrideIntroTween(overridesIntroTween_);
    Init({.config = ReadRecord<ExtraBonusMinigame::ConfigResponse>(data, "config"),
          .ticket = ReadRecord<ExtraBonusMinigame::Ticket>(data, "ticket"),
          .pack = ReadRecord<ExtraBonusMinigame::Pack>(data, "pack"),
          .item = ReadRecord<Model::Store::EquipmentItem>(data, "item")});
    Minigame().OpenedInCanvasExtraLogic();
}

void PopupDailyBonusRoulette::Init(ExtraBonusMinigame::Offer offer) {
    const bool isExtra = offer.config.has_value();
    template_->Init(std::move(offer));
    if (Minigame().IsPaymentRoulette()) Closable = false;
    if (Minigame().IsAdRoulette()) Extensions::MiscExt::SetActive(GetChildSceneObject("ButtonClose"), false);
    if (isExtra) OnClosed += Callback(*this, [this](Popup&) { KnockWhenClosed(); });
}

void PopupDailyBonusRoulette::KnockWhenClosed() {
    ICampaigns::Current().KnockDecisionPoint(!Minigame().IsPaymentRoulette() ? "CLOSE_EXTRA_BONUS_AD_REWARD"
                                             : Minigame().UserHasPlayed()    ? "CLOSE_EXTRA_BONUS_PAYMENT"
                                                                             : "CLOSE_EXTRA_BONUS");
}

NodeActionPtr PopupDailyBonusRoulette::GetIntoTween() {
    if (!overridesIntroTween_) return Popup::GetIntoTween();
    const engine::Vec3 rest = Transform().LocalPosition();
    const engine::Vec2 beside = Beside(Transform());
    Transform().SetLocalPosition({beside.x, beside.y, rest.z});
    return NodeActionMoveTo::Create(SlideSeconds, rest.Xy(), false, Interpolator::Elastic06OutInst);
}

NodeActionPtr PopupDailyBonusRoulette::GetOutroTween() {
    return NodeActionMoveTo::Create(OutroAnimation.Duration, Beside(Transform()), false, Interpolator::Elastic06InInst);
}

}  // namespace KestrowLib
