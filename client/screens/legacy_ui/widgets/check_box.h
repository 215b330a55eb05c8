#pragma once

#include <string>
#include <vector>

#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// A button that is on or off, and changes with each tap. Whoever hears of the tap finds the new state.
class CheckBox : public Button {
public:
    static void Describe(engine::ClassBuilder<CheckBox>& type);

    bool IsChecked() const { return checked_; }
    void SetChecked(bool value, bool animate = true) { value ? Check(animate) : Uncheck(animate); }
    virtual void Check(bool animate);
    virtual void Uncheck(bool animate);
    virtual void ToggleChecked() { SetChecked(!checked_); }

    void UpdateSprite(const std::string& spriteName) override;
    void SetSprite(const std::string& spriteName) override;
    /// With "RESOURCE/checked" besides.
    RemoteSprite& AddRemoteSprite(const std::string& resource, CacheType cacheType, SpinnerType spinner) override;

protected:
    void UpdatePreset() override { ShowPreset(checked_); }
    void OnTouchEnded(const UITypes::InputData& data) override;
    void MarkChecked(bool checked) { checked_ = checked; }

private:
    bool checked_ = false;
    std::string checkedSpriteName_;  ///< of the template
    std::string checkedSprite_;
};

/// Shows its state in the colours of some pictures; its own stays as it is.
class CheckBoxCustom : public CheckBox {
public:
    struct ButtonLayout {
        engine::Ref<engine::SpriteRenderer> buttonBg;
        engine::Color checkedColor = engine::Color::White();
        engine::Color unCheckedColor = engine::Color::White();

        static void Describe(engine::ClassBuilder<ButtonLayout>& type);
    };
    static void Describe(engine::ClassBuilder<CheckBoxCustom>& type);

    void Check(bool animate) override;
    void Uncheck(bool animate) override;

protected:
    void OnAwake() override;

private:
    std::vector<ButtonLayout> buttonLayouts_;
};

}  // namespace KestrowLib
