#pragma once

#include <map>
#include <memory>

#include "client/base/core/react/i_signal_bus.h"
#include "client/match/board/board_module.h"
#include "client/match/board/generation/board_generator.h"
#include "client/match/board/pieces/pawn_elements_provider.h"
#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/match/model/providers/pawns_provider.h"
#include "client/match/turn/turn_module.h"
#include "sandbox/game_server/match_records.h"
#include "sandbox/rules/match.h"
#include "tests/support/services.h"

namespace test_support {

/// The board of a match on the server, with the services that draw it and without a connection.
class BoardStage {
public:
    using GameMode = TandrelRudivirod::Domain::GameFramework::GameMode;

    explicit BoardStage(GameMode mode = GameMode::Rudivirod, int localZone = 0,
                        std::vector<std::pair<sandbox::rules::PawnId, sandbox::rules::SquareId>> placed = {})
        : match({.game = mode == GameMode::Ludo ? sandbox::rules::Game::Ludo : sandbox::rules::Game::Rudivirod,
                 .seats = 4,
                 .placed = std::move(placed)},
                sandbox::rules::Dice(1)) {
        using namespace KestrowLib::IOC;
        namespace Domain = TandrelRudivirod::Domain;
        StartServices({&Subsystems::Core, &Subsystems::Match, &Subsystems::Board, &Subsystems::Fx});
        BucketBuilder ofMatch;
        Domain::GameFramework::BoardModule().AddServices(ofMatch, mode);
        Domain::GameFramework::TurnModule().AddServices(ofMatch, mode);
        ActiveContainer::Push(std::make_shared<DependencyContainer>(ofMatch.Create()));
        seats->localZone = localZone;
        ActiveContainer::Inject<Domain::Providers::IPlayerStatusProvider>(seats);
        ActiveContainer::Inject<Domain::Requests::IExitGameRequest>(exit);
        Get<Domain::GameFramework::IGameModeLoader>().SetSelectedGameMode(mode);
        match.Start();
    }
    ~BoardStage() { KestrowLib::IOC::ActiveContainer::RemoveAll(); }

    template <class Service>
    static Service& Get() {
        return KestrowLib::IOC::ActiveContainer::Resolve<Service>().Service();
    }
    template <class Signal>
    static void Publish(const Signal& signal) {
        Get<Kestrow::SDK::React::ISignalBus>().Publish(signal);
    }

    /// As the server sends them.
    std::shared_ptr<TandrelRudivirod::Domain::Models::Board> Board() const {
        using TandrelRudivirod::Domain::Models::Board;
        return Board::CreateOrNull(sandbox::MatchRecords(match).Board());
    }
    void SendBoard() const { Get<TandrelRudivirod::Domain::Providers::IBoardProvider>().OnBoardReceived(Board()); }

    /// Counts how often the client left the match by itself.
    struct Exit : TandrelRudivirod::Domain::Requests::IExitGameRequest {
        engine::Task<bool> SendAsync(bool) override {
            ++count;
            return engine::Task<bool>::Done(true);
        }
        void CancelAllPending() override {}
        int count = 0;
    };

    struct Seats : TandrelRudivirod::Domain::Providers::PlayerStatusProvider {
        int GetCurrentPlayerZone() const override { return currentZone; }
        int GetLocalPlayerZone() const override { return localZone; }
        const KestrowLib::PlayerStatusDataWrapper* GetPlayerWithPosition(int position) const override {
            const auto player = players.find(position);
            return player == players.end() ? nullptr : &player->second;
        }
        int localZone = 0;
        int currentZone = -1;
        std::map<int, KestrowLib::PlayerStatusDataWrapper> players;
    };

    sandbox::rules::Match match;
    std::shared_ptr<Exit> exit = std::make_shared<Exit>();
    std::shared_ptr<Seats> seats = std::make_shared<Seats>();
};

}  // namespace test_support
