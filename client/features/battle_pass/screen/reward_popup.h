#pragma once

#include "client/features/battle_pass/screen/benefit_view.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {

/// What the player has just got, over any other view. Several come one after the other.
class RewardPopup : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(ClassBuilder<RewardPopup>& type);

    static void Show(const BenefitView::Benefit& benefit);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;

private:
    static constexpr const char* BENEFIT_KEY = "benefit";

    Ref<BenefitView> reward_;
    Ref<Kestrow::SDK::UI::Button> takeButton_;
};

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
