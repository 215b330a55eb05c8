/*
 * Joins the battle pass to the rest of the client. The Subsystem constant at the end carries two
 * functions: one registers the types of the screen, the other starts the service and ties its
 * UpdatedToPremium event to the popup that celebrates it.
 */
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/battle_pass/screen/battle_pass_button.h"
#include "client/features/battle_pass/screen/battle_pass_popup.h"
#include "client/features/battle_pass/screen/unlock_popups.h"
#include "client/features/battle_pass/season/battle_pass_service.h"
#include "client/subsystems.h"

namespace {

using Kestrow::SDK::Services::Feature::BattlePass::BattlePassService;

void AddTypes(engine::TypeRegistry& types) {
    using namespace TandrelRudivirod::Presentation::Ui;
    types.Add<BenefitView, Sliders::BattlePassSlider, Buttons::BattlePassButton>();
    types.Add<Scroll::BattlePass::BattlePassMilestoneViewItem, Scroll::BattlePass::BattlePassScrollViewController>();
    types.Add<Popups::BattlePassPopup, Popups::UnlockSkipLevelPopup, Popups::UnlockTeamPassPopup,
              Popups::BattlePassSkipLevelPopup>();
}

/// Later, in the lobby: the thanks for the purchase would hide it.
void Celebrate() {
    KestrowLib::IPopups::Current().Open(
        {.popup = "UnlockTeamPassPopup", .unique = true, .moment = KestrowLib::ScreenMoment::InLobby});
}

void StartServices() {
    BattlePassService::Get().Start();
    // Celebrate is a free function without state, so the delegate holds no object that would have
    // to live as long as the event.
    BattlePassService::Get().UpdatedToPremium.AddListener(engine::Delegate<void()>::Free(Celebrate));
}

}  // namespace

const Subsystem Subsystems::BattlePass{.addTypes = AddTypes, .startServices = StartServices};
