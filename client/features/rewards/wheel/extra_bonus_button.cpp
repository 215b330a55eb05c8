#include "client/features/rewards/wheel/extra_bonus_button.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/features/rewards/wheel/daily_bonus_roulette.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;
using Mode = ExtraBonus::Mode;

void ExtraBonusButton::Describe(engine::ClassBuilder<ExtraBonusButton>& type) {
    type.Base<LobbyButton>()
        .Field("enabledLayer", &ExtraBonusButton::enabledLayer_)
        .Field("disabledLayer", &ExtraBonusButton::disabledLayer_)
        .Field("labelExtraBonusTitle", &ExtraBonusButton::labelTitle_)
        .Field("labelExtraBonusDesc", &ExtraBonusButton::labelDescription_)
        .Field("timer", &ExtraBonusButton::timer_)
        .Field("spriteDailyRoulette", &ExtraBonusButton::spriteWheel_)
        .Field("childRemoteSprite", &ExtraBonusButton::premiumPicture_);
}

void ExtraBonusButton::OnStart() {
    LobbyButton::OnStart();
    ExtraBonus::Current().OnChanged.AddListener<&ExtraBonusButton::Refresh>(this);
    Refresh();
}

void ExtraBonusButton::Refresh() {
    const Mode mode = ExtraBonus::Current().CurrentMode();
    SetActive(enabledLayer_, mode != Mode::Disabled);
    SetActive(disabledLayer_, mode == Mode::Disabled);
    SetActive(timer_, mode == Mode::Payment);
    if (mode == Mode::Payment) SetTimer();
    ShowPicture(mode);
}

void ExtraBonusButton::ShowPicture(Mode mode) {
    const char* const suffix = mode == Mode::Payment ? "-premium" : mode == Mode::Disabled ? "-disabled" : "";
    const auto showOwn = [this, mode] {
        ShowSprite(spriteWheel_.Get(),
                   mode == Mode::Disabled ? "Lobby_ExtraBonusRoulette-disabled" : "DailyBonusRoulette");
        if (premiumPicture_ && mode == Mode::Payment)
            premiumPicture_->SetSprite(ProjectSettings::GetCDNCurrentGameResourceUrl("widgets/extrabonus"));
        else if (premiumPicture_)
            premiumPicture_->Clear(true, false);
    };
    if (IsNative() || !RemoteLayer()) return showOwn();
    const auto onFinished = [this, showOwn](bool success) {
        SetActive(labelTitle_, !success);
        SetActive(labelDescription_, !success);
        if (!success) showOwn();
    };
    RemoteLayer()->SetSpriteLocale(Config().GraphicPath + suffix, {}, {*this, onFinished});
}

/// The widget goes by this device's clock, the wheel by the server's.
void ExtraBonusButton::SetTimer() {
    if (!timer_) return;
    const std::int64_t now = TimeUtils::CurrentTimeMillis();
    const std::int64_t left = ExtraBonus::Current().NextCollect() - TimeUtils::CurrentAdjustedServerTimeMillis();
    timer_->Init(now, now + std::max<std::int64_t>(left, 0), TimerWidget::ProgressDirection::Right);
}

}  // namespace KestrowLib
