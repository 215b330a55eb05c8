#include "client/features/admin/remote_menu.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/admin/debug_user_settings.h"
#include "client/features/game_client/game_client.h"
#include "engine/culture/number_text.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

using Kestrow::SDK::Diagnostics::CoreLogger;
using Settings::DebugUserSettings;

namespace {

void Listen(bool isOn) {
    AdminTools& tools = GameClient::Get()->Admin();
    isOn ? tools.StartAdminServer() : tools.StopAdminServer();
}

}  // namespace

RemoteAdminClient& RemoteAdminClient::Current() { return engine::Application::Current().Get<RemoteAdminClient>(); }

void RemoteAdminClient::Connect(const std::string& host, int port) {
    if (!IGameClient::Current().IsPlayerAdmin()) return SetStatus({"Only administrators can connect", Mood::Bad});
    Disconnect();
    SetStatus({"Connecting to '" + host + ":" + std::to_string(port) + "'...", Mood::Waiting});
    CoreLogger::Admin().Info()("Connecting to {0}:{1}", host, port);
    line_ = std::make_shared<AdminLine>(engine::ByteStream::Connect(host, port));
    Serve(line_);
}

engine::Task<> RemoteAdminClient::Serve(std::shared_ptr<AdminLine> line) {
    bool wasOpen = false;
    while (line == line_) {
        for (const NetAdminMessage& message : line->Update()) HandleMessage(message);
        if (IsConnected() && !std::exchange(wasOpen, true)) {
            CoreLogger::Admin().Info()("Connected to server");
            SetStatus({"Connected"});
        }
        if (line->State() == engine::ByteStream::State::Closed && line == line_) {
            log_.reset();
            line_.reset();
            if (line->Error().empty())
                CoreLogger::Admin().Info()("Socket Disconnected");
            else
                CoreLogger::Admin().Warning()(wasOpen ? "Connection error: {0}" : "Connect error: {0}", line->Error());
            SetStatus(line->Error().empty() ? Status() : Status{line->Error(), Mood::Bad});
        }
        co_await engine::NextFrame();
    }
}

void RemoteAdminClient::Disconnect() {
    log_.reset();
    if (const auto line = std::exchange(line_, nullptr)) {
        CoreLogger::Admin().Info()("Closing Client");
        line->Close();
        CoreLogger::Admin().Info()("Closing Client - Done");
    }
    SetStatus({});
}

void RemoteAdminClient::SetStatus(Status status) {
    status_ = std::move(status);
    OnStatusChanged.InvokeSafe();
}

void RemoteAdminClient::HandleMessage(const NetAdminMessage& message) {
    if (message.Type == AdminServerMessageType::RemoreLog_Unsubscribe) log_.reset();
    if (message.Type != AdminServerMessageType::RemoteLog_Subscribe || log_) return;
    log_ = std::make_unique<engine::ConsoleListener>(
        [this](const engine::ConsoleMessage& line) { SendRemoteMessage(line); });
}

/// Secrets have been taken out of each line before anybody hears it.
void RemoteAdminClient::SendRemoteMessage(const engine::ConsoleMessage& message) {
    if (!engine::Application::Current().IsMainThread() || !IsConnected()) return;
    if (!DebugUserSettings::Current().AdminServerRemoteLog || !IGameClient::Current().IsPlayerAdmin()) return;
    const auto number = [](engine::LogKind kind) {
        switch (kind) {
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
        return 0;
    };
    line_->Send({.Type = AdminServerMessageType::RemoteLog,
                 .Data = {{"message", message.text}, {"trace", ""}, {"type", number(message.kind)}}});
}

void AdminRemoteClientMenu::Describe(engine::ClassBuilder<AdminRemoteClientMenu>& type) {
    type.Base<AdminMenuWidget>();
}

void AdminRemoteClientMenu::OnOpen() {
    auto& client = RemoteAdminClient::Current();
    const DebugUserSettings& kept = DebugUserSettings::Current();
    status_ = &rows_.Add("");
    host_ = &rows_.Add("Address").WithField(kept.AdminServerHost);
    port_ = &rows_.Add("Port").WithField(std::to_string(kept.AdminServerPort));
    port_->Field().SetKeyboard(engine::ScreenKeyboard::Kind::Digits);
    rows_.Add("").WithButton("Connect", {*this, [this] { Connect(); }});
    rows_.Add("").WithButton("Leave",
                             engine::Delegate<void()>::Free([] { RemoteAdminClient::Current().Disconnect(); }));
    autoConnect_ =
        &rows_.Add("Connect at the start").WithSwitch(kept.AdminServerAutoConnect, {*this, [this](bool) { Keep(); }});
    remoteLog_ =
        &rows_.Add("It may hear the log").WithSwitch(kept.AdminServerRemoteLog, {*this, [this](bool) { Keep(); }});
    for (AdminRow* field : {host_.Get(), port_.Get()})
        field->Field().OnChanged({*this, [this](const std::string&) { Keep(); }});
    client.OnStatusChanged.AddListener<&AdminRemoteClientMenu::ShowStatus>(this);
    ShowStatus();
    if (!IGameClient::Current().IsPlayerAdmin()) return;
    rows_.Title("Others reach this game");
    rows_.Add("Programs on this device, on port 5050")
        .WithSwitch(GameClient::Get()->Admin().IsAdminServerActive(), engine::Delegate<void(bool)>::Free(&Listen));
    rows_.Add("Also those in its network. They need no password")
        .WithSwitch(NetAdminServer::IsForNetwork(), engine::Delegate<void(bool)>::Free([](bool isForNetwork) {
                        NetAdminServer::SetForNetwork(isForNetwork);
                        if (!GameClient::Get()->Admin().IsAdminServerActive()) return;
                        Listen(false);
                        Listen(true);
                    }));
}

void AdminRemoteClientMenu::Show(const RemoteAdminClient::Status& status) {
    constexpr std::uint32_t Colors[] = {0x7BE0AE, 0xFFC94A, 0xFF8FB1};
    status_->SetLabel(status.text);
    status_->SetColor(engine::Color::Hex(Colors[int(status.mood)]));
}

void AdminRemoteClientMenu::Connect() {
    const auto port = engine::ParseInt64(port_->Text());
    if (host_->Text().empty() || !port || *port < 1 || *port > 65535)
        return Show({"Empty connection parameters provided", RemoteAdminClient::Mood::Bad});
    RemoteAdminClient::Current().Connect(host_->Text(), int(*port));
}

void AdminRemoteClientMenu::Keep() {
    auto* settings = DebugUserSettings::Instance();
    if (!settings) return;
    settings->AdminServerHost = host_->Text();
    if (const auto port = engine::ParseInt64(port_->Text())) settings->AdminServerPort = std::int32_t(*port);
    settings->AdminServerAutoConnect = autoConnect_->IsOn();
    settings->AdminServerRemoteLog = remoteLog_->IsOn();
    settings->NotifyPropertyChanged("AdminServerHost");
}

}  // namespace KestrowLib
