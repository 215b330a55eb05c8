#include "client/screens/legacy_ui/widgets/check_box.h"

#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

void CheckBox::Describe(engine::ClassBuilder<CheckBox>& type) {
    type.Base<Button>().Field("checkedSprite", &CheckBox::checkedSpriteName_);
}

void CheckBox::Check(bool) {
    checked_ = true;
    UpdateState();
}

void CheckBox::Uncheck(bool) {
    checked_ = false;
    UpdateState();
}

void CheckBox::UpdateSprite(const std::string& spriteName) {
    Button::UpdateSprite(spriteName);
    checkedSprite_ = checkedSpriteName_.empty() ? EnabledSprite() + "-checked" : checkedSpriteName_;
    if (checked_) UpdateState();
}

void CheckBox::SetSprite(const std::string& spriteName) { Button::SetSprite(checked_ ? checkedSprite_ : spriteName); }

RemoteSprite& CheckBox::AddRemoteSprite(const std::string& resource, CacheType cacheType, SpinnerType spinner) {
    checkedSprite_ = resource + "/checked";
    return Button::AddRemoteSprite(resource, cacheType, spinner);
}

void CheckBox::OnTouchEnded(const UITypes::InputData& data) {
    if (CanTouchEnded()) ToggleChecked();
    Button::OnTouchEnded(data);
}

void CheckBoxCustom::ButtonLayout::Describe(engine::ClassBuilder<ButtonLayout>& type) {
    type.Field("buttonBg", &ButtonLayout::buttonBg)
        .Field("checkedColor", &ButtonLayout::checkedColor)
        .Field("unCheckedColor", &ButtonLayout::unCheckedColor);
}

void CheckBoxCustom::Describe(engine::ClassBuilder<CheckBoxCustom>& type) {
    type.Base<CheckBox>().Field("buttonLayouts", &CheckBoxCustom::buttonLayouts_);
}

void CheckBoxCustom::OnAwake() {
    CheckBox::OnAwake();
    Uncheck(true);
}

void CheckBoxCustom::Check(bool) {
    MarkChecked(true);
    for (const ButtonLayout& layout : buttonLayouts_)
        if (layout.buttonBg) layout.buttonBg->SetColor(layout.checkedColor);
}

void CheckBoxCustom::Uncheck(bool) {
    MarkChecked(false);
    for (const ButtonLayout& layout : buttonLayouts_)
        if (layout.buttonBg) layout.buttonBg->SetColor(layout.unCheckedColor);
}

}  // namespace KestrowLib
