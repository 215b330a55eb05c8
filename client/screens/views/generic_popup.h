#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/react/i_signal_bus.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "engine/render/sprite_renderer.h"

namespace Kestrow::SDK::Views {

/// The player has confirmed a dialog.
struct ViewConfirmSignal : React::Signal {
    int CurrencyType = 255;  ///< of what was bought; 255 is none
};

/// A message or a question over any screen:
///   GenericPopup::GenericPopupParams dialog;
///   dialog.Title = "Shop.Title"; dialog.Message = "Shop.Bought"; dialog.OnAccepted = …;
///   views_->CreateViewRequest<GenericPopup>()->AddViewParameter(GenericPopup::PARAMS_KEY, dialog).Execute(…);
/// Accepting also closes: OnAccepted, then OnClosed. It has one answer: a second tap while it fades changes nothing.
class GenericPopup : public BaseUIView {
public:
    static constexpr const char* PARAMS_KEY = "GenericPopup.Params";
    static constexpr const char* CONFIRM_KEY = "GenericPopup.Confirm";
    static constexpr const char* CANCEL_KEY = "GenericPopup.Cancel";
    static constexpr const char* PURCHASE_CONFIRM_KEY = "GenericPopup.PurchaseConfirm";
    static constexpr const char* PURCHASE_ERROR_KEY = "GenericPopup.PurchaseError";
    static constexpr const char* NEUTRAL_SUBTITLE_KEY = "GenericPopup.Subtitle";

    enum class FeedbackType { Error, Ok, Neutral };
    /// Texts are keys of the string tables, or the texts themselves.
    struct GenericPopupParams {
        bool HasCancel = false, HasClose = true;
        std::string Title, Message;
        std::string ConfirmMessage = CONFIRM_KEY, CancelMessage = CANCEL_KEY;
        bool HasCustomDim = false;
        GenericPopup::FeedbackType FeedbackType = FeedbackType::Neutral;
        engine::Delegate<void()> OnClosed, OnAccepted, OnCancelled;
    };

    static void Describe(engine::ClassBuilder<GenericPopup>& type);
    engine::Task<> Initialize(const ViewParameters& parameters) override;
    /// Beside it: like the close button, where there is one.
    void OnInputOutOfView() override;
    /// Closes it, or says no. Where there is nothing to choose it is as good as the button.
    bool OnBackKey() override;

private:
    void Accept();
    void Cancel();
    void Exit();
    void SetIcon();
    void CenterConfirmButton();

    KestrowLib::IOC::ServiceBridge<React::ISignalBus> signalBus_;
    engine::Ref<UI::Button> closeButton_, cancelButton_, confirmButton_;
    engine::Ref<engine::SceneObject> defaultDim_, customDim_;
    engine::Ref<engine::SpriteRenderer> icon_;
    engine::Ref<KestrowLib::LocalizedLabel> title_, subtitle_, message_, confirmMessage_, cancelMessage_;
    GenericPopupParams params_;
    bool isAnswered_ = false;
};

}  // namespace Kestrow::SDK::Views
