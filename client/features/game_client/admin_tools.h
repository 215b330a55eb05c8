#pragma once

#include <memory>
#include <string>

#include "client/base/core/ioc/service.h"
#include "client/base/core/neighbours/i_admin_menu.h"
#include "engine/base/ref.h"

namespace engine {
class SceneObject;
}

namespace KestrowLib {

/// Lets the programs of administrators reach this game over the network. Whoever resolves it gets one of their own.
class INetAdminServer : public IOC::IService, public IOC::IComponent {
public:
    static void Describe(engine::ClassBuilder<INetAdminServer>& type);

    /// Begins to listen.
    virtual void Init() = 0;
    virtual void Close() = 0;
    virtual bool IsListening() const = 0;

    bool EnableRemoteLog = true;  ///< it wants the lines of others
};

/// What administrators switch on and off in the game: a menu over all scenes, and the server that hears their programs.
/// Nobody else gets them, whatever is asked for.
class AdminTools : public IAdminMenu {
public:
    /// From the options.
    void Open(bool /*full*/, bool /*force*/) override { OpenAdminMenu(); }

    /// The menu shows. It is kept for the next run that it was open.
    bool EnableAdminMenu() const { return isMenuEnabled_; }
    void SetEnableAdminMenu(bool isEnabled);
    void ToggleAdminMenu() { SetEnableAdminMenu(!isMenuEnabled_); }
    void OpenAdminMenu();
    /// Forced: not by the player, who wants it back next time.
    void CloseAdminMenu(bool force = false);
    bool IsAdminMenuEnabled() const;

    void StartAdminServer();
    void StopAdminServer();
    bool IsAdminServerActive() const { return server_ && server_->IsListening(); }

    // Of that server. Without one nothing changes.

    bool IsRemoteLogActive() const { return server_ && server_->EnableRemoteLog; }
    void EnableRemoteLog(bool isEnabled);
    void ToggleRemoteLog() { EnableRemoteLog(!IsRemoteLogActive()); }

private:
    engine::Ref<engine::SceneObject> menu_;
    bool isMenuEnabled_ = false;
    std::shared_ptr<INetAdminServer> server_;
};

}  // namespace KestrowLib
