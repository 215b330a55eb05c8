#pragma once

#include <vector>

#include "client/screens/legacy_ui/widgets/button.h"

/// Colours a button's parts by its state. A tap toggles it between pressed and normal; whoever lets only one of several
/// be pressed releases the others.
class GenericButtonState : public engine::Component {
public:
    enum class StateName { Normal, Pressed, Disabled };

    struct GenericColorState {
        StateName state = StateName::Normal;
        engine::Color iconColor = engine::Color::White();
        engine::Color backgroundColor = engine::Color::White();
        engine::Color selectedBackgroundColor = engine::Color::White();
        static void Describe(engine::ClassBuilder<GenericColorState>& type);
    };

    static void Describe(engine::ClassBuilder<GenericButtonState>& type);

    /// Changes nothing when it has no colours.
    void ApplyState(StateName state);
    virtual void OnPressed();
    void OnReleased();
    virtual void OnEnabled() { ApplyState(StateName::Normal); }
    virtual void OnDisabled() { ApplyState(StateName::Disabled); }
    bool IsPressed() const { return current_ == StateName::Pressed; }

protected:
    void Created() override;
    /// Its parts are normal as they are now.
    void AddPresentAsNormal();

private:
    void OnButtonTouched(KestrowLib::Button&) { OnPressed(); }

    engine::Ref<engine::SpriteRenderer> icon_, background_, selectedBackground_;
    std::vector<GenericColorState> colorStates_;
    std::optional<StateName> current_;
};
std::vector<engine::EnumValue> EnumNames(GenericButtonState::StateName*);
