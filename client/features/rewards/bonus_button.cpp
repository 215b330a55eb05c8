#include "client/features/rewards/bonus_button.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;

void BonusButton::Describe(engine::ClassBuilder<BonusButton>& type) {
    type.Base<LobbyButton>()
        .Field("labelExtraBonusTitle", &BonusButton::labelTitle_)
        .Field("labelExtraBonusDesc", &BonusButton::labelDescription_)
        .Field("timer", &BonusButton::timer_);
}

void BonusButton::ShowPicture(const std::string& ending, const std::function<void()>& showOwn) {
    if (IsNative() || !RemoteLayer()) return showOwn();
    const auto onFinished = [this, showOwn](bool success) {
        SetActive(labelTitle_, !success);
        SetActive(labelDescription_, !success);
        if (!success) showOwn();
    };
    RemoteLayer()->SetSpriteLocale(Config().GraphicPath + ending, {}, {*this, onFinished});
}

/// The widget goes by this device's clock.
void BonusButton::ShowTimer(bool isShown, std::int64_t end) {
    SetActive(timer_, isShown);
    if (!isShown || !timer_) return;
    const std::int64_t now = TimeUtils::CurrentTimeMillis();
    const std::int64_t left = end - TimeUtils::CurrentAdjustedServerTimeMillis();
    timer_->Init(now, now + std::max<std::int64_t>(left, 0), TimerWidget::ProgressDirection::Right);
}

}  // namespace KestrowLib
