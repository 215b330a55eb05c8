#include "client/screens/legacy_ui/popups/popup_generic.h"

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/neighbours/i_locales.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;

void PopupGeneric::Describe(engine::ClassBuilder<PopupGeneric>& type) { type.Base<Popup>(); }

void PopupGeneric::OnAwake() {
    Popup::OnAwake();
    InitButtons();
}

void PopupGeneric::InitButtons() {
    Closable = false;
    buttonClose_ = GetChildButton("ButtonClose");
    buttonAccept_ = GetChildButton("ButtonAccept");
    buttonCancel_ = GetChildButton("ButtonCancel");
    for (const auto* button : {&buttonClose_, &buttonAccept_, &buttonCancel_})
        if (*button) (*button)->OnTouched += Button::Callback::Of<&PopupGeneric::OnButtonTouched>(this);
}

void PopupGeneric::Init(const std::string& title, const std::string& desc, int numButtons, const std::string& acceptKey,
                        const std::string& cancelKey) {
    GetChildLabel("LabelTitle")->SetText(title);
    ShowText(*GetChildLabel("LabelDesc"), desc);
    SetButtonText("LabelAccept", acceptKey);
    SetButtonText("LabelCancel", cancelKey);
    ShowButtons(numButtons);
}

void PopupGeneric::SetButtonText(const char* label, const std::string& key) {
    auto* text = GetChildLabel(label);
    if (!text || key.empty()) return;
    // Whatever text the template has for it doesn't come back.
    if (auto* localized = text->Get<LocalizedLabel>()) engine::SceneObject::Destroy(*localized);
    text->SetText(ILocales::Current().HasKey(key) ? ILocales::Current().Get(key) : key);
}

void PopupGeneric::ShowButtons(int numButtons) {
    SetActive(buttonClose_, numButtons >= 0);
    SetActive(buttonAccept_, numButtons >= 0);
    SetActive(buttonCancel_, numButtons > 1);
    const auto* place = GetChildTransform("VirtualButtonAcceptPosition");
    if (numButtons > 1 && buttonAccept_ && place) buttonAccept_->Transform().SetLocalPosition(place->LocalPosition());
}

}  // namespace KestrowLib
