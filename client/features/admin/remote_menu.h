#pragma once

#include "client/features/admin/admin_line.h"
#include "client/features/admin/admin_menu.h"
#include "engine/console/console.h"

namespace KestrowLib {

/// The one line from this game to a remote program of administrators, which may ask for the log. It outlives the panel.
class RemoteAdminClient : public virtual engine::Tracked {
public:
    static RemoteAdminClient& Current();

    enum class Mood { Good, Waiting, Bad };
    struct Status {
        std::string text = "Not connected";
        Mood mood = Mood::Good;
    };

    Kestrow::SDK::React::Event<> OnStatusChanged;
    const Status& GetStatus() const { return status_; }
    bool IsConnected() const { return line_ && line_->State() == engine::ByteStream::State::Open; }

    /// Only to a numeric address, and only for administrators.
    void Connect(const std::string& host, int port);
    void Disconnect();

private:
    engine::Task<> Serve(std::shared_ptr<AdminLine> line);
    void SetStatus(Status status);
    void HandleMessage(const NetAdminMessage& message);
    void SendRemoteMessage(const engine::ConsoleMessage& message);

    std::shared_ptr<AdminLine> line_;
    std::unique_ptr<engine::ConsoleListener> log_;
    Status status_;
};

/// "Remote admin client": whom it connects to, and whether it may hear the log.
class AdminRemoteClientMenu : public AdminMenuCategory<AdminRemoteClientMenu> {
public:
    static void Describe(engine::ClassBuilder<AdminRemoteClientMenu>& type);
    void OnOpen() override;

private:
    void Connect();
    void Keep();
    void ShowStatus() { Show(RemoteAdminClient::Current().GetStatus()); }
    void Show(const RemoteAdminClient::Status& status);

    engine::Ref<AdminRow> status_, host_, port_, autoConnect_, remoteLog_;
};

}  // namespace KestrowLib
