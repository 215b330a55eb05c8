#include "client/features/rewards/daily/daily_bonus_button.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/features/lobby/doors.h"
#include "client/features/rewards/daily/daily_bonus.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;

void DailyBonusButton::Describe(engine::ClassBuilder<DailyBonusButton>& type) {
    type.Base<BonusButton>()
        .Field("collectedLabel", &DailyBonusButton::collectedLabel_)
        .Field("dailyBonusImage", &DailyBonusButton::image_)
        .Field("dailyBonusImageDisabled", &DailyBonusButton::imageDisabled_);
}

void DailyBonusButton::OnStart() {
    BonusButton::OnStart();
    DailyBonusService::Current().OnChanged.AddListener<&DailyBonusButton::Refresh>(this);
    Refresh();
}

void DailyBonusButton::LaunchNative() { Doors::Current().Open("dailyBonus"); }

void DailyBonusButton::Refresh() {
    const DailyBonusService& service = DailyBonusService::Current();
    const bool isReady = service.IsReady(), isTaken = !isReady && service.IsKnown();
    Enable(!isTaken);
    SetActive(collectedLabel_, isTaken);
    ShowTimer(isTaken, service.State().NextCollect);
    ShowPicture(isReady ? "" : "-disabled", [this, isReady] {
        SetActive(image_, isReady);
        SetActive(imageDisabled_, !isReady);
    });
}

}  // namespace KestrowLib
