#pragma once

#include <cstdint>
#include <vector>

#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

/// Goes through a list of numbers with a button to either side. Children: "ButtonLeft", "ButtonRight", "LabelValue".
///   stake_->NewValueValidator = {*this, [this](std::int64_t stake) { return stake <= coins_; }};
///   stake_->TryUpdateMaxPossibleValue();
class RangeSpinnerWidget : public Widget {
public:
    static void Describe(engine::ClassBuilder<RangeSpinnerWidget>& type);

    Kestrow::SDK::React::CallbackChain<std::int64_t> OnValueChanged;
    /// Refuses values. A refused neighbour is jumped over, to the outermost value that is allowed.
    engine::Delegate<bool(std::int64_t)> NewValueValidator;

    /// Looks its children up; also done when it is created.
    void Init();
    const std::vector<std::int32_t>& Values() const { return values_; }
    void SetValues(std::vector<std::int32_t> values);
    std::int32_t MinValue() const { return values_.front(); }
    std::int32_t MaxValue() const { return values_.back(); }
    /// 0 without values.
    std::int32_t CurrentValue() const { return values_.empty() ? 0 : values_[std::size_t(index_)]; }

    bool TryStep(bool right) { return TryUpdateValue(GetNextPosibleStep(right)); }
    /// False, and no change, for an index outside and for a refused value.
    bool TryUpdateValue(int newIndex);
    /// The present index where the step leads nowhere; -1 when no value at all is allowed.
    int GetNextPosibleStep(bool right) const;
    void TryUpdateMaxPossibleValue();

    void TryEnableButtons();
    void DisableButtons();

    int FindFirstPossibleFromBottom() const;
    /// Without the lowest value.
    int FindFirstPossibleFromTop() const;

protected:
    void OnAwake() override;

private:
    bool IsPossible(int index) const {
        return !NewValueValidator || NewValueValidator(std::int64_t(values_[std::size_t(index)]));
    }
    void TryEnable(Button* button, bool right);
    int Count() const { return int(values_.size()); }

    bool cycleLeft_ = false, cycleRight_ = false;  // beyond the end it begins again at the other
    std::vector<std::int32_t> values_;
    engine::Ref<Button> left_, right_;
    engine::Ref<engine::TextRenderer> label_;
    bool isInited_ = false;
    int index_ = 0;
};

}  // namespace KestrowLib
