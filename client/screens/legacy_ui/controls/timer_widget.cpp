#include "client/screens/legacy_ui/controls/timer_widget.h"

#include <algorithm>

#include "client/base/core/extensions/ranges.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/render/text_renderer.h"

std::vector<engine::EnumValue> TimeUtils::EnumNames(DisplayType*) {
    constexpr const char* Names[] = {"Seconds",
                                     "SecondsNoZeros",
                                     "MinutesSeconds",
                                     "MinutesSecondsNoZeros",
                                     "HoursMinutesSeconds",
                                     "DaysHoursMinutesSeconds",
                                     "Days",
                                     "DaysNoZeros",
                                     "HoursMinutesSecondsSpecial",
                                     "OneDataLocalized",
                                     "WithZerosLettersAndDoublePoints",
                                     "IgnoreZeros"};
    std::vector<engine::EnumValue> values;
    for (const char* name : Names) values.push_back({name, int(values.size())});
    return values;
}

namespace KestrowLib {

std::vector<engine::EnumValue> EnumNames(TimerWidget::ProgressDirection*) { return {{"Left", 0}, {"Right", 1}}; }

void TimerWidget::Describe(engine::ClassBuilder<TimerWidget>& type) {
    type.Base<Widget>()
        .Field("runOnAwake", &TimerWidget::runOnAwake_)
        .Field("isLooping", &TimerWidget::isLooping_)
        .Field("useProgressShader", &TimerWidget::useProgressShader_)
        .Field("labelIsOnScenes", &TimerWidget::labelIsOnScenes_)
        .Field("displayMode", &TimerWidget::displayMode_)
        .Field("defaultTime", &TimerWidget::defaultTime_)
        .Field("direction", &TimerWidget::direction_);
}

engine::TextRenderer* TimerWidget::FindLabel() const {
    auto* const scene = labelIsOnScenes_ ? CurrentScene::Get() : nullptr;
    auto* const named =
        scene ? dynamic_cast<engine::TextRenderer*>(scene->GetChildLabel(LABEL_NAME)) : GetChildLabel(LABEL_NAME);
    return named ? named : Extensions::MiscExt::GetFirstOrDefault(Object().GetAllInTree<engine::TextRenderer>(true));
}

void TimerWidget::OnAwake() {
    Widget::OnAwake();
    if (useProgressShader_) {
        auto* shader = Object().Get<CustomShader>();
        if (!shader) shader = &Object().Add<CustomShader>();
        alpha_ = shader->SetParam(std::make_shared<CustomShader::CustomParam>("_Alpha", 0.f));
    }
    label_ = FindLabel();
    if (running_) Show(seconds_);  // since before it was switched on
    UpdateHandlers::RegisterUpdateCallback(*this);
}

void TimerWidget::OnStart() {
    Widget::OnStart();
    if (runOnAwake_) ResetTimer();
}

void TimerWidget::ResetTimer() {
    const std::int64_t now = TimeUtils::CurrentTimeMillis();
    Init(now, now + defaultTime_);
}

std::int64_t TimerWidget::TimeLeft() const {
    return std::max<std::int64_t>(0, endTime_ - TimeUtils::CurrentTimeMillis());
}

void TimerWidget::Init(std::int64_t startTime, std::int64_t endTime, ProgressDirection direction) {
    startTime_ = startTime;
    endTime_ = endTime;
    direction_ = direction;
    running_ = true;
    Show(TimeLeft() / 1000);
}

void TimerWidget::Show(std::int64_t seconds) {
    seconds_ = seconds;
    if (label_) label_->SetText(TimeUtils::ParseTime(seconds, displayMode_));
}

void TimerWidget::OnUpdate() {
    Widget::OnUpdate();
    if (!running_) {
        if (isLooping_) ResetTimer();
        return;
    }
    const std::int64_t left = TimeLeft();
    if (alpha_ && Duration() > 0) {
        const float part = std::min(1.f, float(left) / float(Duration()));
        alpha_->SetFloatVal(direction_ == ProgressDirection::Left ? part : 1 - part);
    }
    if (left / 1000 != seconds_) {
        Show(left / 1000);
        OnUpdateSec(seconds_);
    }
    // Whoever hears of the last second or of the end may start the next countdown.
    if (left > 0 || TimeLeft() > 0 || !running_) return;
    running_ = false;
    OnEnd();
}

}  // namespace KestrowLib
