/*
 * Builds a row of digit wheels for an interval and reads them together as one decimal number. Init
 * makes the wheels from a template and hooks Accept into each; when a wheel turns, Accept reads
 * all of them again through IsValid and decides whether the new digit may stay. wasValid_ carries
 * the last accepted state from one turn to the next.
 */
#include "client/screens/legacy_ui/texts/number_selector_widget.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/util/engine/math_utils.h"

namespace KestrowLib::UI::Widgets {
namespace {

struct NumberOptionItem : OptionButton::IOptionItem {
    explicit NumberOptionItem(int number) : Number(number) {}
    engine::Value GetValue() const override { return Number; }
    std::string GetLabel() const override { return std::to_string(Number); }
    int Number;
};

}  // namespace

void NumberSelectorWidget::Describe(engine::ClassBuilder<NumberSelectorWidget>& type) {
    type.Base<UIWidget>()
        .With(UIWidgetAttribute{"Widgets"})
        .Field("Template", &NumberSelectorWidget::template_)
        .Field("Content", &NumberSelectorWidget::content_)
        .Field("distance", &NumberSelectorWidget::distance_);
}

// The interval is taken by value because the coroutine still needs it after it has waited for the
// widget.
engine::Task<NumberSelectorWidget*> NumberSelectorWidget::CreateWidget(Interval<int> interval,
                                                                       engine::Ref<engine::SceneObject> parent,
                                                                       std::string customName) {
    auto* const made = co_await InstantiateWidget<NumberSelectorWidget>(std::move(parent), std::move(customName));
    if (made) made->Init(interval);
    co_return made;
}

void NumberSelectorWidget::Init(const Interval<int>& interval) {
    interval_ = interval;
    // A second Init replaces the wheels of the first.
    for (const auto& wheel : wheels_)
        if (wheel) wheel->Object().Destroy();
    wheels_.clear();
    if (!template_ || !content_) {
        KWLog::E(CommonLogCategories::UI)("NumberSelector missing it's {0}!", template_ ? "Content" : "Template");
        return;
    }
    // The longer end counts: for 5 to 120 that is 120, so three wheels.
    const int digits = MathUtils::Digits(std::max(std::abs(interval.Min()), std::abs(interval.Max())));
    for (int i = 0; i < digits; ++i) {
        engine::SceneObject& object = InstantiateObject(*template_, content_.Get());
        object.SetName("number_" + std::to_string(i));
        object.SetActive(true);
        // Centred on the content: three wheels 100 apart stand at -100, 0 and 100.
        object.Transform().SetLocalPosition({(float(i) - float(digits - 1) / 2) * distance_, 0, 0});
        OptionButton* const wheel = object.Get<OptionButton>();
        if (!wheel) return;
        for (int number = 0; number < 10; ++number)
            wheel->Add(std::make_shared<NumberOptionItem>(number), number == i + 1);
        // Added after the options, so that filling the wheel isn't put to Accept.
        wheel->OnValidateChanged.push_back(
            OptionButton::OnItemValidateChanged::Of<&NumberSelectorWidget::Accept>(this));
        wheels_.push_back(wheel);
    }
    // The first number may lie outside: 100 to 110 begins with 123, and the wheels then turn
    // freely until they show a valid number.
    wasValid_ = IsValid();
}

std::int64_t NumberSelectorWidget::Shown() const {
    std::int64_t value = 0;
    for (const auto& wheel : wheels_) {
        const OptionButton::Item item = wheel ? wheel->SlelectedItem() : nullptr;
        // Each wheel moves the earlier ones up one place, so 4, 0, 7 gives 407; a wheel without a
        // selection counts as 0.
        value = value * 10 + (item ? item->GetValue().ToInt64() : 0);
    }
    return value;
}

int NumberSelectorWidget::Value() const {
    // Held at the largest int instead of wrapping around.
    return int(std::min<std::int64_t>(Shown(), std::numeric_limits<int>::max()));
}

// The first comparison turns down a number that Value had to cut, which could otherwise pass as
// the upper end of the interval.
bool NumberSelectorWidget::IsValid() const { return Shown() == Value() && interval_.Contains(Value()); }

/// The wheel shows its new digit already.
bool NumberSelectorWidget::Accept(int, const OptionButton::Item&) {
    const bool isValid = IsValid();
    // wasValid_ stays true here, since the refused digit is not to remain.
    if (wasValid_ && !isValid) return false;
    wasValid_ = isValid;
    return true;
}

}  // namespace KestrowLib::UI::Widgets
