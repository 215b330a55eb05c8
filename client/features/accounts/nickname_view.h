#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "engine/ui/text_field.h"

namespace Kestrow::SDK::Views {

/// A guest's new name, among the newer screens:
///   views->CreateViewRequest<NicknamePopup>()->AddViewParameter(NicknamePopup::CLOSE_BUTTON, true)
/// The game server knows it after the next login, which the last tap begins.
class NicknamePopup : public BaseUIView {
public:
    static constexpr const char* CLOSE_BUTTON = "CLOSE_BUTTON";

    static void Describe(engine::ClassBuilder<NicknamePopup>& type);
    engine::Task<> Initialize(const ViewParameters& parameters) override;

private:
    void Confirm();
    void Judge();
    void ShowInvalid();
    engine::Task<> Change(std::string name);
    void OnChanged(const std::string& name);
    void Say(const char* key, const std::string& name, const engine::Color& color);
    std::string NewName() const;
    bool IsValid() const;

    engine::Ref<UI::Button> confirmButton_, closeButton_;
    engine::Ref<engine::TextField> inputField_;
    engine::Ref<KestrowLib::LocalizedLabel> infoText_;
    int maxChars_ = 13, minChars_ = 4;
    engine::Color mainColor_{0.17f, 0.13f, 0.25f, 1}, greenColor_{0.2f, 0.6f, 0.2f, 1};
    std::string formerName_;
    bool isDone_ = false;
};

}  // namespace Kestrow::SDK::Views
