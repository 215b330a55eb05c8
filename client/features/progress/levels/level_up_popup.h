#pragma once

#include <memory>
#include <vector>

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/game_client/level_up.h"
#include "client/match/board/pets/i_pets_data_base.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/fx/sound/sound_manager.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/kit/layout_groups.h"

namespace TandrelRudivirod::Presentation {

/// One thing that the player gets: a picture and how much of it, or a pet.
class BenefitItem : public Actor {
public:
    using BenefitDesc = Kestrow::SDK::ApiRest::Common::Models::BenefitDesc;

    static void Describe(ClassBuilder<BenefitItem>& type);

    engine::Task<> Draw(BenefitDesc description, std::string value);

private:
    engine::Task<> DrawPet(std::string uid);
    void OnPetShown(bool);

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Pets::IPetsRxDataBase> pets_;
    Ref<KestrowLib::LocalizedLabel> amountText_;
    Ref<SceneObject> coinsIcon_, creditsIcon_, energyIcon_, petXpIcon_;
    Ref<Kestrow::SDK::UI::RemoteImage> petRemoteImage_;
    std::string refillLabel_, infiniteLabel_, unlockLabel_;
};

/// A cell for each of them. Whoever keeps what they change hears that the player has got it.
class BenefitsPanel : public Actor {
public:
    using Benefits = std::vector<std::shared_ptr<KestrowLib::Core::Benefit>>;

    static void Describe(ClassBuilder<BenefitsPanel>& type);

    void DrawRewards(const Benefits& benefits);

private:
    ServiceBridge<ISignalBus> signals_;
    std::shared_ptr<const SceneObject> itemTemplate_;
    Ref<SceneObject> benefitsContainer_;
};

/// A new level, and what it brings. The counters show that once the player has taken it, however they leave.
class LevelUpPopup : public Kestrow::SDK::Views::BaseUIView {
public:
    // View parameters.
    static constexpr const char* CLOSE_COMPLETION_SOURCE = "CloseCompletionSource";
    static constexpr const char* LEVEL_UP_MODEL = "LevelUpModel";
    static constexpr const char* LAST_MAX_ENERGY = "LastMaxEnergy";
    static constexpr const char* CURRENT_MAX_ENERGY = "CurrentMaxEnergy";
    static constexpr const char* LEVEL = "Level";
    static constexpr int NUMBER_OF_ITEMS_PER_ROW = 3;
    static constexpr float TOP_PADDING = 20;

    static void Describe(ClassBuilder<LevelUpPopup>& type);
    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;
    void OnInputOutOfView() override { Close(); }

protected:
    void OnAwake() override;
    void OnDie() override;

private:
    void OnClaim() { Close(); }
    engine::Task<> Close();
    void ConfirmOnce();
    void ShowEnergy(const BenefitsPanel::Benefits& benefits, std::int64_t last, std::int64_t current);
    /// The pet that has come, else the one that is along.
    engine::Task<> ShowPet(std::string newPet);

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Pets::IPetsRxDataBase> pets_;
    ServiceBridge<Application::Shouter::ISoundManager> sounds_;

    Ref<KestrowLib::LocalizedLabel> levelText_, note_;
    Ref<engine::TextRenderer> currentMaxEnergyText_, newMaxEnergyText_;
    Ref<SceneObject> maxEnergyPanel_;
    Ref<Kestrow::SDK::UI::Button> claimButton_;
    Ref<BenefitsPanel> benefitsPanel_;
    Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> benefitsGrid_;
    Ref<Kestrow::SDK::UI::RemoteImage> petImage_;
    engine::CompletionSource<> closed_;
    bool isConfirmed_ = false, isClaimed_ = false;
};

}  // namespace TandrelRudivirod::Presentation
