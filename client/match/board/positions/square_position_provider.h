#pragma once

#include <map>
#include <optional>
#include <vector>

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/react/i_signal_bus.h"
#include "client/match/model/providers/board_provider.h"
#include "client/match/turn/signals/turn_signals.h"
#include "engine/base/ref.h"
#include "engine/math/vec.h"

namespace TandrelRudivirod::Presentation {
class BoardPiece;
}

namespace TandrelRudivirod::Domain::Board {

/// Where the squares of the server's board are on the screen, and how a pawn walks between them. One for each match.
class ISquarePositionProvider : public KestrowLib::IOC::IService {
public:
    using BoardPiece = Presentation::BoardPiece;

    /// The drawn squares. Those of a former board are forgotten.
    virtual void AddSettings(const std::vector<BoardPiece*>& pieces) = 0;

    /// The places that the pawn passes, the last being where it stops. A movement that kills stops one square short;
    /// once its kill has been seen, the next call gives the last step and takes the kill out of the movement. Good
    /// until the next call.
    virtual const std::vector<engine::Vec3>& ProcessPath(Models::Movement& movement, const Models::PawnId& pawn) = 0;
    virtual engine::Vec3 GetPosition(const Models::SquareId& square) const = 0;
    /// A pawn that jumps onto its victim has no last step to take after the kill.
    virtual void SetTeleportKillData() = 0;

    /// None for a square that isn't drawn.
    virtual BoardPiece* GetBoardPiece(const Models::SquareId& square) const = 0;
    virtual bool IsSquareOfType(const Models::SquareId& square, Models::SquareType type) const = 0;
    /// A goal with more than two pawns beside the one that arrives: the server may count that already.
    virtual bool IsEndSquareFull(const Models::SquareId& square, const Models::PawnId& arriving) const = 0;
};

class SquarePositionProvider : public ISquarePositionProvider, public KestrowLib::IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<SquarePositionProvider>& type);
    void PostInjection() override;

    void AddSettings(const std::vector<BoardPiece*>& pieces) override;
    const std::vector<engine::Vec3>& ProcessPath(Models::Movement& movement, const Models::PawnId& pawn) override;
    engine::Vec3 GetPosition(const Models::SquareId& square) const override;
    void SetTeleportKillData() override { killsByTeleport_ = true; }
    BoardPiece* GetBoardPiece(const Models::SquareId& square) const override;
    bool IsSquareOfType(const Models::SquareId& square, Models::SquareType type) const override;
    bool IsEndSquareFull(const Models::SquareId& square, const Models::PawnId& arriving) const override;

private:
    void OnKillCompleted(const Signals::Game::KillAnimationCompletedSignal&);
    const Models::Square* Find(const Models::SquareId& square) const;
    const Models::Square* Previous(const Models::Square& square) const;
    const Models::Square* Next(const Models::Square& square, int zone) const;
    void WalkBack(const Models::Movement& movement);
    void WalkOn(const Models::Movement& movement, int zone);

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
    KestrowLib::IOC::ServiceBridge<Providers::IBoardProvider> board_;
    std::map<Models::SquareId, engine::Ref<BoardPiece>> pieces_;
    std::vector<engine::Vec3> path_;
    bool isKillSeen_ = false;
    bool killsByTeleport_ = false;
};

}  // namespace TandrelRudivirod::Domain::Board
