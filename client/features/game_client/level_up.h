#pragma once

#include <memory>
#include <vector>

#include "client/features/goods/records/older_benefit.h"

namespace TandrelRudivirod::Domain::Models::Lobby {

/// What the next level brings, out of ILobbyMode::LevelUpReceived. Refreshed for the next level it keeps its records:
/// whoever shows them shows the new ones.
struct LevelUp : KestrowLib::ServerObjectWrapper<LevelUp> {
    std::vector<std::shared_ptr<KestrowLib::Core::Benefit>> Benefits;

    void UpdateObject(const KestrowLib::ServerObject& source) {
        const KestrowLib::ServerArray benefits = source.GetCollection("ben");
        Benefits.resize(benefits.Size());
        for (std::size_t i = 0; i < Benefits.size(); ++i) {
            if (!Benefits[i]) Benefits[i] = std::make_shared<KestrowLib::Core::Benefit>();
            Benefits[i]->Refresh(benefits.GetObject(i));
        }
    }
};

}  // namespace TandrelRudivirod::Domain::Models::Lobby
