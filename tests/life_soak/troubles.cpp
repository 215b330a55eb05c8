#include "tests/life_soak/troubles.h"

#include "client/features/game_client/game_client.h"
#include "sandbox/backend/random_call_mishaps.h"
#include "sandbox/game_server/random_mishaps.h"

namespace life_soak {

const char* Troubles::Begin(engine::Random& random, const std::function<double()>& timeAway) {
    using Kind = sandbox::CallMishap::Kind;
    End();
    const int kind = random.Below(int(std::size(Names)));
    const auto seed = std::uint32_t(random.Below(1 << 30));
    if (kind == 0) CutLine();
    if (kind == 1) game_.server.Network().faults.isStalled = true;
    if (kind == 2) game_.server.Network().faults.refusesConnections = true, CutLine();
    if (kind == 3) Pause(timeAway());
    if (kind == 4) ledger_.callMishap = sandbox::RandomCallMishaps(0.3, seed);
    if (kind == 5) ledger_.commandMishap = sandbox::RandomMishaps(0.1, seed);
    if (kind == 6) ledger_.callMishap = [](const auto&) { return sandbox::CallMishap{.kind = Kind::Dropped}; };
    return Names[kind];
}

void Troubles::End() {
    game_.server.Network().faults = {};
    game_.server.Network().faults.delay = ledger_.Listener();
    ledger_.callMishap = {};
    ledger_.commandMishap = {};
}

void Troubles::CutLine() {
    const auto me = KestrowLib::IGameClient::Current().MySelf();
    if (const auto user = me ? game_.server.Network().FindUser(me->name) : nullptr) game_.server.Network().Cut(*user);
}

void Troubles::Pause(double seconds) {
    game_.app->Pause(true);
    game_.PassTime(seconds);
    game_.app->Pause(false);
}

}  // namespace life_soak
