#pragma once

#include <memory>
#include <string>

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/events/i_command_service.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/screens/web_pages/web_view_interaction.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib {

/// A supplier's game as a page in a rectangle of the screen, beside a WidgetWebview. What the page says is told as the
/// events below:
///   view->Initialize("https://…", {{"Authorization", "Bearer …"}});
///   view->ShowWebView();
class GameSuppliersView : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<GameSuppliersView>& type);

    /// Once.
    void Initialize(const std::string& url, const engine::Table& headers = {});
    void ShowWebView() { SetVisible(true); }
    void HideWebView() { SetVisible(false); }
    engine::Task<> SetVisibilityDelayed(bool visible);
    bool Visible() const;
    /// Asks the page to.
    void ReloadView();

protected:
    void OnStart() override;
    void OnDie() override;

private:
    template <class Event>
    void Tell(const char* event, const char* line);
    void SetVisible(bool visible);
    void OnLoaded(Kestrow::SDK::WebView::IWebViewClient& client, int status, const std::string& error);

    IOC::ServiceBridge<Events::ICommandService> commands_;
    IOC::ServiceBridge<Kestrow::SDK::Services::WebView::IWebViewInteractionService> interactions_;
    engine::Ref<engine::RectTransform> referenceRectTransform_;
    engine::Ref<Kestrow::SDK::WebView::IWidgetWebView> webview_;
    std::shared_ptr<Kestrow::SDK::Services::WebView::IWebViewInteraction> interaction_;
};

struct GameSuppliersViewOpenEvent : Events::IManagedEvent {
    explicit GameSuppliersViewOpenEvent(GameSuppliersView& view) : View(&view) {}
    GameSuppliersView* View;
};
struct GameSuppliersViewClosedEvent : Events::IManagedEvent {};

/// What a page has said, with its data.
struct GameSuppliersPageEvent : Events::IManagedEvent {
    explicit GameSuppliersPageEvent(engine::Table data) : Data(std::move(data)) {}
    const engine::Table Data;
};
struct GameSuppliersGameReadyEvent : GameSuppliersPageEvent {
    using GameSuppliersPageEvent::GameSuppliersPageEvent;
};
struct GameSuppliersBalanceChangedEvent : GameSuppliersPageEvent {
    using GameSuppliersPageEvent::GameSuppliersPageEvent;
};
struct GameSuppliersGoToLobby : GameSuppliersPageEvent {
    using GameSuppliersPageEvent::GameSuppliersPageEvent;
};
struct GameSuppliersInsufficientCurrency : GameSuppliersPageEvent {
    using GameSuppliersPageEvent::GameSuppliersPageEvent;
};

}  // namespace KestrowLib
