#pragma once

#include <map>

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_chat_service.h"
#include "client/base/core/react/event.h"
#include "client/features/chat/history/chat_cache_controller.h"
#include "client/features/chat/messages/message_item.h"
#include "client/servers/net/connection/i_game_server_connection.h"
#include "client/servers/net/facade/i_game_server_client.h"

namespace KestrowLib {

/// Speaks the chat's part of the game server's language. What arrives goes to the message manager, through which the
/// screens of the chat also send.
class ChatClient : public IChatService {
public:
    static ChatClient& Get();
    /// Once the services are there.
    void Start();

    /// To one account, or to everybody with 0. Nothing is shown before the server sends it back. False without a line.
    bool Send(std::int64_t receiver, const std::string& message, const engine::Table& meta);
    /// So many lines of the talk with that account: the newest; those older than `until`; or those newer than `from`.
    /// From this device when it has them all and may be asked.
    void RequestHistory(std::int64_t partner, std::int32_t limit, std::int64_t from, std::int64_t until,
                        bool checkDisk);

    bool ChatSubscribed() const override;
    bool IsChatEnabled() const override;
    void SetIsChatEnabled(bool isEnabled) override;
    /// The player has turned it on or off.
    Kestrow::SDK::React::Event<> OnSwitched;
    /// For those who don't say whom they talk to.
    void SendChatMessage(const std::string& message, const engine::Table& meta) override {
        Send(receiverId_, message, meta);
    }
    void StartPrivateChat(std::int64_t receiver) override { receiverId_ = receiver; }
    void StopPrivateChat() override { receiverId_ = 0; }
    std::int64_t Receiver() const { return receiverId_; }
    void RequestPrivateChat() override;
    void RequestPrivateChatHistory(std::int32_t limit, std::int64_t from, std::int64_t until, bool checkDisk) override {
        RequestHistory(receiverId_, limit, from, until, checkDisk);
    }
    void ForgetPlayer() override;
    void OnChatSystemMessage(const GenericSystemMessage& message) override;
    void OnChatTutorialMessage(std::int64_t userId, const std::string& userName, const std::string& message) override;

private:
    void OnMessage(const engine::GameServerObject& message);
    void OnConversations(const engine::GameServerObject& answer);
    void OnHistory(const engine::GameServerObject& answer);

    IOC::ServiceBridge<IGameServerClient> server_;
    IOC::ServiceBridge<IGameServerConnection> connection_;
    std::int64_t receiverId_ = 0;
    /// What the server was asked for last, by the partner: its answers don't say it all.
    std::map<std::int64_t, ChatCacheController::Request> asked_;
};

}  // namespace KestrowLib
