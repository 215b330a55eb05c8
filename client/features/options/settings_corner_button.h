#pragma once

#include <string>

#include "client/base/core/behaviour/actor.h"

namespace TandrelRudivirod::Presentation {

/// On a button: opens a screen of options in front of whatever is on.
class SettingsCornerButton : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<SettingsCornerButton>& type);

protected:
    void OnStart() override;

private:
    void NotifyTouched();

    std::string popup_;  ///< its scene
};

}  // namespace TandrelRudivirod::Presentation
