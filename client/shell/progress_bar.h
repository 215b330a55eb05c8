#pragma once

#include "engine/scene/component.h"
#include "engine/scene/rect_transform.h"

/// Fills its rectangle from the left. The shown part follows the real one smoothly.
class ProgressBar : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<ProgressBar>& type);

    /// From 0 to 1.
    void SetProgress(float progress) { progress_ = progress; }
    float Shown() const { return shown_; }

protected:
    void Frame() override;

private:
    engine::Ref<engine::RectTransform> fill_;
    float margin_ = 6;
    float progress_ = 0;
    float shown_ = 0;
};
