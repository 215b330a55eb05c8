#pragma once

#include <string>
#include <vector>

#include "engine/net/multiplayer_client.h"
#include "sandbox/game_server/game_server.h"
#include "tests/support/started_game.h"

namespace test_support {

/// Somebody else in the lobby of the game that is tested, without a screen.
class OtherPlayer : public virtual engine::Tracked {
public:
    /// `link`: what the login says of the link that has led here.
    explicit OtherPlayer(StartedGame& game, const std::string& name = "bruno",
                         const engine::GameServerObject& link = {})
        : game_(game),
          client_(engine::MultiplayerClientFactory(
                      {.open = game.server.Network().MemoryConnector(), .clock = game.server.Options().clock})
                      .Create()) {
        client_->AddListener("extensionResponse", {*this, [this](const engine::MultiplayerEventPtr& event) {
                                                       const auto* cmd = event->parameters.Find<std::string>("cmd");
                                                       const auto* params =
                                                           event->parameters.Find<engine::GameServerObject>("params");
                                                       if (cmd && params && *cmd == "lobby.message")
                                                           heard.push_back(*params);
                                                   }});
        client_->Connect("sandbox", 1);
        Until([&] { return client_->IsConnected(); });
        client_->Send(engine::LoginRequest{name, "guest", game.server.Options().zone, link});
        Until([&] { return client_->MySelf() != nullptr; });
        client_->Send(engine::ExtensionRequest{"lobby.clientready", {}});
        Until([&] { return client_->LastJoinedRoom() != nullptr; });
    }

    /// To everybody, or to one account.
    void Say(const std::string& text, const std::string& language = "en", std::int64_t receiver = 0,
             const engine::GameServerObject& meta = nullptr) {
        engine::GameServerObject message{{"m", text}, {"l", language}};
        if (receiver > 0) message.Put("id", receiver);
        if (meta) message.Put("meta", meta);
        client_->Send(engine::ExtensionRequest{"lobby.message", message});
        Listen();
    }
    /// Takes in what others have said.
    void Listen() {
        Until([] { return false; }, 0.2);
    }
    void Send(const std::string& command, const engine::GameServerObject& params) {
        client_->Send(engine::ExtensionRequest{command, params});
        Until([] { return false; }, 0.2);
    }
    /// To the table where they sit.
    void SendToRoom(const std::string& command, const engine::GameServerObject& params) {
        client_->Send(engine::ExtensionRequest{command, params, client_->LastJoinedRoom()});
        Listen();
    }
    std::int64_t Account() const { return game_.server.People().FindByNickname(client_->MySelf()->name)->id; }

    std::vector<engine::GameServerObject> heard;

private:
    bool Until(const std::function<bool()>& condition, double seconds = 10) {
        return game_.Until(
            [&] {
                client_->ProcessEvents();
                return condition();
            },
            seconds);
    }

    StartedGame& game_;
    std::shared_ptr<engine::IMultiplayerClient> client_;
};

}  // namespace test_support
