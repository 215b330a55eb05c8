/*
 * Spreads the list's values evenly over a progress from 0 to 1, however far apart they are; Adopt
 * has to follow each change of the list.
 */
#include "client/screens/legacy_ui/texts/discrete_slider.h"

#include <algorithm>
#include <cmath>

#include "engine/base/errors.h"

namespace KestrowLib {

void DiscreteSlider::Describe(engine::ClassBuilder<DiscreteSlider>& type) {
    type.Base<Slider>().Field("values", &DiscreteSlider::values_);
}

void DiscreteSlider::OnAwake() {
    // The values may have come in through the described field, without SetValues.
    Adopt();
    Slider::OnAwake();
}

void DiscreteSlider::SetValues(std::vector<float> values) {
    if (values.size() < 2)
        throw engine::EngineException(
            "Trying to create a slider with less than 2 values? Why don't you use something else instead?");
    values_ = std::move(values);
    Adopt();
}

void DiscreteSlider::Adopt() {
    Continous = false;
    Max = float(values_.size() - 1);
    Step = 1 / Max;
}

void DiscreteSlider::SetValue(float value) {
    const auto found = std::ranges::find(values_, value);
    if (found != values_.end() && value != SliderValue()) SetProgress(Step * float(found - values_.begin()));
}

double DiscreteSlider::ValueAt(float progress) const {
    // For {100, 500, 2500} Step is 0.5, so a progress of 0.7 gives 1.4, rounds to 1 and yields
    // 500.
    const auto index = std::size_t(std::nearbyint(std::clamp(progress, 0.f, 1.f) / Step));
    return values_[std::min(index, values_.size() - 1)];
}

}  // namespace KestrowLib
