#pragma once

#include <vector>

#include "client/screens/legacy_ui/controls/slider.h"

namespace KestrowLib {

/// A slider that stops at the values of a list alone:  stake_->SetValues({100, 500, 2500});
class DiscreteSlider : public Slider {
public:
    static void Describe(engine::ClassBuilder<DiscreteSlider>& type);

    const std::vector<float>& Values() const { return values_; }
    /// Throws an engine::EngineException for fewer than two.
    void SetValues(std::vector<float> values);
    /// Does nothing for one that isn't in the list.
    void SetValue(float value) override;

protected:
    void OnAwake() override;
    double ValueAt(float progress) const override;

private:
    void Adopt();

    std::vector<float> values_{0, 1};
};

}  // namespace KestrowLib
