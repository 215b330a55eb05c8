#include "client/features/battle_pass/screen/reward_popup.h"

#include "client/base/core/ioc/active_container.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {

void RewardPopup::Describe(ClassBuilder<RewardPopup>& type) {
    type.Base<BaseUIView>().Field("reward", &RewardPopup::reward_).Field("takeButton", &RewardPopup::takeButton_);
}

void RewardPopup::Show(const BenefitView::Benefit& benefit) {
    auto& views = KestrowLib::IOC::ActiveContainer::Resolve<Kestrow::SDK::Views::IUIViewService>().Service();
    const auto request = views.CreateViewRequest<RewardPopup>();
    request->AddViewParameter(BENEFIT_KEY, benefit);
    request->Execute(views);
}

engine::Task<> RewardPopup::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    takeButton_->OnClick.AddListener({*this, [this] { Quit(); }});
    reward_->Show(parameters.Find<BenefitView::Benefit>(BENEFIT_KEY));
    return BaseUIView::Initialize(parameters);
}

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
