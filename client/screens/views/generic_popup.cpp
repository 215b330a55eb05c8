#include "client/screens/views/generic_popup.h"

#include "client/base/core/extensions/callback_extensions.h"
#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/rect_transform.h"

namespace Kestrow::SDK::Views {

void GenericPopup::Describe(engine::ClassBuilder<GenericPopup>& type) {
    type.Base<BaseUIView>()
        .Inject(&GenericPopup::signalBus_)
        .Field("closeButton", &GenericPopup::closeButton_)
        .Field("cancelButton", &GenericPopup::cancelButton_)
        .Field("confirmButton", &GenericPopup::confirmButton_)
        .Field("defaultDim", &GenericPopup::defaultDim_)
        .Field("customDim", &GenericPopup::customDim_)
        .Field("icon", &GenericPopup::icon_)
        .Field("title", &GenericPopup::title_)
        .Field("subtitle", &GenericPopup::subtitle_)
        .Field("message", &GenericPopup::message_)
        .Field("confirmMessage", &GenericPopup::confirmMessage_)
        .Field("cancelMessage", &GenericPopup::cancelMessage_);
}

engine::Task<> GenericPopup::Initialize(const ViewParameters& parameters) {
    const auto* params = parameters.Find<GenericPopupParams>(PARAMS_KEY);
    if (!params) throw engine::EngineException("A dialog needs its texts");
    params_ = *params;
    closeButton_->OnClick.AddListener<&GenericPopup::Exit>(this);
    cancelButton_->OnClick.AddListener<&GenericPopup::Cancel>(this);
    confirmButton_->OnClick.AddListener<&GenericPopup::Accept>(this);
    closeButton_->Object().SetActive(params_.HasClose);
    cancelButton_->Object().SetActive(params_.HasCancel);
    if (!params_.HasCancel) CenterConfirmButton();
    customDim_->SetActive(params_.HasCustomDim);
    defaultDim_->SetActive(!params_.HasCustomDim);

    const char* const subtitle = params_.FeedbackType == FeedbackType::Error ? PURCHASE_ERROR_KEY
                                 : params_.FeedbackType == FeedbackType::Ok  ? PURCHASE_CONFIRM_KEY
                                                                             : NEUTRAL_SUBTITLE_KEY;
    title_->SetLabelText(params_.Title);
    subtitle_->SetLabelText(subtitle);
    message_->SetLabelText(params_.Message);
    confirmMessage_->SetLabelText(params_.ConfirmMessage);
    cancelMessage_->SetLabelText(params_.CancelMessage);
    SetIcon();
    return BaseUIView::Initialize(parameters);
}

void GenericPopup::CenterConfirmButton() {
    auto* const place = confirmButton_->Transform().AsRect();
    if (!place) return;
    const float half = (place->AnchorMax().x - place->AnchorMin().x) / 2;
    place->SetAnchorMin({0.5f - half, place->AnchorMin().y});
    place->SetAnchorMax({0.5f + half, place->AnchorMax().y});
}

void GenericPopup::SetIcon() {
    static constexpr const char* Icons[] = {"signal_error", "hand_up", "neutral_signal"};
    icon_->SetSprite(
        engine::Application::Current().Assets().Load<const engine::Sprite>(Icons[int(params_.FeedbackType)]));
}

void GenericPopup::OnInputOutOfView() {
    if (params_.HasClose) Exit();
}

bool GenericPopup::OnBackKey() {
    if (params_.HasClose)
        Exit();
    else if (params_.HasCancel)
        Cancel();
    else
        Accept();
    return true;
}

void GenericPopup::Accept() {
    if (std::exchange(isAnswered_, true)) return;
    Extensions::SafeInvoke(params_.OnAccepted);
    Extensions::SafeInvoke(params_.OnClosed);
    signalBus_->Publish(ViewConfirmSignal());
    Quit();
}

void GenericPopup::Cancel() {
    if (std::exchange(isAnswered_, true)) return;
    Extensions::SafeInvoke(params_.OnCancelled);
    Quit();
}

void GenericPopup::Exit() {
    if (std::exchange(isAnswered_, true)) return;
    Extensions::SafeInvoke(params_.OnClosed);
    Quit();
}

}  // namespace Kestrow::SDK::Views
