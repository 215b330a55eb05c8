#pragma once

#include <cstdint>
#include <vector>

#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// A number with a button to either side that goes on by a step. It counts through a range, or through a list of values
/// by their places. Children, each of which may be missing: "ButtonLeft", "ButtonRight", "LabelValue".
class RankWidget : public Widget {
public:
    static void Describe(engine::ClassBuilder<RankWidget>& type);

    bool CycleLeft = false, CycleRight = false;  ///< beyond that end it begins again at the other
    float MinValue = 0, MaxValue = 1, Step = 1;
    std::vector<std::int32_t> ValuesArray;

    // With the old and the new value.

    Kestrow::SDK::React::CallbackChain<std::int64_t, std::int64_t> OnValueChanged;
    /// May say no.
    engine::Delegate<bool(std::int64_t, std::int64_t)> OnPreValueChanged;

    std::int64_t GetValue() const { return GetRealValue(value_); }
    /// The value at this place of the list; beyond its end the place itself.
    std::int64_t GetRealValue(float value) const;
    void UpdateValue(float newValue);
    void OnLeftButtonClicked();
    void OnRightButtonClicked();
    void EnableButtons() { UpdateNavigationButtons(); }
    void DisableButtons();
    void UpdateNavigationButtons();

protected:
    void OnAwake() override;

private:
    engine::Ref<Button> buttonLeft_, buttonRight_;
    float value_ = 0;
};

}  // namespace KestrowLib
