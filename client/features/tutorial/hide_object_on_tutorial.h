#pragma once

#include "client/base/core/game_names.h"
#include "client/base/core/neighbours/i_match_tutorial.h"

namespace TandrelRudivirod::Presentation {

/// Its object isn't there for players who are led through their first match. What they see stays as it is until the
/// screen goes.
class HideObjectOnTutorial : public Actor {
public:
    static void Describe(ClassBuilder<HideObjectOnTutorial>& type) { type.Base<Actor>(); }

protected:
    void OnStart() override {
        Actor::OnStart();
        Object().SetActive(!Domain::IMatchTutorial::Current().IsTutorialActive());
    }
};

}  // namespace TandrelRudivirod::Presentation
