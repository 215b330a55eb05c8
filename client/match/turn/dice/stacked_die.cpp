#include "client/match/turn/dice/stacked_die.h"

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation::Dices {

void StackedDie::Describe(ClassBuilder<StackedDie>& type) {
    type.Base<Actor>()
        .Field("dieImage", &StackedDie::dieImage_)
        .Field("dieValueSprites", &StackedDie::dieValueSprites_);
}

void StackedDie::SetValue(int value) {
    if (value < 1 || std::size_t(value) > dieValueSprites_.size()) {
        RudivirodLogger::Rudivirod().Error()("You are trying to set a value ({0}) that is not set at dieValueSprites",
                                             value);
        return;
    }
    if (dieImage_) dieImage_->SetSprite(dieValueSprites_[std::size_t(value) - 1]);
}

void StackedDie::Show() {
    if (std::exchange(shown_, true)) return;
    Object().SetActive(true);
    engine::KillTweensOf(Transform());
    Transform().SetLocalScale({0.4f, 0.4f, 1});
    engine::ScaleTo(Transform(), {1, 1, 1}, 0.18f).SetEase(engine::Ease::OutBack);
}

engine::Task<> StackedDie::Hide() {
    if (!std::exchange(shown_, false)) co_return;
    engine::KillTweensOf(Transform());
    co_await engine::ScaleTo(Transform(), {0, 0, 1}, 0.1f).Done();
    if (!shown_) Object().SetActive(false);
}

}  // namespace TandrelRudivirod::Presentation::Dices
