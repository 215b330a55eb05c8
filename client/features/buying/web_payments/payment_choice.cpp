#include "client/features/buying/web_payments/payment_choice.h"

#include <algorithm>
#include <cstdlib>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_server_events.h"
#include "client/features/buying/purchases/in_apps_service.h"
#include "client/features/buying/web_payments/boa_compra_product.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using Model::Store::CurrencyPack;
using Model::Store::StorePack;
using Ways = std::vector<Model::Store::PaymentCountryMethodPlatform>;

constexpr CommonLogCategories Log = CommonLogCategories::Store;
constexpr const char* Web = Services::InApps::BoaCompra::BoaCompraProduct::Method;
/// Seconds that a player who wants to buy may be kept waiting for another way to pay.
constexpr double Patience = 5;

bool IsBoaCompraAvailable(const Ways& ways, const std::string& country) {
    const bool isAvailable = std::ranges::any_of(ways, [&](const auto& way) {
        return way.PaymentMethod && way.PaymentMethod->Uid == Web && way.PaymentCountry &&
               way.PaymentCountry->ISO == country;
    });
    KWLog::L(Log)(isAvailable ? "StoreBandWidget: BoaCompra is available" : "StoreBandWidget: BoaCompra not available");
    return isAvailable;
}

/// Hears the one page that was asked for, among all that come.
struct WebPage : virtual engine::Tracked {
    explicit WebPage(std::string zone) : zone(std::move(zone)) {
        IOC::ActiveContainer::Resolve<IServerEvents>()->SubscribeToServerExtension(
            *this, "currency.packs", ServerExtensionHandler::Of<&WebPage::OnPage>(this));
    }
    ~WebPage() override { IOC::ActiveContainer::Resolve<IServerEvents>()->UnregisterServerListener(*this); }
    void OnPage(const engine::GameServerObject& params) {
        const ServerObject answer(params);
        if (answer.GetString("zone") != zone) return;
        hasCome = true;
        if (answer.GetString("pm") == Web) packs = StorePack::CreateOrEmpty(answer).CurrencyPacks;
    }

    const std::string zone;
    bool hasCome = false;
    std::vector<CurrencyPack> packs;
};

/// The one with the nearest amount.
engine::Task<std::optional<CurrencyPack>> FindOnTheWeb(CurrencyPack wanted, std::string country) {
    static int last = 0;
    const auto page = std::make_shared<WebPage>(StorePack::WebZone + std::to_string(++last));
    GameRequests::RequestCurrencyPacks(*wanted.CurrencyType, Web, country, page->zone);
    const std::function<bool()> hasCome = [page] { return page->hasCome; };
    co_await engine::UntilOrAfter(Patience, hasCome);
    const auto distance = [&](const CurrencyPack& pack) { return std::abs(std::int64_t(pack.Amount) - wanted.Amount); };
    const auto nearest = std::ranges::min_element(page->packs, {}, distance);
    if (nearest != page->packs.end()) co_return *nearest;
    KWLog::W(Log)("Could not find matching BoaCompra currency pack");
    co_return std::nullopt;
}

std::string TextOr(const char* key, const char* otherwise) {
    const ILocales& locales = ILocales::Current();
    return locales.HasKey(key) ? locales.Get(key) : otherwise;
}

}  // namespace

engine::Task<std::optional<ChosenPayment>> ChoosePayment(ChosenPayment usual, Ways ways) {
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    const std::string country = player ? player->Country : "";
    if (usual.Method == Web || !usual.Pack.CurrencyType || !IsBoaCompraAvailable(ways, country)) co_return usual;
    const std::optional<Model::Store::CurrencyPack> web = co_await FindOnTheWeb(usual.Pack, country);
    if (!web) co_return usual;

    const PopupPaymentMethod::Texts texts{
        TextOr("PopupPaymentMethod.ChoosePaymentMethod", ""), TextOr("PopupPaymentMethod.GooglePlay", "Google Play"),
        TextOr("PopupPaymentMethod.BoaCompra", "BoaCompra"), TextOr("PopupPaymentMethod.GooglePlayInfo", ""),
        TextOr("PopupPaymentMethod.BoaCompraMoreInfo", "")};
    const PopupPaymentMethod::Answer answer = co_await PopupPaymentMethod::Ask(texts);
    if (answer == PopupPaymentMethod::Answer::None) co_return std::nullopt;
    if (answer == PopupPaymentMethod::Answer::First) co_return usual;
    IOC::ActiveContainer::Resolve<Services::InApps::IInAppsService>()->RemoveProductData(web->PaymentUID);
    co_return ChosenPayment{*web, Web};
}

}  // namespace KestrowLib

void PopupPaymentMethod::Describe(engine::ClassBuilder<PopupPaymentMethod>& type) {
    using Self = PopupPaymentMethod;
    type.Base<BaseUIView>()
        .Field("buttonClose", &Self::buttonClose_)
        .Field("button1", &Self::button1_)
        .Field("button2", &Self::button2_)
        .Field("labelText", &Self::labelText_)
        .Field("labelButton1", &Self::labelButton1_)
        .Field("labelButton2", &Self::labelButton2_)
        .Field("labelMoreInfo1", &Self::labelMoreInfo1_)
        .Field("labelMoreInfo2", &Self::labelMoreInfo2_);
}

/// Whatever takes the popup away ends the question.
engine::Task<PopupPaymentMethod::Answer> PopupPaymentMethod::Ask(Texts texts) {
    const auto views = KestrowLib::IOC::ActiveContainer::Resolve<Kestrow::SDK::Views::IUIViewService>();
    const auto answer = std::make_shared<Answer>(Answer::None);
    const auto request = views->CreateViewRequest<PopupPaymentMethod>();
    request->AddViewParameter(TEXTS, texts).AddViewParameter(ON_ANSWER, answer);
    co_await request->Execute(views.Service());
    const std::function<bool()> isClosed = [request] { return !request->View(); };
    co_await engine::Until(isClosed);
    co_return *answer;
}

engine::Task<PopupPaymentMethod::Answer> PopupPaymentMethod::AskYesNo(std::string question) {
    const KestrowLib::ILocales& locales = KestrowLib::ILocales::Current();
    return Ask({std::move(question), locales.Get("Generic.Yes"), locales.Get("Generic.No")});
}

engine::Task<> PopupPaymentMethod::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    const Texts texts = parameters.Get<Texts>(TEXTS);
    onAnswer_ = parameters.Get<std::shared_ptr<Answer>>(ON_ANSWER);
    labelText_->SetPlainText(texts.Question);
    labelButton1_->SetPlainText(texts.Answer1);
    labelButton2_->SetPlainText(texts.Answer2);
    labelMoreInfo1_->SetPlainText(texts.MoreInfo1);
    labelMoreInfo2_->SetPlainText(texts.MoreInfo2);
    buttonClose_->OnClick.AddListener({*this, [this] { Quit(); }});
    button1_->OnClick.AddListener({*this, [this] { End(Answer::First); }});
    button2_->OnClick.AddListener({*this, [this] { End(Answer::Second); }});
    return BaseUIView::Initialize(parameters);
}

void PopupPaymentMethod::End(Answer answer) {
    if (onAnswer_) *std::exchange(onAnswer_, nullptr) = answer;
    Quit();
}
