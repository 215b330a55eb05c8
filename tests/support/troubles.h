#pragma once

#include "client/base/core/neighbours/connection_events.h"
#include "client/match/turn/signals/turn_signals.h"
#include "engine/base/random.h"
#include "tests/support/client_without_screen.h"

namespace test_support {

/// What can happen to a player in the middle of a match. Each lasts for a moment by chance, up to so many seconds.
class Troubles {
public:
    Troubles(ClientWithoutScreen& client, std::uint64_t seed) : client_(client), random_(seed) {}

    /// True once in so many calls.
    bool IsTime(int calls) { return random_.Below(calls) == 0; }

    /// From now on one in so many requests of the turn is refused or not answered.
    void RefuseRequests(int oneIn) {
        client_.server.Options().mishap = [this, oneIn](const std::string& command) {
            using sandbox::Mishap;
            static constexpr Mishap Mishaps[] = {Mishap::Refused,           Mishap::RefusedWithoutReason,
                                                 Mishap::AnswerIsLost,      Mishap::AnswerIsLate,
                                                 Mishap::AnswerLacksParams, Mishap::AnswerNamesOtherRoom};
            return command.starts_with("tandrel") && IsTime(oneIn) ? Mishaps[random_.Below(6)] : Mishap::None;
        };
    }
    /// The app goes to the background and comes back.
    void Pause(float longest) {
        TandrelRudivirod::Domain::Signals::Game::GamePauseChangeSignal pause;
        pause.IsPaused = true;
        Publish(pause);
        client_.Run(random_.Between(0.f, longest));
        pause.IsPaused = false;
        Publish(pause);
    }
    /// Ends with a new login. Whether the match is put together anew is up to who hears of that.
    void LoseConnection(float longest) {
        auto& network = client_.server.Network();
        network.Cut(*network.FindUser("ada"));
        KestrowLib::ConnectionEvents::OnLostConnection.InvokeSafe();
        client_.Run(random_.Between(0.1f, longest));
        client_.LogIn();
        KestrowLib::ConnectionEvents::OnLoginComplete.InvokeSafe();
    }
    /// The player does nothing, then takes the seat back.
    void Sleep(float longest) {
        client_.Run(random_.Between(0.f, longest));
        Publish(TandrelRudivirod::Domain::Signals::Game::ManualAutoMoveDeactivationSignal());
    }

private:
    template <class Signal>
    static void Publish(const Signal& signal) {
        ClientWithoutScreen::Get<Kestrow::SDK::React::ISignalBus>().Publish(signal);
    }

    ClientWithoutScreen& client_;
    engine::Random random_;
};

}  // namespace test_support
