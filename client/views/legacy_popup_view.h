#pragma once

#include "client/legacy_ui/popups/popup.h"
#include "client/views/base_ui_view.h"
#include "engine/render/canvas.h"
#include "engine/render/sprite_renderer.h"

namespace Kestrow::SDK::Views {

/// Shows an older popup as a view, so that it comes in turn with the newer screens. Hosts are stacked, each with a
/// scene of its own:
///   views->CreateViewRequest<LegacySpritePopupView, PopupGift>()
///       ->AddViewParameter("InitAction", LegacyPopupAction({*this, [gift](auto& popup) { … }}))
/// Parameters: "PopupPath", the folder of the popup's template; "InitAction", once it is on; "CloseAction", as it
/// closes; "Position", its place in the world; "DimStyle", "Dark" for a darker shade behind it.
class LegacySpritePopupView : public BaseUIView {
public:
    static void Describe(engine::ClassBuilder<LegacySpritePopupView>& type);

    engine::Task<> InitializeLegacy(const engine::Type& popup, const ViewParameters& parameters) override;
    engine::Task<> ExecuteIntroAnimation() override;
    engine::Task<> ExecuteOutroAnimation() override;

protected:
    void OnAwake() override;
    void OnDie() override;

private:
    void PutInFront();
    void OnPopupClosed(const KestrowLib::PopupClosedEvent& event);
    /// Only the one in front shows the shade that its popup brings.
    static void RefreshActiveViewStates();

    engine::Ref<KestrowLib::Popup> popup_;
    KestrowLib::Popup::Callback initAction_, onDestroy_;
    engine::Ref<engine::Canvas> canvas_;  ///< of the shade
    engine::Ref<engine::ShapeRenderer> panelImage_;
    bool isLeaving_ = false;
};
using LegacyPopupAction = KestrowLib::Popup::Callback;

/// Where the popups of this game lie, as a "PopupPath".
struct LegacyPopupViewConstants {
    static std::string GetGamePath();
};

}  // namespace Kestrow::SDK::Views
