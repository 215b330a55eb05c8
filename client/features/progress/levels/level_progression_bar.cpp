#include "client/features/progress/levels/level_progression_bar.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/features/game_client/game_client.h"
#include "client/features/progress/levels/level_up_popup.h"
#include "engine/anim/tween.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {
namespace {

using KestrowLib::Extensions::MiscExt::SetActive;
using KestrowLib::Extensions::MiscExt::ToStringLocaleShortened;

constexpr float DELAY_BETWEEN_BLINK = 0.01f, FULL_BAR = 1;

/// Empty where a level has no points.
float Part(const Domain::Levels::ISaveData::Shown& shown) {
    const auto span = float(shown.ParsedMaxPointsCache);
    return span > 0 ? std::clamp(float(shown.ParsedPointsCache) / span, 0.f, FULL_BAR) : 0;
}

void SetNumber(const Ref<engine::TextRenderer>& text, std::int64_t number) {
    if (text) text->SetText(ToStringLocaleShortened(number));
}

}  // namespace

void LevelProgressionBar::Describe(ClassBuilder<LevelProgressionBar>& type) {
    using Self = LevelProgressionBar;
    type.Base<Actor>()
        .Inject(&Self::saved_)
        .Inject(&Self::pets_)
        .Inject(&Self::features_)
        .Inject(&Self::views_)
        .Field("levelText", &Self::levelText_)
        .Field("currentXpText", &Self::currentXpText_)
        .Field("maxXpText", &Self::maxXpText_)
        .Field("frontBarSlider", &Self::frontBar_)
        .Field("backBarSlider", &Self::backBar_)
        .Field("shineTweenSequencer", &Self::shine_)
        .Field("replaced", &Self::replaced_)
        .Field("whole", &Self::whole_)
        .Field("catchUpDelaySeconds", &Self::catchUpDelaySeconds_)
        .Field("frontBarTweenDuration", &Self::frontBarTweenDuration_);
}

void LevelProgressionBar::OnStart() {
    Actor::OnStart();
    auto* const client = KestrowLib::GameClient::Get();
    isOn_ = client && features_->IsEnabled("pets.enabled");
    SetActive(whole_, isOn_);
    SetActive(replaced_, !isOn_);
    if (!isOn_) return;
    saved_->OnLevelUp.AddListener<&LevelProgressionBar::OnLevelUp>(this);
    Begin(saved_->Data().value_or(Live()));
    FollowPlayer(Patience::UntilShown);
}

void LevelProgressionBar::Begin(const Shown& shown) {
    account_ = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
    shown_ = shown;
    BuildView(shown_);
    if (shown_.MaxEnergy == 0) GetStatus();
}

void LevelProgressionBar::OnDie() {
    if (isOn_) {
        saved_->Save(upgradeStatsQueue_.empty() ? shown_ : upgradeStatsQueue_.front().before);
        saved_->EndTurn();
    }
    Actor::OnDie();
}

// What has changed

/// The program may end just now, and whoever held a gain back lets go of it.
LevelProgressionBar::Shown LevelProgressionBar::Live() const {
    const KestrowLib::UserVariables& player = *KestrowLib::IGameClient::Current().PlayerVariables();
    return {.Level = player.Level(),
            .UserPointsCache = player.UserPoints(),
            .LevelPointsMaxCache = player.LevelPointsMax,
            .ParsedPointsCache = player.UserPoints() - player.LevelPointsMin,
            .ParsedMaxPointsCache = player.LevelPointsMax - player.LevelPointsMin,
            .MaxEnergy = shown_.MaxEnergy};
}

/// The server may tell of a level before its points come, or after them. Levels that come at once are celebrated as
/// one.
bool LevelProgressionBar::ShouldLevelUp(const Shown& live) const {
    std::int64_t queued = 0;
    for (const UpgradeStats& stats : upgradeStatsQueue_)
        if (stats.ShouldLevelUp) queued = stats.after.Level;
    return std::ranges::any_of(saved_->PendingLevelUps(), [&](const auto& next) {
        if (next.Level == 0) return queued == 0 && live.UserPointsCache >= shown_.LevelPointsMaxCache;
        return next.Level > queued && next.Level <= live.Level;
    });
}

void LevelProgressionBar::OnPlayerChanged(const KestrowLib::UserVariables& player, bool) {
    Shown live = Live();
    if (player.KestrowId() != account_) {  // what another account has is no gain
        live.MaxEnergy = 0;
        return Begin(live);
    }
    if (shown_.Level == 0) return Begin(live);  // the lobby was there before the player's variables
    const bool shouldLevelUp = ShouldLevelUp(live);
    if (live.UserPointsCache == shown_.UserPointsCache && !shouldLevelUp) return;
    // Until it was celebrated, the old level's end is what counts.
    const bool isUnannounced = !shouldLevelUp && live.UserPointsCache >= shown_.LevelPointsMaxCache;
    const std::int64_t end = isUnannounced ? shown_.LevelPointsMaxCache : live.LevelPointsMaxCache;
    upgradeStatsQueue_.push_back({shown_, live, shouldLevelUp});
    shown_ = live;
    shown_.LevelPointsMaxCache = end;
    if (!std::exchange(isUpdating_, true)) UpdateXp();
}

// How it is shown

void LevelProgressionBar::SetFront(float part) {
    front_ = part;
    if (frontBar_) frontBar_->SetFillAmount(part);
}

void LevelProgressionBar::BuildView(const Shown& shown) {
    if (backBar_) backBar_->SetFillAmount(Part(shown));
    SetFront(Part(shown));
    SetNumber(levelText_, shown.Level);
    SetNumber(currentXpText_, shown.ParsedPointsCache);
    SetNumber(maxXpText_, shown.ParsedMaxPointsCache);
}

/// One gain after the other.
engine::Task<> LevelProgressionBar::UpdateXp() {
    while (!upgradeStatsQueue_.empty()) {
        const UpgradeStats stats = upgradeStatsQueue_.front();
        if (stats.ShouldLevelUp)
            co_await ExecuteFullStateEffects(stats);
        else
            co_await ExecuteFillingStateEffects(stats);
        upgradeStatsQueue_.pop_front();
    }
    isUpdating_ = false;
    if (KestrowLib::GameClient::Get()) BuildView(Live());  // else the program ends
}

engine::Task<> LevelProgressionBar::ExecuteFillingStateEffects(UpgradeStats stats) {
    if (backBar_) backBar_->SetFillAmount(Part(stats.after));
    SetNumber(currentXpText_, stats.after.ParsedPointsCache);
    co_await engine::Delay(catchUpDelaySeconds_);
    co_await PlayExperienceAnimation(Part(stats.after));
}

engine::Task<> LevelProgressionBar::ExecuteFullStateEffects(UpgradeStats stats) {
    if (backBar_) backBar_->SetFillAmount(FULL_BAR);
    SetNumber(currentXpText_, stats.before.ParsedMaxPointsCache);
    co_await PlayExperienceAnimation(FULL_BAR);
    Shown next = stats.after;
    next.ParsedPointsCache = 0;
    BuildView(next);
    SetNumber(currentXpText_, stats.after.ParsedPointsCache);
    co_await ShowLevelUp(stats);
}

engine::Task<> LevelProgressionBar::PlayExperienceAnimation(float part) {
    const float before = front_;
    for (const float blink : {part, before, part, before}) {
        SetFront(blink);
        co_await engine::Delay(DELAY_BETWEEN_BLINK);
    }
    const engine::Tween filling = engine::Animate<float>(
        *this, frontBarTweenDuration_, [this] { return front_; }, [this](float now) { SetFront(now); }, part);
    co_await filling.Done();
    if (shine_) co_await shine_->ExecuteAsync();
    if (shine_) shine_->Restart();
}

/// Behind the popup the bar shows how the next level begins.
engine::Task<> LevelProgressionBar::ShowLevelUp(UpgradeStats stats) {
    const std::int64_t lastMaxEnergy = shown_.MaxEnergy;
    co_await GetStatus();
    co_await saved_->TakeTurn();
    const auto levelUp = saved_->TakeLevelUps(stats.after.Level);
    upgradeStatsQueue_.front().ShouldLevelUp = false;  // the next one may be announced while this one is on the screen
    if (!levelUp) co_return saved_->EndTurn();
    engine::CompletionSource<> closed;
    const auto request = views_->CreateViewRequest<LevelUpPopup>();
    request->AddViewParameter(LevelUpPopup::CLOSE_COMPLETION_SOURCE, closed)
        .AddViewParameter(LevelUpPopup::LEVEL_UP_MODEL, *levelUp)
        .AddViewParameter(LevelUpPopup::LAST_MAX_ENERGY, lastMaxEnergy)
        .AddViewParameter(LevelUpPopup::CURRENT_MAX_ENERGY, shown_.MaxEnergy)
        .AddViewParameter(LevelUpPopup::LEVEL, stats.after.Level);
    co_await request->Execute(views_.Service());
    co_await ExecuteFillingStateEffects(stats);
    const engine::Task<> closing = closed.Task();
    if (request->View()) co_await closing;  // a tutorial may not let it open
    saved_->EndTurn();
}

engine::Task<> LevelProgressionBar::GetStatus() {
    bool isTold = false;
    try {
        isTold = co_await pets_->GetStatus();
    } catch (const std::exception&) {  // told below
    }
    if (isTold)
        shown_.MaxEnergy = pets_->PetUserEnergySummary().PetUserEnergy->MaxEnergy.Value();
    else
        RudivirodLogger::Rudivirod().Warning()("Could not fetch status energy. Check with backend.");
}

}  // namespace TandrelRudivirod::Presentation
