#pragma once

#include "client/base/core/behaviour/rx_binders.h"
#include "client/base/core/events/i_command_service.h"
#include "client/base/core/events/player_events.h"
#include "client/features/pets/pet_signals.h"
#include "client/match/board/pets/i_pets_data_base.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/shell/progress_bar.h"

namespace TandrelRudivirod::Presentation::Ui::Energy {

/// The gauge of the pets' energy: how much there is, how much there can be, and when more comes. Energy comes back by
/// the server's clock, also while the game sleeps.
class EnergyController : public Actor {
public:
    static void Describe(ClassBuilder<EnergyController>& type);

protected:
    void OnStart() override;
    void OnActiveChanged(bool active) override;
    void Frame() override;

private:
    using Sequencer = Kestrow::SDK::Tweening::Sequencer::TweenSequencer;

    using Amounts = std::pair<std::int64_t, std::int64_t>;  ///< how much there is, and can be

    engine::Task<> GetAndDrawStatus();
    /// Other amounts than before leap to the eye.
    void DrawStatus();
    Amounts CurrentAmounts() const;
    void OnPetUserEnergyUpdated(const Domain::Pets::PetUserEnergyUpdated&) { DrawStatus(); }
    void OnCustomCurrencyUpdated(const KestrowLib::Events::UserCurrencyUpdatedEvent& event);
    void OnConsumedEnergy(const Popups::Signals::ConsumeEnergySignal& signal);
    /// Until more comes, or until there is no end of it any more, in milliseconds.
    std::int64_t TimeLeft(std::int64_t serverTime) const;

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Pets::IPetsRxDataBase> pets_;
    ServiceBridge<KestrowLib::Settings::IFeatureService> features_;
    ServiceBridge<KestrowLib::Events::ICommandService> commands_;

    Ref<Kestrow::SDK::React::RxLongToTextLabelBinder> currentEnergyText_, maxEnergyText_;
    Ref<engine::TextRenderer> cooldownText_;
    Ref<SceneObject> infiniteMode_, defaultMode_, timer_;
    Ref<Sequencer> infiniteAnimation_, updateCurrentEnergySequence_;
    Ref<ProgressBar> energySlider_;

    Amounts shownAmounts_;
    std::int64_t energyCache_ = -1;  ///< the balance that the game server told last
    std::int64_t shownSecond_ = -1;
    std::int64_t nextQuestion_ = 0;
};

}  // namespace TandrelRudivirod::Presentation::Ui::Energy
