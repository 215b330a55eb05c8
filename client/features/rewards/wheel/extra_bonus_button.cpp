/*
 * Shows on a button what the extra bonus wheel costs at the moment. The mode belongs to
 * ExtraBonus, and the button redraws itself whenever that reports a change.
 */
#include "client/features/rewards/wheel/extra_bonus_button.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/features/rewards/wheel/daily_bonus_roulette.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;
using Mode = ExtraBonus::Mode;

void ExtraBonusButton::Describe(engine::ClassBuilder<ExtraBonusButton>& type) {
    type.Base<BonusButton>()
        .Field("enabledLayer", &ExtraBonusButton::enabledLayer_)
        .Field("disabledLayer", &ExtraBonusButton::disabledLayer_)
        .Field("spriteDailyRoulette", &ExtraBonusButton::spriteWheel_)
        .Field("childRemoteSprite", &ExtraBonusButton::premiumPicture_);
}

void ExtraBonusButton::OnStart() {
    BonusButton::OnStart();
    // Listening comes before asking, so the answer can't be missed. In between, the button shows
    // the mode known so far.
    ExtraBonus::Current().OnChanged.AddListener<&ExtraBonusButton::Refresh>(this);
    Refresh();
    ExtraBonus::Current().Refresh();
}

void ExtraBonusButton::Refresh() {
    const Mode mode = ExtraBonus::Current().CurrentMode();
    SetActive(enabledLayer_, mode != Mode::Disabled);
    SetActive(disabledLayer_, mode == Mode::Disabled);
    ShowTimer(mode == Mode::Payment, ExtraBonus::Current().NextCollect());
    // The premium picture belongs to Payment alone and would otherwise stay after a change of
    // mode.
    if (premiumPicture_ && mode != Mode::Payment) premiumPicture_->Clear(true, false);
    // Free and Reward share the plain picture without an ending, since both turn for nothing.
    const char* const ending = mode == Mode::Payment ? "-premium" : mode == Mode::Disabled ? "-disabled" : "";
    // The callback keeps the mode of this call, whatever the mode is when it runs.
    ShowPicture(ending, [this, mode] { ShowOwnPicture(mode); });
}

void ExtraBonusButton::ShowOwnPicture(Mode mode) {
    ShowSprite(spriteWheel_.Get(), mode == Mode::Disabled ? "Lobby_ExtraBonusRoulette-disabled" : "DailyBonusRoulette");
    if (premiumPicture_ && mode == Mode::Payment)
        premiumPicture_->SetSprite(ProjectSettings::GetCDNCurrentGameResourceUrl("widgets/extrabonus"));
}

}  // namespace KestrowLib
