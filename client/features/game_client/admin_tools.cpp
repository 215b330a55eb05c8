#include "client/features/game_client/admin_tools.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/screens/content/resources/redirector.h"
#include "engine/files/preferences.h"

namespace KestrowLib {
namespace {

constexpr char AdminMenuTemplate[] = "Prefabs/Admin/OldAdminMenu";

class NoAdminServer : public INetAdminServer {
public:
    void Init() override {}
    void Close() override {}
    bool IsListening() const override { return false; }
};

void RememberAdminMenu(bool isOpen) {
    engine::Application::Current().Get<engine::Preferences>().Set("adminmenu.wasopen", isOpen ? 1 : 0);
}

}  // namespace

void INetAdminServer::Describe(engine::ClassBuilder<INetAdminServer>& type) {
    type.With(IOC::ServiceAttribute().Null<NoAdminServer>());
}

void AdminTools::SetEnableAdminMenu(bool isEnabled) {
    if (isEnabled != isMenuEnabled_) isEnabled ? OpenAdminMenu() : CloseAdminMenu();
}

void AdminTools::OpenAdminMenu() {
    if (menu_ || !IGameClient::Current().IsPlayerAdmin()) return;
    const auto original = Redirector::LoadResource<engine::SceneObject>(AdminMenuTemplate);
    if (!original) return;
    menu_ = &IOC::ActiveContainer::Instantiate(original.get());
    menu_->MakePersistent();
    isMenuEnabled_ = true;
    RememberAdminMenu(true);
}

void AdminTools::CloseAdminMenu(bool force) {
    isMenuEnabled_ = false;
    if (!menu_) return;
    menu_->Destroy();
    menu_ = nullptr;
    if (!force) RememberAdminMenu(false);
}

bool AdminTools::IsAdminMenuEnabled() const { return isMenuEnabled_ && IGameClient::Current().IsPlayerAdmin(); }

void AdminTools::StartAdminServer() {
    if (!IGameClient::Current().IsPlayerAdmin()) return;
    if (!server_) server_ = IOC::ActiveContainer::ResolveComponent<INetAdminServer>();
    if (!server_->IsListening()) server_->Init();
}

void AdminTools::StopAdminServer() {
    if (!IsAdminServerActive()) return;
    server_->Close();
    server_.reset();
}

void AdminTools::EnableRemoteLog(bool isEnabled) {
    if (server_) server_->EnableRemoteLog = isEnabled;
}

}  // namespace KestrowLib
