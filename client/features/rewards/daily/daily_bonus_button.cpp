#include "client/features/rewards/daily/daily_bonus_button.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/features/game_client/game_features.h"
#include "client/features/lobby/doors.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;

void DailyBonusButton::Describe(engine::ClassBuilder<DailyBonusButton>& type) {
    type.Base<LobbyButton>()
        .Field("timer", &DailyBonusButton::timer_)
        .Field("collectedLabel", &DailyBonusButton::collectedLabel_)
        .Field("dailyBonusImage", &DailyBonusButton::image_)
        .Field("dailyBonusImageDisabled", &DailyBonusButton::imageDisabled_)
        .Field("labelExtraBonusTitle", &DailyBonusButton::labelTitle_)
        .Field("labelExtraBonusDesc", &DailyBonusButton::labelDescription_);
}

void DailyBonusButton::OnStart() {
    LobbyButton::OnStart();
    DailyBonusService::Current().OnChanged.AddListener<&DailyBonusButton::Refresh>(this);
    Refresh();
}

/// The answer is there, or on its way, when the player is back.
void DailyBonusButton::OnPauseChanged(bool paused) {
    LobbyButton::OnPauseChanged(paused);
    if (paused) GameRequests::RequestDailyBonus();
}

void DailyBonusButton::LaunchNative() { Doors::Current().Open("dailyBonus"); }

void DailyBonusButton::Refresh() {
    const DailyBonusService& service = DailyBonusService::Current();
    const bool isReady = service.IsReady(), isTaken = !isReady && !service.State().DayInfo.empty();
    SetActive(collectedLabel_, isTaken);
    SetActive(timer_, isTaken);
    if (isTaken) SetTimer(service.State().NextCollect);
    ShowPicture(isReady);
}

void DailyBonusButton::ShowPicture(bool isReady) {
    const auto showOwn = [this, isReady] {
        SetActive(image_, isReady);
        SetActive(imageDisabled_, !isReady);
    };
    if (IsNative() || !RemoteLayer()) return showOwn();
    const auto onFinished = [this, showOwn](bool success) {
        SetActive(labelTitle_, !success);
        SetActive(labelDescription_, !success);
        if (!success) showOwn();
    };
    RemoteLayer()->SetSpriteLocale(Config().GraphicPath + (isReady ? "" : "-disabled"), {}, {*this, onFinished});
}

/// The widget goes by this device's clock, the present by the server's.
void DailyBonusButton::SetTimer(std::int64_t nextCollect) {
    if (!timer_) return;
    const std::int64_t now = TimeUtils::CurrentTimeMillis();
    const std::int64_t left = nextCollect - TimeUtils::CurrentAdjustedServerTimeMillis();
    timer_->Init(now, now + std::max<std::int64_t>(left, 0), TimerWidget::ProgressDirection::Right);
}

}  // namespace KestrowLib
