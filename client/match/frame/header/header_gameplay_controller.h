#pragma once

#include "client/base/core/game_names.h"
#include "client/match/model/composition/game_mode_controller.h"
#include "client/match/model/service/game_service_signals.h"
#include "client/screens/fx/effects/particle_tweener.h"
#include "client/screens/legacy_ui/texts/rich_text_widget.h"

namespace TandrelRudivirod::Presentation {

/// The prize of the match, above the board: what the winner gets, or each of two winners, or who wins the cup. In a new
/// match the coins fly in first; the scene calls "updatePrizeText" when they have arrived.
class HeaderGameplayController : public Actor {
public:
    static constexpr int PAIRS_DIVIDER = 2;

    static void Describe(ClassBuilder<HeaderGameplayController>& type);

    void UpdatePrizeText();

protected:
    void OnStart() override;

private:
    engine::Task<> SetPrize();
    std::int64_t Prize() const;
    /// Stakes may change while the match runs.
    void OnRoomVariables(const Domain::Signals::RoomVariablesSignal&);

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Providers::IStatusProvider> status_;
    ServiceBridge<Domain::GameFramework::IGameModeController> match_;
    Ref<KestrowLib::RichTextWidgets::TextNumberAnimated> prizeText_;
    Ref<Kestrow::SDK::VFX::Particles::ParticleTweener> prizeTweener_;
    std::int64_t lastPrizeAmount_ = 0;
};

}  // namespace TandrelRudivirod::Presentation
