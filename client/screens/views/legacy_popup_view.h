#pragma once

#include "client/base/core/react/event.h"
#include "client/screens/legacy_ui/camera/anchors.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/views/base_ui_view.h"
#include "client/servers/settings/server/engine_constants_service.h"
#include "engine/gfx/render_texture.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/render/sprite_renderer.h"

namespace Kestrow::SDK::Views {

using LegacyPopupAction = KestrowLib::Popup::Callback;

/// Shows an older popup as a view, so that it comes in turn with the newer screens. Hosts are stacked, each with a
/// scene of its own:
///   views->CreateViewRequest<LegacySpritePopupView, PopupGift>()
///       ->AddViewParameter("InitAction", LegacyPopupAction({*this, [gift](auto& popup) { … }}))
/// Parameters: "PopupPath", the folder of the popup's template; "InitAction", once it is on; "CloseAction", as it
/// closes; "Position", its place in the world; "ScaleCanvas", which side of the screen the host's canvas fits, from 0,
/// its width, to 1, its height; "DimStyle", "Dark" for a darker scene behind it.
class BaseLegacyPopupView : public BaseUIView {
public:
    static void Describe(engine::ClassBuilder<BaseLegacyPopupView>& type);

    engine::Task<> InitializeLegacy(const engine::Type& popup, const ViewParameters& parameters) override;
    void Close() { QuitPopup(); }
    engine::Task<> QuitPopup();
    /// Until its popup is there. That has the key for itself then.
    bool OnBackKey() override { return !popup_; }

protected:
    void OnAwake() override;

    /// The popup is there, still switched off.
    virtual void PostInstantiate() {}
    /// Switches it on and lets whoever asked for it set it up.
    void ShowPopup();
    /// One of its anchors has no camera to keep to.
    virtual void OnKWAnchorMissingCamera(KestrowLib::KWAnchor&) {}

    engine::Ref<KestrowLib::Popup> popup_;
    engine::Ref<engine::Canvas> canvas_;  ///< of what is behind the popup

private:
    void OnPopupClosed(const KestrowLib::PopupClosedEvent& event);

    LegacyPopupAction initAction_, onDestroy_;
    bool isLeaving_ = false;
};

/// The host that all screens use. The first one turns the screen into a dimmed picture behind its popup, and what is in
/// front of that is drawn by its own camera; every later one lays a dim between the popups.
class LegacySpritePopupView : public BaseLegacyPopupView {
public:
    static void Describe(engine::ClassBuilder<LegacySpritePopupView>& type);

    engine::Task<> InitializeLegacy(const engine::Type& popup, const ViewParameters& parameters) override;
    engine::Task<> ExecuteIntroAnimation() override;
    engine::Task<> ExecuteOutroAnimation() override;

protected:
    void OnDie() override;
    void OnKWAnchorMissingCamera(KestrowLib::KWAnchor& anchor) override { anchorsToFix_.push_back(&anchor); }
    int PassOrder() const override { return -1002; }  // before canvases take the camera's size
    void Frame() override { FollowMainCamera(); }
    void LateFrame() override { FollowMainCamera(); }

private:
    static void RefreshActiveViewStates();
    void RefreshViewState(bool isFirst, bool isLast);
    void PutInFront();
    void DeactivateView();
    void EnableCamera();
    void DisableCamera(bool isLast);
    void FollowMainCamera();
    void FixAnchors();

    KestrowLib::IOC::ServiceBridge<TandrelRudivirod::Application::IEngineConstantsService> constants_;
    engine::Ref<engine::SpriteRenderer> panelImage_;  ///< the picture of the screen
    engine::Ref<engine::ShapeRenderer> dim_;          ///< in its place for later hosts
    engine::Ref<engine::Camera> spriteCamera_, mainCamera_;
    std::shared_ptr<engine::RenderTexture> renderTexture_;
    engine::Color dimColor_;
    std::vector<engine::Ref<KestrowLib::KWAnchor>> anchorsToFix_;
};

/// A simpler host: the popup comes and goes with the sequences of the newer views, over a plain dim.
class LegacyPopupView : public BaseLegacyPopupView {
public:
    static void Describe(engine::ClassBuilder<LegacyPopupView>& type);

    engine::Task<> ExecuteIntroAnimation() override;

protected:
    void PostInstantiate() override;
    virtual void AddDim();
};

/// Where the popups of this game lie, as a "PopupPath".
struct LegacyPopupViewConstants {
    static std::string GetGamePath();
};

}  // namespace Kestrow::SDK::Views
