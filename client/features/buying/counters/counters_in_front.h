#pragma once

#include <vector>

#include "client/base/core/behaviour/actor.h"
#include "engine/render/raised.h"

namespace TandrelRudivirod::Presentation::Ui::Currencies {

/// On a view that pays: as long as it is open the lobby's counters are seen in front of it, and what the player takes
/// flies to them.
class CountersInFront : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<CountersInFront>& type);

protected:
    void OnStart() override;

private:
    std::vector<engine::Lift> counters_;
};

}  // namespace TandrelRudivirod::Presentation::Ui::Currencies
