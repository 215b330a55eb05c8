#pragma once

#include <vector>

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/react/event.h"
#include "engine/input/button.h"

namespace TandrelRudivirod::Presentation {

/// Buttons of which one is chosen: its mark is shown. With a `key` the device remembers the choice.
class ChoiceRow : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<ChoiceRow>& type);

    int Chosen() const { return chosen_; }
    void Choose(int index);
    Kestrow::SDK::React::Event<int> OnChosen;

protected:
    void OnStart() override;

private:
    std::vector<engine::Ref<engine::TapButton>> buttons_;
    std::vector<engine::Ref<engine::SceneObject>> marks_;
    std::string key_;
    int chosen_ = 0;
};

}  // namespace TandrelRudivirod::Presentation
