#pragma once

#include "client/features/rewards/gifts/show_gift_service.h"
#include "engine/render/text_renderer.h"
#include "sandbox/rewards/gifts.h"
#include "tests/support/started_game.h"

/// The whole game with the sandbox's presents.
class RewardsGame : public test_support::StartedGame {
public:
    using StartedGame::StartedGame;

    sandbox::PlayerRecord& Record() {
        return *backend.Players().FindByAccount(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
    }
    sandbox::Account& Account() { return backend.Players().AccountOf(Record()); }
    std::string TextOf(const std::string& object) {
        const auto* const found = app->Scenes().FindObject(object);
        return found ? found->Get<engine::TextRenderer>()->Text() : "nothing";
    }
    void Wait(double seconds) { Run(seconds); }
    /// The server's days go by.
    void Sleep(std::int64_t days) {
        server.Options().clockStart += days * 86'400'000;
        app.wallClock->now += days * 86'400'000;
    }
};
