#pragma once

#include <memory>
#include <string>

#include "client/screens/web_pages/popup_webview.h"

namespace KestrowLib {

/// A minigame that is a page of the content server. The page gets the player's login as the event "token", and may say:
///   app://minigame?type=close
///   app://minigame?type=noCurrency&value=coins      the player is short of them
/// As a popup it is like any other. The minigame of an older lobby is part of that: it is seen as long as no view lies
/// on top, and nothing holds SceneMutexes::MiniGame, as popups and campaigns do.
class PopupMiniGameWebview : public PopupWebview {
public:
    static constexpr const char* MiniGameUrl = "html5/minigames/index.html";
    static constexpr const char* MiniTandrelSlotUrl = "html5/minitandrelslots/index.html";

    static void Describe(engine::ClassBuilder<PopupMiniGameWebview>& type);

    /// In whichever scene is on.
    static void Open(const std::string& minigameUid);
    /// With all that the page has to know of the game.
    static std::string BuildUrl(const char* page, const std::string& minigameUid);

    void Init(MinigameType type, const std::string& minigameUid);
    /// "type" and "uid".
    void ShowData(const engine::Table& data) override;

    void ChangeVisibility(bool visible) override;

protected:
    void OnLateUpdate() override;
    void OnPopupNewVisibilityChanged(Popup& popup, bool visible) override;
    void OnPageMissing() override {
        if (IsOwnPopup()) PopupWebview::OnPageMissing();
    }
    bool ShouldAddToPopupCount() const override { return IsOwnPopup(); }
    bool AffectsMiniGame() const override { return false; }

private:
    bool IsOwnPopup() const { return type_ == MinigameType::MiniGamePopup; }
    void UpdateVisibility();
    void OnLoaded(Kestrow::SDK::WebView::IWebViewClient& client, int status, const std::string& error);
    void HandleMessageReceived(const std::string& path, const Kestrow::SDK::WebView::IWebViewMessage::Data& parameters);
    void ProcessNoCurrency(bool coins);

    MinigameType type_ = MinigameType::MiniGamePopup;
    std::shared_ptr<Kestrow::SDK::Services::WebView::IWebViewInteraction> interaction_;
};

}  // namespace KestrowLib
