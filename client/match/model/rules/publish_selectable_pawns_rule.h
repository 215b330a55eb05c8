#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/match/model/model/game_signals.h"
#include "client/match/model/providers/status_provider.h"
#include "client/match/model/rules/double_dice_rule.h"

namespace TandrelRudivirod::Domain::Systems::Rulesets {

namespace Common {

/// Offers the player the pawns to choose from, with a SelectablePawnsSignal.
class IPublishSelectablePawnsRule : public KestrowLib::IOC::IService {
public:
    /// `movements` may be none.
    virtual void Execute(std::vector<Models::Pawn> selectablePawns,
                         std::shared_ptr<Models::DiceRollToMovement> movements) = 0;
};

}  // namespace Common

namespace Classic {

class PublishSelectablePawnsRule : public Common::IPublishSelectablePawnsRule {
public:
    static void Describe(engine::ClassBuilder<PublishSelectablePawnsRule>& type);

    void Execute(std::vector<Models::Pawn> selectablePawns,
                 std::shared_ptr<Models::DiceRollToMovement> movements) override;

protected:
    KestrowLib::IOC::ServiceBridge<Common::IDoubleDiceRule> doubles_;

private:
    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
};

}  // namespace Classic

namespace Ludo {

/// After a six the player rolls on first: no pawn is offered before the server lets them move.
class PublishSelectablePawnsRule : public Classic::PublishSelectablePawnsRule {
public:
    static void Describe(engine::ClassBuilder<PublishSelectablePawnsRule>& type);

    void Execute(std::vector<Models::Pawn> selectablePawns,
                 std::shared_ptr<Models::DiceRollToMovement> movements) override;

private:
    KestrowLib::IOC::ServiceBridge<Providers::IStatusProvider> status_;
};

}  // namespace Ludo

}  // namespace TandrelRudivirod::Domain::Systems::Rulesets
