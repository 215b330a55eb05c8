#pragma once

#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// Is pressed as long as a finger really is on it, as for a throw that gains strength.
class PressedButton : public Button {
public:
    static void Describe(engine::ClassBuilder<PressedButton>& type);

    bool ContainsPoint(engine::Vec2 point) const override {
        return (!Disabled() || Selected()) && CheckContainsPoint(point);
    }

protected:
    void OnAwake() override;
    bool CanTouchEnded() const override { return Selected(); }
    void OnActiveChanged(bool enabled) override;
    void OnLateUpdate() override;
};

}  // namespace KestrowLib
