#include "client/features/minigames/pages/game_suppliers_view.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/screens/web_pages/widget_webview.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

using Kestrow::SDK::Diagnostics::CoreLogger;
using Kestrow::SDK::WebView::IWebViewClient;

void GameSuppliersView::Describe(engine::ClassBuilder<GameSuppliersView>& type) {
    type.Base<Actor>()
        .Inject(&GameSuppliersView::commands_)
        .Inject(&GameSuppliersView::interactions_)
        .Field("referenceRectTransform", &GameSuppliersView::referenceRectTransform_);
}

template <class Event>
void GameSuppliersView::Tell(const char* event, const char* line) {
    const auto tell = [this, line](const std::string& message, const engine::Table& data) {
        CoreLogger::GameSuppliers().Debug()(line, message);
        commands_->Trigger(Event(data));
    };
    interaction_->SubscribeEvent(event, {*this, tell});
}

void GameSuppliersView::Initialize(const std::string& url, const engine::Table& headers) {
    auto* const webview = Get<WidgetWebview>();
    if (!webview || !referenceRectTransform_)
        throw engine::EngineException(Object().Name() + " has no place for pages");
    webview_ = webview;
    webview->Init(*referenceRectTransform_, url, headers);
    webview->SetBackButtonEnabled(false);
    webview->SetBouncesEnabled(false);
    webview->SetTransparent(true);
    webview->SetShowSpinnerWhenLoading(false);
    webview->SetUseWideViewport(false);
    webview->OnWebViewLoadComplete +=
        Kestrow::SDK::WebView::LoadCompleteDelegate::Of<&GameSuppliersView::OnLoaded>(this);
    interaction_ = interactions_->BuildInteraction(*webview);
    Tell<GameSuppliersInsufficientCurrency>("insufficientCurrency", "InsufficientCurrency message received: {0}");
    Tell<GameSuppliersGoToLobby>("goToLobby", "GoToLobby message received: {0}");
    Tell<GameSuppliersGameReadyEvent>("gameReady", "gameReady message received: {0}");
    Tell<GameSuppliersBalanceChangedEvent>("balanceChanged", "balanceChanged message received: {0}");
}

void GameSuppliersView::OnLoaded(IWebViewClient&, int status, const std::string& error) {
    if (status >= 400)
        CoreLogger::GameSuppliers().Error()("GameSuppliersView error on load: {0} - code: {1}", error, status);
}

bool GameSuppliersView::Visible() const { return webview_ && webview_->Visible(); }

void GameSuppliersView::SetVisible(bool visible) {
    if (webview_ && webview_->Visible() != visible) webview_->SetVisible(visible);
}

engine::Task<> GameSuppliersView::SetVisibilityDelayed(bool visible) {
    co_await engine::NextFrame();
    SetVisible(visible);
}

void GameSuppliersView::ReloadView() {
    const auto log = [](bool success) {
        CoreLogger::GameSuppliers().Debug()("Reload view completed with success: {0}", success);
    };
    if (interaction_) interaction_->SendEvent("reload", {}, engine::Delegate<void(bool)>::Free(log));
}

void GameSuppliersView::OnStart() {
    Actor::OnStart();
    commands_->Trigger(GameSuppliersViewOpenEvent(*this));
}

void GameSuppliersView::OnDie() {
    HideWebView();
    if (interaction_) interaction_->Destroy();
    commands_->Trigger(GameSuppliersViewClosedEvent());
    Actor::OnDie();
}

}  // namespace KestrowLib
