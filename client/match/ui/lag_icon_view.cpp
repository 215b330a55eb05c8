#include "client/match/ui/lag_icon_view.h"

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation {

void LagIconView::Describe(ClassBuilder<LagIconView>& type) {
    type.Base<ActorLifeCycle>()
        .Inject(&LagIconView::server_)
        .Field("lagIcon", &LagIconView::lagIcon_)
        .Field("loopDurationSeconds", &LagIconView::loopDurationSeconds_)
        .Field("loopCount", &LagIconView::loopCount_);
}

void LagIconView::OnAwake() {
    ActorBase::OnAwake();
    lagIcon_->SetAlpha(0);
}

void LagIconView::OnStart() {
    ActorBase::OnStart();
    server_->OnHighLag().AddListener<&LagIconView::ShowLagNotification>(this);
}

void LagIconView::ShowLagNotification() {
    RudivirodLogger::Rudivirod().Warning()("[ReconnectionHandler] High lag detected");
    if (!isShowing_) Blink();
}

engine::Task<> LagIconView::Blink() {
    isShowing_ = true;
    co_await engine::FadeTo(*lagIcon_, 1, loopDurationSeconds_).SetLoops(loopCount_, engine::LoopKind::Restart).Done();
    lagIcon_->SetAlpha(0);
    isShowing_ = false;
}

}  // namespace TandrelRudivirod::Presentation
