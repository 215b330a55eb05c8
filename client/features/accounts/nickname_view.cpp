#include "client/features/accounts/nickname_view.h"

#include "client/features/accounts/nickname.h"
#include "client/servers/connection/connection_helpers.h"
#include "engine/render/text_renderer.h"

namespace Kestrow::SDK::Views {
namespace {

constexpr engine::Color Red{0.8f, 0.2f, 0.2f, 1};

}  // namespace

void NicknamePopup::Describe(engine::ClassBuilder<NicknamePopup>& type) {
    type.Base<BaseUIView>()
        .Field("confirmButton", &NicknamePopup::confirmButton_)
        .Field("closeButton", &NicknamePopup::closeButton_)
        .Field("inputField", &NicknamePopup::inputField_)
        .Field("infoText", &NicknamePopup::infoText_)
        .Field("maxChars", &NicknamePopup::maxChars_)
        .Field("minChars", &NicknamePopup::minChars_)
        .Field("mainColor", &NicknamePopup::mainColor_)
        .Field("greenColor", &NicknamePopup::greenColor_);
}

engine::Task<> NicknamePopup::Initialize(const ViewParameters& parameters) {
    formerName_ = inputField_->Text();
    closeButton_->Object().SetActive(parameters.Get<bool>(CLOSE_BUTTON));
    closeButton_->OnClick.AddListener({*this, [this] { Quit(); }});
    confirmButton_->OnClick.AddListener<&NicknamePopup::Confirm>(this);
    inputField_->OnFocus({*this, [this](bool isFocused) {
                              if (!isFocused) return Judge();
                              confirmButton_->ToggleInteractable(true);
                              Say("Generic.NicknameAlert", NewName(), mainColor_);
                          }});
    inputField_->OnSubmitted({*this, [this](const std::string&) { Judge(); }});
    return BaseUIView::Initialize(parameters);
}

std::string NicknamePopup::NewName() const {
    return KestrowLib::Nickname::Clean(inputField_->Text(), std::size_t(maxChars_));
}

bool NicknamePopup::IsValid() const {
    const std::string name = NewName();
    return int(name.size()) >= minChars_ && name != formerName_;
}

void NicknamePopup::Judge() {
    if (isDone_) return;
    if (!IsValid()) return ShowInvalid();
    confirmButton_->ToggleInteractable(true);
    Say("PopupChangeNick.nickValid", NewName(), greenColor_);
}

void NicknamePopup::ShowInvalid() {
    confirmButton_->ToggleInteractable(false);
    Say("PopupChangeNick.nickInvalid", NewName(), Red);
}

void NicknamePopup::Say(const char* key, const std::string& name, const engine::Color& color) {
    infoText_->SetLabelText(key, {name});
    infoText_->Get<engine::TextRenderer>()->SetColor(color);
}

void NicknamePopup::Confirm() {
    if (isDone_) {
        KestrowLib::ConnectionHelpers::ReloginToGameServer();
        Quit();
    } else if (IsValid()) {
        confirmButton_->ToggleInteractable(false);
        Change(NewName());
    } else {
        ShowInvalid();
    }
}

/// A name that is taken needs another one; when the backend doesn't answer, the same may do later.
engine::Task<> NicknamePopup::Change(std::string name) {
    namespace Manager = KestrowLib::ChangeNicknameGuestManager;
    try {
        const auto answer = co_await Manager::ChangeGuestNickname(name);
        answer.Valid ? OnChanged(name) : Say("PopupChangeNick.nickInUse", name, Red);
    } catch (const std::exception& error) {  // the log has it
        confirmButton_->ToggleInteractable(true);
        Say(Manager::TextFor(error), name, Red);
    }
}

void NicknamePopup::OnChanged(const std::string& name) {
    isDone_ = true;
    inputField_->Object().SetActive(false);
    confirmButton_->ToggleInteractable(true);
    Say("Generic.NicknameChanged", name, greenColor_);
}

}  // namespace Kestrow::SDK::Views
