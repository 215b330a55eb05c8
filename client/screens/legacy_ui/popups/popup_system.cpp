#include "client/screens/legacy_ui/popups/popup_system.h"

#include "client/base/core/behaviour/routine_extensions.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_store.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

// Errors of the game server that have to do with money.
constexpr int NoCoins = 2, NoCredits = 15, NoCoinsEither = 27, NoCurrency = 35;
constexpr float AutoCloseSeconds = 5;
/// Where the text is without a button below it.
constexpr engine::Vec3 TextPlaceWithoutButton{0, -14};

std::string ErrorText(int error) {
    return ILocales::Current().Get(Extensions::MiscExt::Fmt("PopupSystem.ErrorMessage.{0}", error));
}

}  // namespace

void PopupSystem::Describe(engine::ClassBuilder<PopupSystem>& type) { type.Base<Popup>(); }

void PopupSystem::OnAwake() {
    Popup::OnAwake();
    Closable = false;
    checkBoxRemember_ = GetChildCheckBox("CheckBoxRemember");
    buttonClose_ = GetChildButton("ButtonClose");
    buttonBuy_ = GetChildButton("ButtonBuy");
    buttonFacebook_ = GetChildButton("ButtonFacebook");
    labelTitle_ = GetChildLabel("LabelTitle");
    textLabel_ = GetChildLabel("LabelText");
    buttonBuyText_ = GetChildLabel("ButtonBuyText");
    if (buttonClose_) buttonClose_->OnTouched += Button::Callback::Of<&PopupSystem::OnCloseTouched>(this);
}

void PopupSystem::Init(const std::string& text, const Options& options) {
    CloseLoading();
    onAccept_ = options.onAccept;
    Extensions::MiscExt::SetActive(buttonClose_, options.hasCloseButton);
    labelTitle_->Object().SetActive(true);
    labelTitle_->SetText(options.title.empty() ? ILocales::Current().Get("PopupSystem.Title") : options.title);
    if (checkBoxRemember_) {
        checkBoxRemember_->Object().SetActive(options.remember);
        checkBoxRemember_->SetChecked(options.remember, false);
    }
    ShowText(*textLabel_, text);
    buttonBuy_->Object().SetActive(options.hasButton);
    Extensions::MiscExt::SetActive(buttonFacebook_, false);
    if (!options.hasButton) textLabel_->Transform().SetLocalPosition(TextPlaceWithoutButton);

    if (options.type == NoCurrency && (options.currencyType == 0 || options.currencyType == 1)) {
        textLabel_->SetText(ErrorText(options.currencyType ? NoCredits : NoCoinsEither));
        ShowCurrencyButton(options.currencyType == 1);
    } else if (options.type == NoCredits) {
        ShowCurrencyButton(true);
    } else if (options.type == NoCoins || options.type == NoCoinsEither) {
        ShowCurrencyButton(false);
    } else if (options.type != NoCurrency) {
        ShowDefaultButtons(options);
    }
    if (options.autoClose)
        Kestrow::SDK::Behaviour::RoutineExtensions::WaitForSecondsAndExec(*this, AutoCloseSeconds, [this] { Close(); });
}

void PopupSystem::ShowCurrencyButton(bool credits) {
    const auto buy = [this, credits](Button&) {
        IStore::Current().OpenWithCurrency(credits ? CurrencyType::Credits : CurrencyType::Coins);
        Answer(true);
    };
    buttonBuy_->OnTouched += {*this, buy};
    buttonBuyText_->SetText(
        ILocales::Current().Get(credits ? "PopupSystem.ButtonBuy.Credits" : "PopupSystem.ButtonBuy.Coins"));
    ICampaigns::Current().KnockDecisionPoint(credits ? "NO_CREDITS" : "NO_COINS");
}

void PopupSystem::ShowDefaultButtons(const Options& options) {
    switch (options.type) {
        case SimpleMessage:
        case LobbyCoins:
        case LobbyCredits:
        case LobbyDestroyCoins:
            labelTitle_->Object().SetActive(!options.title.empty());
            return ShowAcceptButton();
        case FacebookLoginReminer:
        case GuestLoginAdvice:
            buttonBuy_->Object().SetActive(false);
            buttonBuyText_->SetText("");
            if (!buttonFacebook_) return;
            buttonFacebook_->Object().SetActive(true);
            buttonFacebook_->OnTouched += Button::Callback::Of<&PopupSystem::OnAcceptTouched>(this);
            return;
        case GrantPromo:
            labelTitle_->SetText(ILocales::Current().Get("PopupSystem.KWPromoTitle"));
            return ShowAcceptButton();
        default:
            return ShowAcceptButton();
    }
}

void PopupSystem::ShowAcceptButton() {
    buttonBuy_->OnTouched += Button::Callback::Of<&PopupSystem::OnAcceptTouched>(this);
    buttonBuyText_->SetText(ILocales::Current().Get("Generic.Accept"));
}

void PopupSystem::Answer(bool accept) {
    Take(onAccept_)(accept, accept && checkBoxRemember_ && checkBoxRemember_->IsChecked());
    Close();
}

}  // namespace KestrowLib
