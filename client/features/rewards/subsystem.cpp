#include "client/features/rewards/popup_rewards.h"
#include "client/features/rewards/wheel/extra_bonus_button.h"
#include "client/features/rewards/wheel/extra_bonus_minigame_ui.h"
#include "client/features/rewards/wheel/popup_daily_bonus_roulette.h"
#include "client/subsystems.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    types.Add<PopupRewards>();
    types.Add<Roulette, RouletteSlice, RouletteFlipper, DailyBonusRoulette, DailyBonusRouletteSlice>();
    types.Add<Minigames::ExtraBonusMinigame, Minigames::ExtraBonusMinigameUi, Minigames::ExtraBonusMinigameSFX>();
    types.Add<PopupDailyBonusRoulette, DailyBonusRouletteTemplate, RouletteEventsWidget, ExtraBonusButton>();
}

void StartServices() { KestrowLib::ExtraBonus::Current().Start(); }

}  // namespace

const Subsystem Subsystems::Rewards{.addTypes = AddTypes, .startServices = StartServices};
