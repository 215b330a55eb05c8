#include "client/screens/views/base_ui_view.h"

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/ioc/active_container.h"
#include "client/screens/legacy_ui/popups/native_dialog.h"
#include "client/screens/legacy_ui/popups/popup_generic.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/views/back_key.h"
#include "client/screens/views/legacy_popup_view.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/render/canvas.h"
#include "engine/render/sorting_layers.h"

namespace Kestrow::SDK::Views {
namespace {

using KestrowLib::HandleInputValidateEvent;
using KestrowLib::Events::GlobalEventManager;

constexpr const char* DEFAULT_INTRO_ANIM_PATH = "TweenSequences/DefaultViewIntroSequence";
constexpr const char* DEFAULT_OUTRO_ANIM_PATH = "TweenSequences/DefaultViewOutroSequence";

}  // namespace

void BaseUIView::Describe(engine::ClassBuilder<BaseUIView>& type) {
    type.Base<Actor>()
        .Implements<IUIView>()
        .Inject(&BaseUIView::viewService_)
        .Field("introAnimSequencerAsset", &BaseUIView::introAnimSequencerAsset_)
        .Field("outroAnimSequencerAsset", &BaseUIView::outroAnimSequencerAsset_)
        .Field("introSubsequence", &BaseUIView::introSubsequence_)
        .Field("outroSubsequence", &BaseUIView::outroSubsequence_);
}

void BaseUIView::OnAwake() {
    Actor::OnAwake();
    engine::Application::Current().Get<engine::Input>().OnBack(
        engine::Delegate<bool()>::Of<&BaseUIView::TakeBackKey>(this));
}

bool BaseUIView::TakeBackKey() {
    if (IsBelowAnother(*this)) return false;
    return KestrowLib::NativeDialog::IsShowing() || OnBackKey();  // the dialog lies in front
}

engine::Task<> BaseUIView::Initialize(const ViewParameters&) {
    InitializeAnimations(Object());
    return engine::Task<>::Done();
}

void BaseUIView::InitializeAnimations(engine::SceneObject& target) {
    const auto bind = [&](const std::shared_ptr<const SequencerAsset>& own, const char* common) {
        const auto asset = own ? own : engine::Application::Current().Assets().Load<const SequencerAsset>(common);
        if (!asset) throw engine::EngineException(std::string("The sequence of all views is missing: ") + common);
        return engine::Ref<Sequencer>(&Sequencer::BindAssetToGameObject(target, asset));
    };
    introAnimSequencer_ = bind(introAnimSequencerAsset_, DEFAULT_INTRO_ANIM_PATH);
    outroAnimSequencer_ = bind(outroAnimSequencerAsset_, DEFAULT_OUTRO_ANIM_PATH);
}

engine::Task<> BaseUIView::ExecuteIntroAnimation() { return Play(introAnimSequencer_, introSubsequence_); }

engine::Task<> BaseUIView::ExecuteOutroAnimation() { return Play(outroAnimSequencer_, outroSubsequence_); }

/// Ends with both, or with the view.
engine::Task<> BaseUIView::Play(engine::Ref<Sequencer> sequence, engine::Ref<Sequencer> beside) {
    std::vector<engine::Task<>> parts;
    if (sequence) parts.push_back(sequence->ExecuteAsync());
    if (beside) parts.push_back(beside->ExecuteAsync());
    try {
        co_await engine::WhenAll(std::move(parts));
    } catch (const engine::OperationCanceledException&) {
        // The view has gone meanwhile, and with it the reason to wait.
    }
}

void PanelInputActor::Describe(engine::ClassBuilder<PanelInputActor>& type) {
    type.Base<Actor>()
        .Inject(&PanelInputActor::viewService_)
        .Field("view", &PanelInputActor::view_)
        .Field("forwardTouchToView", &PanelInputActor::forwardTouchToView_)
        .Field("blockLegacyInput", &PanelInputActor::blockLegacyInput_);
}

void PanelInputActor::Tapped(const engine::TouchEvent& event) {
    const bool isOnPanelItself = event.under && &event.under->Object() == &Object();
    if (!forwardTouchToView_ || !isOnPanelItself) return;
    if (IUIView* const view = view_ ? view_.Get() : Get<IUIView>()) view->OnInputOutOfView();
}

void PanelInputActor::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    if (!blockLegacyInput_) return;
    if (active)
        GlobalEventManager::AddListener<&PanelInputActor::OnLegacyInput>(this);
    else
        GlobalEventManager::RemoveListener<&PanelInputActor::OnLegacyInput>(this);
}

bool PanelInputActor::IsBehind(const KestrowLib::Widget* widget) const {
    using engine::SortingLayers;
    const auto* const canvas = Object().GetInAncestors<engine::Canvas>();
    if (!widget || !canvas) return false;
    const auto* const popup = widget->Object().GetInAncestors<KestrowLib::Popup>();
    if (popup && popup->DefaultZ() > canvas->SortingOrder()) return true;
    const std::string layer = KestrowLib::Extensions::MiscExt::GetSortingLayer(widget->Object());
    return SortingLayers::IndexOf(layer) > SortingLayers::IndexOf(canvas->SortingLayer());
}

/// What lies over the view all the same: popups and dialogs of the older screens, and pages of the web.
void PanelInputActor::OnLegacyInput(const HandleInputValidateEvent& event) {
    using KestrowLib::PopupGeneric;
    using KestrowLib::PopupSystem;
    const auto* const scene = KestrowLib::CurrentScene::Get();
    event.Validate(IsBehind(event.Widget) || (scene && scene->IsAnyPopupWebviewOpen()) ||
                   viewService_->IsViewOpen<LegacySpritePopupView, PopupGeneric>() ||
                   viewService_->IsViewOpen<LegacySpritePopupView, PopupSystem>());
}

}  // namespace Kestrow::SDK::Views
