/*
 * Runs the login and sign-up popups. On start each popup ties its child widgets to handlers by
 * name, and a tap copies the field texts into members that the getters hand out. Signing up goes
 * on to validation and, for a number, to an asynchronous lookup of the country's code, so a number
 * has its final form only once that answer has come.
 */
#include "client/features/accounts/sign_up_popups.h"

#include <algorithm>

#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/text/open_utils.h"
#include "client/base/util/text/string_utils.h"
#include "client/screens/legacy_ui/texts/text_field.h"
#include "client/screens/legacy_ui/widgets/check_box.h"
#include "client/servers/connection/connection_helpers.h"
#include "engine/app/application.h"
#include "engine/culture/unicode.h"
#include "engine/files/preferences.h"

namespace KestrowLib {
namespace {

constexpr const char* SavedKey = "savedEmailOrPhone";
constexpr const char* SignUpLoading = "PopupSignupLoading";
constexpr std::size_t ShortestName = 2;

InputField* Field(const Popup& popup, const char* name) { return popup.GetChildWidget<InputField>(name); }
std::string TextOf(const Popup& popup, const char* name) {
    const InputField* field = Field(popup, name);
    return field ? field->GetText() : std::string();
}
void OnTap(const Popup& popup, const char* name, Button::Callback action) {
    if (Button* button = popup.GetChildButton(name)) button->OnTouched += std::move(action);
}

/// A number is kept as "34-600100200": without the country's code it is what the player once typed.
std::string WithoutDiallingCode(const std::string& saved) {
    // For "34-600100200" the hyphen is at 2 and no second one follows, so the count is huge and
    // substr stops at the end of the text: "600100200". With a second hyphen only the part between
    // the two is kept. An address may hold a hyphen as well, so it is ruled out before cutting.
    const std::size_t hyphen = saved.find('-');
    if (hyphen == std::string::npos || Utils::ValidateEmail(saved)) return saved;
    return saved.substr(hyphen + 1, saved.find('-', hyphen + 1) - hyphen - 1);
}

}  // namespace

void PopupLogin::Describe(engine::ClassBuilder<PopupLogin>& type) { type.Base<Popup>(); }

void PopupLogin::OnStart() {
    Popup::OnStart();
    Closable = false;
    const auto& preferences = engine::Application::Current().Get<engine::Preferences>();
    if (InputField* mail = Field(*this, "TextFieldMail"))
        mail->SetText(WithoutDiallingCode(preferences.GetText(SavedKey)));
    OnTap(*this, "ButtonClose", {*this, [this](Button&) { Close(); }});
    // EmailOrPhone() is empty until the first tap, and later edits show in it only after another
    // one.
    OnTap(*this, "ButtonLogin", {*this, [this](Button&) { emailOrPhone_ = TextOf(*this, "TextFieldMail"); }});
}

void PopupSignUp::Describe(engine::ClassBuilder<PopupSignUp>& type) { type.Base<Popup>(); }

std::string PopupSignUp::ParseNameFromMail(const std::string& mail) {
    const std::size_t at = mail.find('@');
    return at == std::string::npos ? std::string() : mail.substr(0, at);
}

void PopupSignUp::OnStart() {
    Popup::OnStart();
    OnTap(*this, "ButtonClose", {*this, [this](Button&) { Close(); }});
    OnTap(*this, "ButtonCreate", {*this, [this](Button&) { SignUp(); }});
    const auto showTerms = [](Button&) { Utils::OpenInBrowser(ILocales::Current().Get("PopupSignUp.legalUrl")); };
    OnTap(*this, "ButtonEula", Button::Callback::Free(showTerms));
    OnTap(*this, "CheckBoxFemale", {*this, [this](Button&) { ShowGender(false); }});
    OnTap(*this, "CheckBoxMale", {*this, [this](Button&) { ShowGender(true); }});
    ShowGender(false);
    if (InputField* mail = Field(*this, "TextFieldMail"))
        mail->RegisterOnSubmitDelegate({*this, [this](ITextField& field) {
                                            // Each submit replaces the name: "ana@mail" gives
                                            // "ana".
                                            if (InputField* name = Field(*this, "TextFieldName"))
                                                name->SetText(ParseNameFromMail(field.GetText()));
                                        }});
}

void PopupSignUp::ShowGender(bool male) {
    // Both boxes are set whichever was tapped, so they exclude each other.
    if (CheckBox* box = GetChildCheckBox("CheckBoxMale")) box->SetChecked(male);
    if (CheckBox* box = GetChildCheckBox("CheckBoxFemale")) box->SetChecked(!male);
    male_ = male;
}

void PopupSignUp::SignUp() {
    // Read anew on each try, so a code put in front by an earlier try isn't part of the text.
    emailOrPhone_ = TextOf(*this, "TextFieldMail");
    username_ = TextOf(*this, "TextFieldName");
    if (!Validate()) return;
    if (isPhone_) CompleteNumber();
}

bool PopupSignUp::Validate() {
    // Digits alone make a number; "+34600" has a plus and must pass as an address.
    isPhone_ = std::all_of(emailOrPhone_.begin(), emailOrPhone_.end(), [](char c) { return c >= '0' && c <= '9'; });
    // The address is checked first, so of two problems only that one is shown. The name is counted
    // in UTF-16 units: "é" is one and too short, though it takes two bytes in UTF-8.
    const char* problem = !isPhone_ && !Utils::ValidateEmail(emailOrPhone_) ? "SignUpErrors.mail"
                          : engine::Utf16Length(username_) < ShortestName   ? "SignUpErrors.name"
                                                                            : nullptr;
    if (problem) ShowErrorMessage(problem);
    return !problem;
}

void PopupSignUp::CompleteNumber() {
    ShowLoading({.message = "PopupSignUp.feedback", .popupTag = SignUpLoading});
    PhoneUtils::GetUsersCountryCode({*this, [this](const std::string& error, const std::string& code) {
                                         // Comes before the look at the error, so the loading
                                         // popup goes away in both cases. After an error the
                                         // number stays without a code.
                                         CloseLoading(SignUpLoading);
                                         if (!error.empty()) return ShowErrorMessage("PopupLoading.connecting");
                                         emailOrPhone_ = code + "-" + emailOrPhone_;
                                     }});
}

}  // namespace KestrowLib
