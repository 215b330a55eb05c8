#pragma once

#include "client/base/core/neighbours/i_online_system_analytics.h"
#include "client/features/lobby/i_pet_selector.h"
#include "client/features/pets/tab/pet_list.h"
#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/match/turn/signals/trigger_atom_signal.h"
#include "client/screens/views/base_ui_view.h"

namespace TandrelRudivirod::Presentation {

/// Who comes along to the match? The pet of last time is chosen already, and can be paid for with energy or not. It
/// closes when the player has a seat. Where the pets can't be reached the match is played without one.
///
/// View parameters: "token" and "price", the room and its stake in coins.
class PetSelectorPopup : public Kestrow::SDK::Views::BaseUIView {
public:
    static constexpr const char* TOKEN = "token";
    static constexpr const char* PRICE = "price";

    static void Describe(ClassBuilder<PetSelectorPopup>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;
    void Confirm();

protected:
    void OnAwake() override;
    void OnStart() override;
    void Frame() override;

private:
    using Sequencer = Kestrow::SDK::Tweening::Sequencer::TweenSequencer;

    void Close() { Quit(); }
    engine::Task<> RefreshStatus();
    engine::Task<> LoadPets();
    void OnBoxSelected(const PetBoxSelectedSignal& signal);
    void OnTutorialRestarted(const Domain::Signals::TutorialRestartedSignal&) { TellOfChoice(); }
    void TellOfChoice();
    void ShowSelected();
    /// Gold while the player can pay.
    void ShowEnergyCost(float seconds);
    std::int32_t EnergyCost() const;
    bool HasEnergy() const;

    engine::Task<> Play();
    /// False when the chosen pet can't come along.
    engine::Task<bool> TakeAlong();
    engine::Task<bool> SitDown();

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Pets::IPetsRxDataBase> pets_;
    ServiceBridge<Domain::GameFramework::IGameModeLoader> rules_;
    ServiceBridge<KestrowLib::IOnlineSystemAnalytics> analytics_;

    std::shared_ptr<const SceneObject> boxTemplate_;
    Ref<SceneObject> container_, waiting_, failed_;
    Ref<engine::TextRenderer> energyCostText_, saying_;
    Ref<SceneObject> energyCost_;
    engine::Color shortColor_;
    Ref<Kestrow::SDK::UI::Button> confirmButton_, closeButton_;
    Ref<PetPicture> selectedPet_;  ///< the large one
    Ref<Sequencer> arrival_;

    std::string token_;
    std::int64_t price_ = 0;
    PetBoxes boxes_;
    bool isStatusKnown_ = false;
    bool areLoaded_ = false;
    bool processingPlay_ = false;
    bool hadEnergy_ = true;  ///< as it shows
};

/// Opens it.
class PetSelector : public IPetSelector {
public:
    bool Open(const std::string& token, std::int64_t price) override;

private:
    std::weak_ptr<Kestrow::SDK::Views::IUIViewRequest> shown_;
};

}  // namespace TandrelRudivirod::Presentation
