#pragma once

#include "client/base/core/ioc/disposable_dependency_container.h"
#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/match/model/composition/match_module.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// Puts the services of one match after the other together: those of this folder, of the ruleset and of the modules.
class GameModeProvider : public Kestrow::SDK::Gameplay::IGameModeProvider {
public:
    explicit GameModeProvider(GameMode mode) : mode_(mode) {}

    Kestrow::SDK::Gameplay::IGameMode* CurrentGameMode() const override { return gameMode_.Get(); }
    /// Ends the match that is still on.
    void Init() override;
    void Delete() override;

private:
    void AddServices(KestrowLib::IOC::BucketBuilder& services) const;
    void OnMatchOver();

    GameMode mode_;
    std::vector<std::shared_ptr<MatchModule>> modules_;
    std::unique_ptr<KestrowLib::IOC::DisposableDependencyContainer> container_;
    engine::Ref<Kestrow::SDK::Gameplay::IGameMode> gameMode_;
};

}  // namespace TandrelRudivirod::Domain::GameFramework
