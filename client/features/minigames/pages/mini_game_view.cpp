#include "client/features/minigames/pages/mini_game_view.h"

#include <utility>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/text/open_utils.h"
#include "client/features/campaigns/engine/campaign_manager.h"
#include "client/screens/legacy_ui/menus/popup_menu_options.h"
#include "client/servers/native/keyboard.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;

void WidgetMiniGameView::OnAwake() {
    Node::OnAwake();
    sprite_ = Get<engine::SpriteRenderer>();
    buttonEditUrl_ = OnChildTouched("ButtonEditUrl", [this] { EditUrl(); });
    buttonToggleColor_ = OnChildTouched("ButtonToggleColor", [this] { ToggleColor(); });
    ShowTools(false);
}

void WidgetMiniGameView::OnStart() {
    Node::OnStart();
    UpdateHandlers::RegisterUpdateCallback(*this);
    AddEventListener<&WidgetMiniGameView::OnCampaignStarted>(this);
    AddEventListener<&WidgetMiniGameView::OnCampaignFinished>(this);
}

void WidgetMiniGameView::OnDie() {
    HideForCampaign(false);
    Node::OnDie();
}

void WidgetMiniGameView::OnCampaignStarted(const Kestrow::SDK::Campaign::CampaignStarted&) { HideForCampaign(true); }
void WidgetMiniGameView::OnCampaignFinished(const Kestrow::SDK::Campaign::CampaignFinished&) { HideForCampaign(false); }

void WidgetMiniGameView::HideForCampaign(bool hide) {
    if (std::exchange(isHiddenForCampaign_, hide) == hide) return;
    SimpleMutex& lock = SceneMutexes::Current().MiniGame;
    hide ? lock.Acquire() : lock.Release();
}

void WidgetMiniGameView::Show(const std::string& minigameUid) {
    ClosePopup<PopupMenuOptions>();  // the page would wait behind it
    Utils::OpenMiniGameView(MinigameType::MiniGameLobby, minigameUid, &Transform(), {},
                            PopupCallback::Of<&WidgetMiniGameView::OnMiniGameOpen>(this));
}

void WidgetMiniGameView::OnMiniGameOpen(Popup& popup) {
    minigamePopup_ = dynamic_cast<PopupMiniGameWebview*>(&popup);
    ShowTools(minigamePopup_ && IGameClient::Current().IsPlayerAdmin());
}

void WidgetMiniGameView::ShowTools(bool show) {
    SetActive(buttonEditUrl_, show);
    SetActive(buttonToggleColor_, show);
}

void WidgetMiniGameView::OnUpdate() {
    Node::OnUpdate();
    if (buttonEditUrl_ && buttonEditUrl_->IsActive() && !minigamePopup_) ShowTools(false);
    if (!sprite_ || debugToggled_) return;
    const bool isOpen = SceneMutexes::Current().MiniGame.IsOpen();
    sprite_->SetAlpha(isOpen && KWLog::IsEnabled(CommonLogCategories::WebViewVerbose) ? 1 : 0);
}

/// What is opened by hand is no longer this view's minigame.
void WidgetMiniGameView::EditUrl() {
    if (!minigamePopup_) return;
    const auto onAnswer = [this](UI::KeyboardReturnType type, const std::string& address) {
        if (minigamePopup_ && type == UI::KeyboardReturnType::Submit) minigamePopup_->SetCurrentUrl(address);
        minigamePopup_ = nullptr;
    };
    UI::Keyboard::Input(minigamePopup_->CurrentUrl(), {*this, onAnswer});
}

void WidgetMiniGameView::ToggleColor() {
    debugToggled_ = !debugToggled_;
    if (sprite_) sprite_->SetColor(debugToggled_ ? engine::Color{0.4f, 0.4f, 0, 0.5f} : engine::Color{1, 1, 1, 0});
}

}  // namespace KestrowLib
