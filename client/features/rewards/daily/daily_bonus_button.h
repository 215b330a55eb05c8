#pragma once

#include "client/features/rewards/bonus_button.h"

namespace KestrowLib {

/// Leads to the calendar with the presents of the days. Once today's is taken it shows how long the next one is away.
/// The backend's pictures are the usual one and a "-disabled" one.
class DailyBonusButton : public BonusButton {
public:
    static void Describe(engine::ClassBuilder<DailyBonusButton>& type);

protected:
    void OnStart() override;
    void LaunchNative() override;

private:
    void Refresh();

    engine::Ref<engine::SceneObject> collectedLabel_, image_, imageDisabled_;
};

}  // namespace KestrowLib
