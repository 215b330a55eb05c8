#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/behaviour/rx_binders.h"
#include "client/features/pets/looks/pet_picture.h"
#include "client/features/pets/pet_signals.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "client/screens/views/kit/button.h"
#include "client/servers/net/users/player_follower.h"
#include "engine/anim/tween.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation {

/// A tile for one pet, in the Pets tab and before a match: what it looks like, how far it has come, what a match with
/// it costs, and whether it can rise. Those that the player has yet to get can't be touched.
class PetSelectorBox : public Actor, public KestrowLib::PlayerFollower {
public:
    static void Describe(ClassBuilder<PetSelectorBox>& type);

    void Initialize(Domain::Pets::PetStatusPtr petInfo);
    const Domain::Pets::PetStatusPtr& Pet() const { return petInfo_; }
    const std::string& Uid() const { return petInfo_->UserSummary.Pet.Uid; }
    std::int32_t EnergyCost() const { return std::int32_t(petInfo_->UserSummary.Pet.EnergyCost.Value()); }

    /// Tells others of it when the player has done it.
    void Select(bool triggerSignal);
    void Deselect();

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnPlayerChanged(const KestrowLib::UserVariables&, bool) override { ShowUpgrade(); }

private:
    using Sequencer = Kestrow::SDK::Tweening::Sequencer::TweenSequencer;

    void OnTapped() { Select(true); }
    void OnUpgraded(const PetUpgradeSignal&) { ShowUpgrade(); }
    void OnEquipped(const PetEquippedSignal&) { ShowActive(); }

    void ShowLevel();
    void ShowActive();
    /// The arrow bounces while the pet can rise.
    void ShowUpgrade();
    void SetArrow(bool isOn);

    ServiceBridge<ISignalBus> signals_;
    Ref<Kestrow::SDK::UI::Button> selectorButton_;
    Ref<PetPicture> petImage_;
    Ref<PetArchetypeBadge> archetype_;
    Ref<engine::TextRenderer> nameText_;
    Ref<Kestrow::SDK::React::RxLongToTextLabelBinder> energyText_;
    Ref<KestrowLib::LocalizedLabel> levelText_, unlockLevelText_;
    Ref<engine::Renderer> gradient_;  ///< behind the level
    engine::Color defaultFrameColor_, levelUpColor_;
    Ref<SceneObject> highlight_, locked_, equipped_, levelContainer_;
    Ref<engine::RectTransform> upgradeArrow_;
    Ref<Sequencer> scaleUp_, scaleDown_;

    Domain::Pets::PetStatusPtr petInfo_;
    std::unique_ptr<engine::Tracked> watch_;  ///< of the pet's values
    engine::Tween bounce_;
    float arrowRest_ = 0;
    bool isSelected_ = false;
};

}  // namespace TandrelRudivirod::Presentation
