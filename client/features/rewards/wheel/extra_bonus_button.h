#pragma once

#include "client/features/rewards/bonus_button.h"
#include "client/features/rewards/wheel/extra_bonus.h"

namespace KestrowLib {

/// Leads to the wheel of fortune, and looks as what it takes to turn: for nothing, for money with the time until it is
/// free again, or not at all. The backend's pictures are the usual one, a "-premium" and a "-disabled" one.
class ExtraBonusButton : public BonusButton {
public:
    static void Describe(engine::ClassBuilder<ExtraBonusButton>& type);

protected:
    void OnStart() override;
    void LaunchNative() override { ExtraBonus::Current().Open(); }

private:
    void Refresh();
    void ShowOwnPicture(ExtraBonus::Mode mode);

    engine::Ref<engine::SceneObject> enabledLayer_, disabledLayer_;
    engine::Ref<engine::SpriteRenderer> spriteWheel_;
    engine::Ref<RemoteSprite> premiumPicture_;
};

}  // namespace KestrowLib
