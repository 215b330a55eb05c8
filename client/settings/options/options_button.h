#pragma once

#include "client/core/behaviour/actor.h"

namespace TandrelRudivirod::Presentation {

/// On a button: opens the options in front of whatever is on the screen.
class OptionsButton : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<OptionsButton>& type);

protected:
    void OnStart() override;

private:
    void Open();
};

}  // namespace TandrelRudivirod::Presentation
