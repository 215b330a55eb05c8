#pragma once

#include <string>

#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// A question with up to three buttons, each of which closes it. Whoever opens it hears of them by replacing what they
/// call, see Node::ShowDialog. Children: "LabelTitle", "LabelDesc", "ButtonAccept" with "LabelAccept", "ButtonCancel"
/// with "LabelCancel", "ButtonClose", and "VirtualButtonAcceptPosition": where the first button stands beside a second.
class PopupGeneric : public Popup {
public:
    using ResultCode = DialogResult;

    static void Describe(engine::ClassBuilder<PopupGeneric>& type);

    /// Title and text as they are; the buttons' texts may be keys of the string tables.
    void Init(const std::string& title, const std::string& desc, int numButtons, const std::string& acceptKey = {},
              const std::string& cancelKey = {});

    Button* ButtonClose() const { return buttonClose_.Get(); }
    Button* ButtonAccept() const { return buttonAccept_.Get(); }
    Button* ButtonCancel() const { return buttonCancel_.Get(); }

protected:
    void OnAwake() override;
    virtual void InitButtons();
    virtual void ShowButtons(int numButtons);

private:
    void OnButtonTouched(Button&) { Close(); }
    void SetButtonText(const char* label, const std::string& key);

    engine::Ref<Button> buttonClose_, buttonAccept_, buttonCancel_;
};

}  // namespace KestrowLib
