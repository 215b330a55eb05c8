#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/behaviour/rx_binders.h"
#include "client/match/board/pets/pet_records.h"
#include "client/screens/content/pictures/remote_image.h"

namespace TandrelRudivirod::Presentation {

/// Shows whether a skill is still locked, and follows that.
class UnlockAbilityView : public Kestrow::SDK::React::RxActorBinder<bool> {
public:
    static void Describe(engine::ClassBuilder<UnlockAbilityView>& type);
    /// None on the highest level.
    void SetHasNextLevel(bool hasNextLevel);

protected:
    void OnValueChanged(const bool& isLocked) override;

private:
    void ShowNextLevel();

    bool isLocked_ = false, hasNextLevel_ = true;
    engine::Ref<engine::SceneObject> disabledImage_, locked_, unlocked_, arrow_, nextLevelEffect_;
};

/// The picture of a skill, where there is no room for more.
class PetSelectorSkillBox : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<PetSelectorSkillBox>& type);
    /// A skill without a picture changes nothing.
    void Initialize(const Domain::Pets::PetPassiveSkill& skill);

private:
    engine::Ref<Kestrow::SDK::UI::RemoteImage> picture_;
};

/// One skill of a pet: what it does now, and what it will do on the next level.
class PetAbilityView : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<PetAbilityView>& type);

    void Bind(Domain::Pets::PetPassiveSkill& skill);
    using Tracked::Bind;  // that of its coroutines
    const std::string& Uid() const { return uid_; }
    void UpdateEffects(const std::string& name, const std::string& type, double currentBoost, double nextBoost);
    void SetHasNextLevel(bool hasNextLevel);

private:
    std::string uid_;
    engine::Ref<Kestrow::SDK::UI::RemoteImage> picture_;
    engine::Ref<engine::TextRenderer> nameText_, currentEffectText_, nextEffectText_;
    engine::Ref<KestrowLib::LocalizedLabel> unlockLevelText_;
    engine::Ref<UnlockAbilityView> unlockView_;
};

}  // namespace TandrelRudivirod::Presentation
