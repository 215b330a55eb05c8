#include "tests/lost_answers/fates.h"

namespace lost_answers {

using namespace std::chrono_literals;
using sandbox::CallMishap;

namespace {

constexpr const char* Nowhere = "http://127.0.0.1:9/";

bool IsMeant(const std::string& call, const sandbox::BackendCall& asked) {
    const std::size_t space = call.find(' ');
    if (space == call.npos || call.substr(0, space) != asked.method) return false;
    const std::string path = call.substr(space + 1);
    return path.ends_with('$') ? asked.path.ends_with(path.substr(0, path.size() - 1))
                               : asked.path.find(path) != asked.path.npos;
}

}  // namespace

Messenger::Messenger(test_support::StartedGame& game) : game_(game) {
    game.backend.Options().mishap = [this](const sandbox::BackendCall& call) { return Carry(call); };
    game.server.Network().faults.delay = [this](const auto&, const std::string& answer) { return Carry(answer); };
}

void Messenger::Expect(const std::string& call, Fate fate) {
    call_ = call;
    fate_ = fate;
    arrived_ = 0;
    const bool isForGameServer = call.find(' ') == call.npos;
    if (isForGameServer && fate == Fate::Unheard) FallSilent();
}

void Messenger::Rest() { Expect("", Fate::Calm); }

void Messenger::Update() {
    if (Now() > silentUntil_) game_.server.Network().faults.isStalled = false;
}

CallMishap Messenger::Carry(const sandbox::BackendCall& call) {
    using Kind = CallMishap::Kind;
    if (Now() < silentUntil_) return {.kind = Kind::Redirected, .url = Nowhere};
    if (!IsMeant(call_, call) || ++arrived_ > 1) return {};
    switch (fate_) {
        case Fate::Calm:
            return {};
        case Fate::Unheard:
            return {.kind = Kind::Redirected, .url = Nowhere};
        case Fate::Dead:
            FallSilent();
            return {.kind = Kind::Dropped};
        case Fate::Lost:
            return {.kind = Kind::Dropped};
        case Fate::Late:
            return {.delay = 70s};
        case Fate::Failed:
            return {.kind = Kind::Failed};
        default:
            return {.delay = 3s};
    }
}

std::optional<std::chrono::milliseconds> Messenger::Carry(const std::string& answer) {
    if (answer != call_ || ++arrived_ > 1) return 0ms;
    if (fate_ == Fate::Dead) FallSilent();
    if (fate_ == Fate::Dead || fate_ == Fate::Lost) return std::nullopt;
    if (fate_ == Fate::Late) return 12s;
    return fate_ >= Fate::Close ? 3s : 0ms;
}

void Messenger::FallSilent() {
    silentUntil_ = Now() + DeadSeconds;
    game_.server.Network().faults.isStalled = true;
}

double Messenger::Now() const { return game_.timeBefore + game_.app->Clock().PreciseTime(); }

}  // namespace lost_answers
