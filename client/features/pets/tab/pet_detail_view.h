#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "client/features/pets/looks/pet_picture.h"
#include "client/features/pets/pet_signals.h"
#include "client/features/pets/tab/pet_ability_view.h"
#include "client/match/board/pets/user_pet_data_provider.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "client/screens/fx/sound/sound_manager.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/kit/layout_groups.h"
#include "client/servers/net/users/player_follower.h"
#include "client/shell/progress_bar.h"

namespace TandrelRudivirod::Presentation {

/// One pet with all that there is to know of it, and what can be done with it: it rises for coins and pet experience,
/// and comes along to matches. Only one of the two is in gold.
class PetDetailView : public Actor, public KestrowLib::PlayerFollower {
public:
    static void Describe(ClassBuilder<PetDetailView>& type);

    void LoadPet(Domain::Pets::PetStatusPtr pet);
    /// None before the first one.
    const Domain::Pets::PetStatusPtr& Pet() const { return pet_; }
    engine::Task<> Upgrade();
    engine::Task<> EquipSelectedPet();

protected:
    void OnAwake() override;
    void OnPlayerChanged(const KestrowLib::UserVariables&, bool) override { RefreshUpgrade(); }

private:
    using Button = Kestrow::SDK::UI::Button;
    using Label = KestrowLib::LocalizedLabel;
    using Sequencer = Kestrow::SDK::Tweening::Sequencer::TweenSequencer;

    engine::Task<std::optional<bool>> Rise(std::string uid);
    engine::Task<std::optional<bool>> IsAbove(Domain::Pets::PetStatusPtr pet, std::int64_t level);
    void OnUpgradeTapped() { Upgrade(); }
    void OnEquipTapped() { EquipSelectedPet(); }

    void LoadAbilities();
    void UpdateAbilities();
    void ShowLevel();
    void ShowCosts();
    /// The buttons that there is something to do with.
    void ShowButtons();
    void RefreshUpgrade();
    bool IsAtMaxLevel() const;

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Pets::IPetsRxDataBase> pets_;
    ServiceBridge<Domain::Providers::IUserPetDataProvider> petData_;
    ServiceBridge<Application::Shouter::ISoundManager> sounds_;

    Ref<engine::TextRenderer> nameText_;
    Ref<PetPicture> petImage_;
    Ref<PetArchetypeBadge> archetype_;
    Ref<Label> levelText_;
    Ref<Kestrow::SDK::React::RxLongToTextLabelBinder> energyText_;
    Ref<SceneObject> equipped_, maxLevelNotice_;
    Ref<SceneObject> upgradeCost_;  ///< both prices
    Ref<engine::TextRenderer> coinCostText_, experienceCostText_;
    engine::Color priceColor_, shortColor_;
    Ref<ProgressBar> experienceBar_;  ///< how much of that price the player has
    Ref<Button> upgradeButton_, equipButton_;
    Ref<SceneObject> upgradeGold_;  ///< the button's face while it is the only one
    Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> buttons_;
    Ref<SceneObject> abilitiesContainer_;
    std::shared_ptr<const SceneObject> abilityTemplate_;
    Ref<Sequencer> arrival_, rise_;

    Domain::Pets::PetStatusPtr pet_;
    std::vector<Ref<PetAbilityView>> abilities_;
    std::unique_ptr<engine::Tracked> watch_;  ///< of the pet's values
    bool isAsking_ = false;
};

}  // namespace TandrelRudivirod::Presentation
