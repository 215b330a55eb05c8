#include "client/shell/progress_bar.h"

#include <algorithm>

#include "engine/app/application.h"

using namespace engine;

void ProgressBar::Describe(ClassBuilder<ProgressBar>& type) {
    type.Base<Component>().Field("fill", &ProgressBar::fill_).Field("margin", &ProgressBar::margin_);
}

void ProgressBar::Frame() {
    const float step = Application::Current().Clock().UnscaledDelta() * 1.5f;
    shown_ += std::clamp(std::clamp(progress_, 0.f, 1.f) - shown_, -step, step);
    const auto* track = Transform().AsRect();
    if (!track || !fill_) return;
    fill_->Object().SetActive(shown_ > 0);
    const float height = track->Size().y - 2 * margin_;
    fill_->SetSizeDelta({height + (track->Size().x - 2 * margin_ - height) * shown_, height});
}
