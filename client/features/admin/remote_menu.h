#pragma once

#include "client/features/admin/admin_menu.h"
#include "client/features/admin/net/net_actor.h"
#include "engine/console/console.h"

namespace KestrowLib {

/// "Remote admin client": the program of administrators that this game connects to, and whether it may hear the log.
class AdminRemoteClientMenu : public AdminMenuCategory<AdminRemoteClientMenu> {
public:
    static constexpr const char *MENU_TITLE = "Remote admin client",
                                *MENU_TEMPLATE = "AdminMenu/Menus/RemoteAdminClientMenu";
    static constexpr char STATUS_NOT_CONNECTED[] = "Not connected", STATUS_CONNECTED[] = "Connected";

    static void Describe(engine::ClassBuilder<AdminRemoteClientMenu>& type);
    void OnOpen() override;

    /// The one connection of the game, which outlives the panel.
    static NetActorClient& Client();
    /// To a numeric address. False when the player is no administrator.
    static bool Connect(const std::string& host, int port);
    static void Disconnect();

    /// The other side says whether it wants the log.
    static void HandleMessage(const INetMessage& message);
    /// A line of the log, if the player allows it.
    static void SendRemoteMessage(const std::string& message, const std::string& trace, engine::LogKind type);
    static engine::Table CreateDataForMessage(const std::string& message, const std::string& trace,
                                              engine::LogKind type);

private:
    static constexpr std::uint32_t InfoColor = 0x7BE0AE, WarningColor = 0xFFC94A, ErrorColor = 0xFF8FB1;

    void Connect();
    void OnConnected() { SetStatus(STATUS_CONNECTED); }
    void OnClosed() { SetStatus(STATUS_NOT_CONNECTED); }
    void OnConnectionError(const std::exception& error) { SetStatus(error.what(), ErrorColor); }
    void Keep();
    void SetStatus(const std::string& text, std::uint32_t color = InfoColor);

    engine::Ref<AdminRow> status_, host_, port_, autoConnect_, remoteLog_;
};

}  // namespace KestrowLib
