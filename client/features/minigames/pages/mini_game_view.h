#pragma once

#include <string>

#include "client/features/minigames/pages/popup_minigame_webview.h"
#include "client/screens/legacy_ui/widgets/button.h"

namespace Kestrow::SDK::Campaign {
struct CampaignStarted;
struct CampaignFinished;
}  // namespace Kestrow::SDK::Campaign

namespace KestrowLib {

/// Where an older lobby has its minigame, a page of the web. Here the page is part of the lobby: it gives way to
/// whatever comes in front, and is back afterwards. Administrators see "ButtonEditUrl", which sends the page elsewhere,
/// and "ButtonToggleColor", which shows this place.
class WidgetMiniGameView : public Node {
public:
    static void Describe(engine::ClassBuilder<WidgetMiniGameView>& type) { type.Base<Node>(); }

    /// The view of the scene which is on, if it has one.
    static WidgetMiniGameView* Find() { return GetWidget<WidgetMiniGameView>("WidgetMiniGameView"); }
    void Show(const std::string& minigameUid);

    /// For Utils::OpenMiniGameView.
    void OnMiniGameOpen(Popup& popup);

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDie() override;

private:
    void OnCampaignStarted(const Kestrow::SDK::Campaign::CampaignStarted& event);
    void OnCampaignFinished(const Kestrow::SDK::Campaign::CampaignFinished& event);
    /// This view asks for it once at most, and takes it back with its end: its scene may go in the midst of a campaign.
    void HideForCampaign(bool hide);
    void ShowTools(bool show);
    void EditUrl();
    void ToggleColor();

    bool debugToggled_ = false;
    bool isHiddenForCampaign_ = false;
    engine::Ref<engine::SpriteRenderer> sprite_;
    engine::Ref<Button> buttonEditUrl_, buttonToggleColor_;
    engine::Ref<PopupMiniGameWebview> minigamePopup_;
};

}  // namespace KestrowLib
