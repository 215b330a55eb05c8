/*
 * Connects the game to a remote admin program and sends it the lines of the console if it asks for
 * them. The connection and the console listener sit in one RemoteAdmin held by the application, so
 * they don't depend on an open panel. Incoming messages reach HandleMessage, which sets up or
 * drops the listener; each line then goes through Forward to SendRemoteMessage, which checks the
 * player's setting and rights. The panel edits the stored settings, shows the state of the
 * connection and lets administrators switch the game's own admin server.
 */
#include "client/features/admin/remote_menu.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/admin/debug_user_settings.h"
#include "client/features/admin/net/net_admin_server.h"
#include "client/features/game_client/game_client.h"
#include "client/servers/net/http/net_utils.h"
#include "engine/culture/number_text.h"

namespace KestrowLib {

using Settings::DebugUserSettings;

namespace {

constexpr int KeepAlifeSeconds = 30;

// HandleMessage is attached in the constructor and not in OnOpen, so opening the panel again
// doesn't make it hear each message twice.
struct RemoteAdmin {
    RemoteAdmin() {
        client.OnReceiveData.AddListener(
            engine::Delegate<void(const INetMessage&)>::Free(&AdminRemoteClientMenu::HandleMessage));
    }
    NetActorClient client{"Remote admin"};
    std::unique_ptr<engine::ConsoleListener> log;
};
RemoteAdmin& TheRemoteAdmin() { return engine::Application::Current().Get<RemoteAdmin>(); }

/// Secrets have been taken out of each line before anybody hears it.
void Forward(const engine::ConsoleMessage& line) {
    // Lines from other threads are dropped, not queued, and so are those that come while the
    // connection isn't open.
    if (engine::Application::IsMainThread() && AdminRemoteClientMenu::Client().IsOpen())
        AdminRemoteClientMenu::SendRemoteMessage(line.text, line.StackText(), line.kind);
}

void Listen(bool isOn) {
    AdminTools& tools = GameClient::Get()->Admin();
    isOn ? tools.StartAdminServer() : tools.StopAdminServer();
}

}  // namespace

NetActorClient& AdminRemoteClientMenu::Client() { return TheRemoteAdmin().client; }

bool AdminRemoteClientMenu::Connect(const std::string& host, int port) {
    // False means missing rights and nothing else. A connection that fails is reported through
    // OnConnectionError.
    if (!IGameClient::Current().IsPlayerAdmin()) return false;
    Client().Connect<NetAdminServer::NetAdminMessage>(NetUtils::ToIp(host), port, KeepAlifeSeconds);
    return true;
}

void AdminRemoteClientMenu::Disconnect() {
    // The listener goes first, so that lines written while closing aren't forwarded any more.
    // After a new connection the other side has to subscribe again.
    TheRemoteAdmin().log.reset();
    Client().Close();
}

void AdminRemoteClientMenu::HandleMessage(const INetMessage& message) {
    using Type = NetAdminServer::AdminServerMessageType;
    const auto* const request = dynamic_cast<const NetAdminServer::NetAdminMessage*>(&message);
    // Messages of another class are ignored.
    if (!request) return;
    auto& log = TheRemoteAdmin().log;
    if (request->MessageType == Type::RemoreLog_Unsubscribe) log.reset();
    // A repeated subscription keeps the listener that is there.
    if (request->MessageType == Type::RemoteLog_Subscribe && !log)
        log = std::make_unique<engine::ConsoleListener>(&Forward);
}

void AdminRemoteClientMenu::SendRemoteMessage(const std::string& message, const std::string& trace,
                                              engine::LogKind type) {
    // Asked anew for each line: turning the setting off silences the log at once, and turning it
    // on again resumes it without another subscription, as the listener stays.
    if (!DebugUserSettings::Current().AdminServerRemoteLog || !IGameClient::Current().IsPlayerAdmin()) return;
    Client().Send(NetAdminServer::NetAdminMessage(NetAdminServer::AdminServerMessageType::RemoteLog,
                                                  CreateDataForMessage(message, trace, type)));
}

engine::Table AdminRemoteClientMenu::CreateDataForMessage(const std::string& message, const std::string& trace,
                                                          engine::LogKind type) {
    // What is sent doesn't follow the order of the engine's enum, so a change there leaves the
    // messages as they are. A warning goes out as 2.
    const auto number = [type] {
        switch (type) {
            case engine::LogKind::Error:
                return 0;
            case engine::LogKind::Assert:
                return 1;
            case engine::LogKind::Warning:
                return 2;
            case engine::LogKind::Log:
                return 3;
            case engine::LogKind::Exception:
                return 4;
        }
        // For a value outside the five kinds, which then counts as an error.
        return 0;
    };
    return {{"message", message}, {"trace", trace}, {"type", number()}};
}

void AdminRemoteClientMenu::Describe(engine::ClassBuilder<AdminRemoteClientMenu>& type) {
    type.Base<AdminMenuWidget>();
}

void AdminRemoteClientMenu::OnOpen() {
    const DebugUserSettings& kept = DebugUserSettings::Current();
    status_ = &rows_.Add("");
    host_ = &rows_.Add("Address").WithField(kept.AdminServerHost);
    port_ = &rows_.Add("Port").WithField(std::to_string(kept.AdminServerPort));
    port_->Field().SetKeyboard(engine::ScreenKeyboard::Kind::Digits);
    rows_.Add("").WithButton("Connect", {*this, [this] { Connect(); }});
    rows_.Add("").WithButton("Leave", {*this, [this] {
                                           Disconnect();
                                           SetStatus(STATUS_NOT_CONNECTED);
                                       }});
    autoConnect_ =
        &rows_.Add("Connect at the start").WithSwitch(kept.AdminServerAutoConnect, {*this, [this](bool) { Keep(); }});
    remoteLog_ =
        &rows_.Add("It may hear the log").WithSwitch(kept.AdminServerRemoteLog, {*this, [this](bool) { Keep(); }});
    // Keep reads both fields and both switches, so the fields are connected once all four rows
    // exist.
    for (AdminRow* field : {host_.Get(), port_.Get()})
        field->Field().OnChanged({*this, [this](const std::string&) { Keep(); }});
    Client().OnConnected.AddListener<&AdminRemoteClientMenu::OnConnected>(this);
    Client().OnClosed.AddListener<&AdminRemoteClientMenu::OnClosed>(this);
    Client().OnConnectionError.AddListener<&AdminRemoteClientMenu::OnConnectionError>(this);
    // The connection may have been opened before this panel, in which case no OnConnected comes to
    // set the text.
    SetStatus(Client().IsOpen() ? STATUS_CONNECTED : STATUS_NOT_CONNECTED);
    // The rows below change who can reach this game, so other players don't get them.
    if (!IGameClient::Current().IsPlayerAdmin()) return;
    rows_.Title("Others reach this game");
    rows_.Add("Programs on this device, on port 5050")
        .WithSwitch(GameClient::Get()->Admin().IsAdminServerActive(), engine::Delegate<void(bool)>::Free(&Listen));
    rows_.Add("Also those in its network. They need no password")
        .WithSwitch(NetAdminServer::IsForNetwork(), engine::Delegate<void(bool)>::Free([](bool isForNetwork) {
                        NetAdminServer::SetForNetwork(isForNetwork);
                        // A server that is off stays off. A running one is stopped and started
                        // again after the change.
                        if (!GameClient::Get()->Admin().IsAdminServerActive()) return;
                        Listen(false);
                        Listen(true);
                    }));
}

void AdminRemoteClientMenu::SetStatus(const std::string& text, std::uint32_t color) {
    status_->SetLabel(text);
    status_->SetColor(engine::Color::Hex(color));
}

void AdminRemoteClientMenu::Connect() {
    const std::string host = host_->Text();
    const auto port = engine::ParseInt64(port_->Text());
    // Checked before the old connection is given up, so a typing error doesn't cut it. It also
    // keeps the cast to int below within range: "70000" is a number but ends here.
    if (host.empty() || !port || *port < 1 || *port > 65535)
        return SetStatus("Empty connection parameters provided", ErrorColor);
    // Comes before the next status, so that a "Not connected" set while the old connection closes
    // doesn't hide "Connecting to".
    Disconnect();
    SetStatus("Connecting to '" + host + ":" + std::to_string(*port) + "'...", WarningColor);
    if (!Connect(host, int(*port))) SetStatus("Only administrators can connect", ErrorColor);
}

void AdminRemoteClientMenu::Keep() {
    auto* settings = DebugUserSettings::Instance();
    if (!settings) return;
    settings->AdminServerHost = host_->Text();
    // Text that gives no number leaves the stored port as it was, while the host is stored as
    // typed.
    if (const auto port = engine::ParseInt64(port_->Text())) settings->AdminServerPort = std::int32_t(*port);
    settings->AdminServerAutoConnect = autoConnect_->IsOn();
    settings->AdminServerRemoteLog = remoteLog_->IsOn();
    settings->NotifyPropertyChanged("AdminServerHost");
}

}  // namespace KestrowLib
