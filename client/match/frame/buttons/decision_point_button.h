#pragma once

#include <string>

#include "client/base/core/game_names.h"
#include "client/screens/views/kit/button.h"
#include "engine/data/value.h"

namespace TandrelRudivirod::Presentation {

/// Makes a button of the kit tell the campaigns that the player has come to a moment of the game, which the scene
/// names.
class DecisionPointButton : public Actor {
public:
    static constexpr const char* HELP_PARAM_NAME = "help_name";

    static void Describe(ClassBuilder<DecisionPointButton>& type);

    /// Something that the campaigns are told besides. Throws for a name that was given before.
    void AddExtraParams(const std::string& name, engine::Value data);
    void TriggerDecisionPoint();

protected:
    void OnStart() override;

private:
    Ref<Kestrow::SDK::UI::Button> button_;
    std::string decisionPoint_;
    engine::Table paramsClientData_;
};

}  // namespace TandrelRudivirod::Presentation
