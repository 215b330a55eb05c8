/*
 * Builds and tears down the container that one match lives in. Init creates the modules, gathers
 * their services with its own, opens the container and only then resolves from it. The match's own
 * MatchOver event is passed on to the modules until Delete ends it all.
 */
#include "client/match/model/composition/game_mode_provider.h"

#include "client/base/core/ioc/active_container.h"
#include "client/match/model/composition/game_mode_controller.h"
#include "client/match/model/requests/game_room_requests.h"
#include "client/match/model/rules/dice_stack.h"
#include "client/match/model/rules/publish_selectable_pawns_rule.h"

namespace TandrelRudivirod::Domain::GameFramework {

using Kestrow::SDK::Gameplay::IGameMode;
using KestrowLib::IOC::ActiveContainer;
using KestrowLib::IOC::BucketBuilder;
namespace Rulesets = Systems::Rulesets;

void GameModeProvider::Init() {
    Delete();
    // Each concrete class derived from MatchModule is found by its type, so a new module needs no
    // entry here.
    for (const engine::Type* type : engine::TypeRegistry::Instance().ConcreteClassesOf(engine::TypeOf<MatchModule>()))
        modules_.push_back(std::dynamic_pointer_cast<MatchModule>(ActiveContainer::CreateInstance(*type)));

    BucketBuilder services;
    AddServices(services);
    for (const auto& module : modules_) module->AddServices(services, mode_);
    container_ = std::make_unique<KestrowLib::IOC::DisposableDependencyContainer>(services.Create());
    gameMode_ = &ActiveContainer::Resolve<IGameMode>().Service();
    // Listens before the modules hear of the match, so that an end set off by one of them still
    // reaches all.
    ActiveContainer::Resolve<IGameModeController>()->MatchOver.AddListener<&GameModeProvider::OnMatchOver>(this);
    for (const auto& module : modules_) module->OnMatchCreated();
}

void GameModeProvider::Delete() {
    // Must come before the modules are cleared: unregistering fires MatchOver, and OnMatchOver
    // walks through modules_.
    if (gameMode_) gameMode_->Unregister();
    gameMode_ = nullptr;
    modules_.clear();
    // The member is emptied before the container is disposed of, so a call of Delete from within
    // finds nothing left to do.
    if (const auto container = std::exchange(container_, nullptr)) container->Dispose();
}

void GameModeProvider::AddServices(BucketBuilder& services) const {
    // Both interfaces have to lead to the same object, since Init listens to MatchOver on one and
    // Delete unregisters the other.
    services.Add<IGameModeController, GameModeController>()
        .Add<IGameMode, GameModeController>()
        .Add<Rulesets::Common::IEndGameRule, Rulesets::Common::AllPawnsInGoalEndGameRule>();
    Requests::AddMatchRequests(services);

    if (mode_ == GameMode::Ludo) {
        // Only Ludo gets a dice stack from here; the other rules have to do without IDiceStack
        // unless a module adds it.
        services.Add<Rulesets::Common::IDoubleDiceRule, Rulesets::Ludo::DoubleDiceRule>()
            .Add<Rulesets::Common::IPublishSelectablePawnsRule, Rulesets::Ludo::PublishSelectablePawnsRule>()
            .Add<Systems::DiceStack::IDiceStack, Systems::DiceStack::DiceStack>();
    } else {
        services.Add<Rulesets::Common::IDoubleDiceRule, Rulesets::Classic::DoubleDiceRule>()
            .Add<Rulesets::Common::IPublishSelectablePawnsRule, Rulesets::Classic::PublishSelectablePawnsRule>();
    }
}

// Can come twice for one match, first when it finishes and again when Delete unregisters it, so
// modules must bear the repetition.
void GameModeProvider::OnMatchOver() {
    for (const auto& module : modules_) module->OnMatchOver();
}

}  // namespace TandrelRudivirod::Domain::GameFramework
