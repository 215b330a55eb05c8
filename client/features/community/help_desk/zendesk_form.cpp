#include "client/features/community/help_desk/zendesk_form.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_sprite_toolkit.h"
#include "client/base/util/text/string_utils.h"
#include "client/features/community/help_desk/zendesk_api_requests.h"
#include "client/servers/connection/device_identification.h"
#include "client/servers/net/users/user_variables.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/application.h"
#include "engine/app/device_facts.h"
#include "engine/app/version.h"
#include "engine/render/screen.h"

namespace KestrowLib::Model::Zendesk {
namespace {

/// What those who read it have to know of the player and the device. The device goes by the tag that it has in all
/// reports: with its own name somebody could play as its guest.
engine::Table MakeTicket(const std::string& email, const std::string& description) {
    using Extensions::MiscExt::Fmt;
    const auto& screen = engine::Application::Current().Get<engine::Screen>();
    const engine::DeviceFacts& device = engine::DeviceFacts::Get();
    const auto ids = IOC::ActiveContainer::Resolve<IDeviceIdentification>();
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    return {{"body", description},
            {"email", email},
            {"kwId", std::to_string(IGameClient::Current().GetPlayerKestrowId())},
            {"platform", ProjectSettings::GetEnvironmentLabel()},
            {"os", device.system},
            {"model", Fmt("{0} ({1} - {2})", device.model, device.name, device.type)},
            {"dpi", Fmt("{0}", screen.Density())},
            {"res", Fmt("{0}x{1}", screen.Width(), screen.Height())},
            {"spritePlatform", ISpriteToolkit::Current().CurrentPlatform()},
            {"memory", std::to_string(device.memoryMegabytes)},
            {"gpu", std::to_string(device.graphicsMemoryMegabytes)},
            {"cpu", Fmt("{0} ({1})", device.processor, device.processorCount)},
            {"uid", ids->PublicTag()},
            {"kwDeviceId", ids->CachedKestrowDeviceId()},
            {"gameVersion", std::to_string(ProjectSettings::GetGameVersion())},
            {"engineVersion", engine::Version},
            {"country", player ? player->Country : ""},
            {"locale", ILocales::Current().LocaleCode()}};
}

}  // namespace

void ZendeskForm::Describe(engine::ClassBuilder<ZendeskForm>& type) {
    type.Base<Actor>()
        .Field("emailField", &ZendeskForm::emailField_)
        .Field("descriptionField", &ZendeskForm::descriptionField_)
        .Field("sendButton", &ZendeskForm::sendButton_)
        .Field("emailCheck", &ZendeskForm::emailCheck_)
        .Field("descriptionCheck", &ZendeskForm::descriptionCheck_)
        .Field("confirmationText", &ZendeskForm::confirmationText_)
        .Field("formContainer", &ZendeskForm::formContainer_)
        .Field("confirmationContainer", &ZendeskForm::confirmationContainer_);
}

void ZendeskForm::OnAwake() {
    Actor::OnAwake();
    const ILocales& locales = ILocales::Current();
    emailField_->SetPlaceholder(locales.Get("Zendesk.EmailPlaceholder"));
    descriptionField_->SetPlaceholder(locales.Get("Zendesk.DescriptionPlaceholder"));
    emailField_->OnFocus({*this, [this](bool isFocused) {
                              std::string email = emailField_->Text();
                              if (!isFocused && std::erase(email, ' ') > 0) emailField_->SetText(email);
                          }});
    sendButton_->OnClick.AddListener({*this, [this] { Send(); }});
}

void ZendeskForm::Show() {
    if (isSending_) return;
    ShowConfirmation(false);
    emailCheck_->Object().SetActive(false);
    descriptionCheck_->Object().SetActive(false);
}

void ZendeskForm::ShowConfirmation(bool isShown) {
    formContainer_->SetActive(!isShown);
    confirmationContainer_->SetActive(isShown);
}

bool ZendeskForm::CheckFormData() {
    const std::string& email = emailField_->Text();
    const bool isEmailRight = Utils::ValidateEmail(email), hasDescription = !descriptionField_->Text().empty();
    emailCheck_->Object().SetActive(!isEmailRight);
    emailCheck_->SetLabelText(email.empty() ? "Zendesk.EnterEmail" : "Zendesk.WrongEmail");
    descriptionCheck_->Object().SetActive(!hasDescription);
    return isEmailRight && hasDescription;
}

engine::Task<> ZendeskForm::Send() {
    emailField_->Unfocus();
    descriptionField_->Unfocus();
    if (isSending_ || !CheckFormData()) co_return;
    isSending_ = true;
    ShowConfirmation(true);
    confirmationText_->SetLabelText("Zendesk.SendingTicket");
    try {
        const engine::Table letter = MakeTicket(emailField_->Text(), descriptionField_->Text());
        const ZendeskTicket ticket = co_await ZendeskApiRequests::PostContactForm(letter);
        confirmationText_->SetLabelText("Zendesk.TicketSent", {ticket.Id});
        descriptionField_->SetText("");
    } catch (const std::exception& error) {
        KWLog::L(CommonLogCategories::Zendesk)(":Error sending ticket: {0}", error.what());
        ShowConfirmation(false);  // the player has been told
    }
    isSending_ = false;
}

}  // namespace KestrowLib::Model::Zendesk
