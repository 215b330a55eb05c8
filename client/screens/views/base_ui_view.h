#pragma once

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "client/screens/legacy_ui/input/input_events.h"
#include "client/screens/views/ui_view_service.h"
#include "engine/input/touch.h"

namespace Kestrow::SDK::Views {

/// A newer screen. It sits on the first child of the object "Root" of a scene that has the name of its class and is
/// listed in the scene settings:
///   class GiftView : public BaseUIView {
///   public:
///       static void Describe(engine::ClassBuilder<GiftView>& type) { type.Base<BaseUIView>().Field("label", …); }
///       engine::Task<> Initialize(const ViewParameters& parameters) override {
///           label_->SetLabelText("Gift.From", {parameters.Get<std::string>("Name")});
///           return BaseUIView::Initialize(parameters);
///       }
///   };
/// It comes and goes with the sequences that its scene names, or with those of all views.
class BaseUIView : public Behaviour::Actor, public IUIView {
public:
    static void Describe(engine::ClassBuilder<BaseUIView>& type);

    engine::Task<> Initialize(const ViewParameters& parameters) override;
    engine::Task<> InitializeLegacy(const engine::Type&, const ViewParameters&) override {
        return engine::Task<>::Done();
    }
    engine::Task<> ExecuteIntroAnimation() override;
    engine::Task<> ExecuteOutroAnimation() override;
    void OnInputOutOfView() override { Quit(); }
    /// The back key, while nothing lies in front of the view: like a tap beside it. False: it is for what lies behind.
    virtual bool OnBackKey() {
        OnInputOutOfView();
        return true;
    }

    /// Closes it. Ends when it is gone.
    engine::Task<> Quit() { return viewService_->CloseView(static_cast<const IUIView&>(*this)); }

protected:
    void OnAwake() override;

    using Sequencer = Tweening::Sequencer::TweenSequencer;
    using SequencerAsset = Tweening::Sequencer::TweenSequencerAsset;

    /// The sequences act on this object.
    void InitializeAnimations(engine::SceneObject& target);

    KestrowLib::IOC::ServiceBridge<IUIViewService> viewService_;

private:
    bool TakeBackKey();
    static engine::Task<> Play(engine::Ref<Sequencer> sequence, engine::Ref<Sequencer> beside);

    std::shared_ptr<const SequencerAsset> introAnimSequencerAsset_, outroAnimSequencerAsset_;
    engine::Ref<Sequencer> introSubsequence_, outroSubsequence_;  ///< play beside them
    engine::Ref<Sequencer> introAnimSequencer_, outroAnimSequencer_;
};

/// The ground of a view: a tap on it, beside what the view shows, is a tap beside the view. It can keep the older
/// widgets below from being touched.
class PanelInputActor : public Behaviour::Actor, public engine::ITouchHandler {
public:
    static void Describe(engine::ClassBuilder<PanelInputActor>& type);

    void Tapped(const engine::TouchEvent& event) override;

protected:
    void OnActiveChanged(bool active) override;

private:
    void OnLegacyInput(const KestrowLib::HandleInputValidateEvent& event);
    /// The popup that it belongs to was opened later, or it lies in a layer above, as short messages do.
    bool IsBehind(const KestrowLib::Widget* widget) const;

    KestrowLib::IOC::ServiceBridge<IUIViewService> viewService_;
    engine::Ref<BaseUIView> view_;
    bool forwardTouchToView_ = true;
    bool blockLegacyInput_ = false;
};

}  // namespace Kestrow::SDK::Views
