#pragma once

#include "client/features/older_lobby/lobby_buttons.h"
#include "client/features/rewards/wheel/extra_bonus.h"
#include "client/screens/legacy_ui/controls/timer_widget.h"

namespace KestrowLib {

/// Leads to the wheel of fortune, and looks as what it takes to turn: for nothing, for money with the time until it is
/// free again, or not at all. The backend may give it pictures of its own, a "-premium" and a "-disabled" one included.
class ExtraBonusButton : public LobbyButton {
public:
    static void Describe(engine::ClassBuilder<ExtraBonusButton>& type);

protected:
    void OnStart() override;
    void LaunchNative() override { ExtraBonus::Current().Open(); }

private:
    void Refresh();
    void ShowPicture(ExtraBonus::Mode mode);
    void SetTimer();

    engine::Ref<engine::SceneObject> enabledLayer_, disabledLayer_, labelTitle_, labelDescription_;
    engine::Ref<TimerWidget> timer_;
    engine::Ref<engine::SpriteRenderer> spriteWheel_;
    engine::Ref<RemoteSprite> premiumPicture_;
};

}  // namespace KestrowLib
