#pragma once

#include <cstdint>

#include "client/base/core/extensions/time_utils.h"
#include "client/screens/fx/effects/custom_shader.h"
#include "client/screens/legacy_ui/input/widget.h"

namespace TimeUtils {
std::vector<engine::EnumValue> EnumNames(DisplayType*);
}

namespace KestrowLib {

/// Counts down to a moment on this device's clock, in milliseconds since 1970. Its label is the child "LabelTimer", or
/// the first text below it.
///   timer->OnEnd = TimerWidget::EndCallback::Of<&Gift::OnReady>(this);
///   timer->Init(now, now + 90'000);
class TimerWidget : public Widget {
public:
    using EndCallback = engine::Delegate<void()>;
    /// Which way its gauge goes: empties, or fills.
    enum class ProgressDirection { Left, Right };
    static constexpr const char* LABEL_NAME = "LabelTimer";

    static void Describe(engine::ClassBuilder<TimerWidget>& type);

    void Init(std::int64_t startTime, std::int64_t endTime, ProgressDirection direction);
    void Init(std::int64_t startTime, std::int64_t endTime) { Init(startTime, endTime, direction_); }
    /// Again, for its usual time.
    void ResetTimer();

    bool IsCounting() const { return running_; }
    std::int64_t StartTime() const { return startTime_; }
    std::int64_t EndTime() const { return endTime_; }
    std::int64_t Duration() const { return endTime_ - startTime_; }
    /// Whole ones that are left.
    std::int64_t Seconds() const { return seconds_; }

    Kestrow::SDK::React::CallbackChain<> OnEnd;
    Kestrow::SDK::React::CallbackChain<std::int64_t> OnUpdateSec;

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    engine::TextRenderer* FindLabel() const;
    std::int64_t TimeLeft() const;
    void Show(std::int64_t seconds);

    bool runOnAwake_ = false;
    bool isLooping_ = false;
    bool useProgressShader_ = false;  ///< "_Alpha" of the CustomShader beside it shows how far it is
    bool labelIsOnScenes_ = false;
    TimeUtils::DisplayType displayMode_ = TimeUtils::DisplayType::MinutesSeconds;
    std::int64_t defaultTime_ = 0;
    ProgressDirection direction_ = ProgressDirection::Left;

    engine::Ref<engine::TextRenderer> label_;
    CustomShader::Param alpha_;
    std::int64_t startTime_ = 0, endTime_ = 0, seconds_ = 0;
    bool running_ = false;
};
std::vector<engine::EnumValue> EnumNames(TimerWidget::ProgressDirection*);

}  // namespace KestrowLib
