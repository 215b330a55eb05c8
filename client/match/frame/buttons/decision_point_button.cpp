#include "client/match/frame/buttons/decision_point_button.h"

#include "client/base/core/neighbours/i_campaigns.h"

namespace TandrelRudivirod::Presentation {

void DecisionPointButton::Describe(ClassBuilder<DecisionPointButton>& type) {
    type.Base<Actor>()
        .Field("button", &DecisionPointButton::button_)
        .Field("decisionPoint", &DecisionPointButton::decisionPoint_);
}

void DecisionPointButton::OnStart() {
    Actor::OnStart();
    if (button_) button_->OnClick.AddListener<&DecisionPointButton::TriggerDecisionPoint>(this);
}

void DecisionPointButton::AddExtraParams(const std::string& name, engine::Value data) {
    if (!paramsClientData_.Add(name, std::move(data)))
        throw engine::EngineException("The button has a value for \"" + name + "\" already");
}

void DecisionPointButton::TriggerDecisionPoint() {
    KestrowLib::ICampaigns::Current().KnockDecisionPoint(decisionPoint_, paramsClientData_);
}

}  // namespace TandrelRudivirod::Presentation
