#pragma once

#include <memory>
#include <string>

#include "client/screens/web_pages/popup_webview.h"

namespace KestrowLib {

/// A minigame that is a page of the content server. The page gets the player's login as the event "token", and may say:
///   app://minigame?type=close
///   app://minigame?type=noCurrency&value=coins      the player is short of them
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

private:
    void OnLoaded(Kestrow::SDK::WebView::IWebViewClient& client, int status, const std::string& error);
    void HandleMessageReceived(const std::string& path, const Kestrow::SDK::WebView::IWebViewMessage::Data& parameters);
    void ProcessNoCurrency(bool coins);

    std::shared_ptr<Kestrow::SDK::Services::WebView::IWebViewInteraction> interaction_;
};

}  // namespace KestrowLib
