#include "client/features/campaigns/pages/campaign_interaction.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/collections/dictionary_extensions.h"
#include "client/base/util/json/json_extensions.h"
#include "client/base/util/text/string_utils.h"
#include "client/features/campaigns/engine/campaign_run.h"
#include "client/features/campaigns/pages/campaign_scripts.h"
#include "client/screens/web_pages/web_page_settings.h"
#include "engine/tasks/scheduler.h"

namespace Kestrow::SDK::Campaign {

using Actors::ActionDecisionType;
using Diagnostics::CoreLogger;
using KestrowLib::Services::InApps::IInAppsService;
using KestrowLib::Services::InApps::PurchaseResult;

namespace {

namespace Fields = KestrowLib::Extensions::MiscExt;
namespace Scripts = CampaignWebViewUtils;

std::string ParameterOf(const WebView::IWebViewMessage::Data& parameters, std::string_view name) {
    return Extensions::DictionaryExtensions::Get(parameters, name, std::string());
}

ActionDecisionType ToDecision(int number) {
    const bool isKnown = number >= 0 && number <= int(ActionDecisionType::UNDEFINED);
    return isKnown ? ActionDecisionType(number) : ActionDecisionType::UNDEFINED;
}

/// What the player has answered stays out of the log.
std::string TextOf(const WebView::IWebViewMessage::Data& parameters) {
    std::string text;
    for (const auto& [name, value] : parameters)
        if (name != "response") text += "[" + name + ": " + value + "]";
    return text;
}

engine::EngineException Problem(const std::string& what) { return engine::EngineException("The page " + what); }

}  // namespace

std::vector<engine::EnumValue> EnumNames(GenericCampaignInteraction::FrameMessageType*) {
    return {{"DECISION", 0},   {"PACK_UPDATE_REQUEST", 1}, {"SHOW_FRAME", 2},
            {"LOAD_FRAME", 3}, {"PARENT_SIZE", 4},         {"KILL", 5}};
}

GenericCampaignInteraction::GenericCampaignInteraction(KestrowLib::WidgetWebview& widget, CampaignPage page,
                                                       ICampaignManagerWebView& host)
    : widget_(widget),
      host_(host),
      store_(KestrowLib::IOC::ActiveContainer::Resolve<IInAppsService>()),
      page_(std::move(page)) {
    widget.OnMessageReceived += WebView::MessageHandler::Of<&GenericCampaignInteraction::OnMessage>(this);
    widget.OnWebViewLoadComplete += WebView::LoadCompleteDelegate::Of<&GenericCampaignInteraction::OnLoaded>(this);
}

/// Another page in place of the one that had the steps has no way back into the game.
void GenericCampaignInteraction::OnLoaded(WebView::IWebViewClient&, int, const std::string&) {
    if (jsCarouselIsInitialized_) host_.OnFailed.InvokeSafe();
}

// What the page says

/// It keeps what it has to say until it is asked for the next message.
void GenericCampaignInteraction::OnMessage(const std::string& path, const Parameters& parameters) {
    if (path == "carouselLoaded") return;
    const std::string type = ParameterOf(parameters, "type");
    CoreLogger::Campaigns().Info()(
        "Handling message from webview: event '{0}', params: '{1}' , jsCarouselIsInitialized: '{2}'", type,
        [&] { return TextOf(parameters); }, jsCarouselIsInitialized_);
    const engine::Ref<GenericCampaignInteraction> self(this);  // it may be told to close
    try {
        if (KestrowLib::Settings::WebPageSettings::MayCommandGame(widget_.PageAddress()))
            ProcessMessage(type, parameters);
        else
            CoreLogger::Campaigns().Error()("Somebody else's page wants something of the game");
    } catch (const std::exception& error) {
        CoreLogger::Campaigns().Error()("ExceptionOccurred while processing message from webview: {0}", error.what());
    }
    if (self) widget_.EvaluateJavascript(Scripts::AskForNextMessage, {});
}

void GenericCampaignInteraction::ProcessMessage(const std::string& type, const Parameters& parameters) {
    if (type == "loadFinished") {
        CoreLogger::Campaigns().Info()("Carousel load complete.");
        RegisterUIEvent("CAMPAIGN_CAROUSEL_LOADED");
        GenerateCarouselCampaigns();
    } else if (type == "ready") {
        jsCarouselIsInitialized_ = true;
    } else if (type == "action") {
        const std::string decision = ParameterOf(parameters, "idActionDecision");
        ProcessActionMessage(Fields::Convert(decision, -1), ParameterOf(parameters, "response"));
    } else if (type == "eval") {
        ProcessEvalMessage(ParameterOf(parameters, "zoneId"), ParameterOf(parameters, "status"),
                           ParameterOf(parameters, "message"));
    } else if (type == "close") {
        host_.OnFailed.InvokeSafe();
    }
}

void GenericCampaignInteraction::ProcessActionMessage(std::int32_t decision, const std::string& response) {
    const auto frame = Extensions::JSONExtensions::FromJSONString(response);
    if (!frame) throw Problem("has sent no JSON");
    if (decision < 0) throw Problem("doesn't say which step it means");
    const engine::Table data = Extensions::HashtableExtensions::GetHash(*frame, "data");
    const auto type = FrameMessageType(Fields::GetInt(*frame, "type", -1));
    CoreLogger::Campaigns().Info()("Process frame with type: {0}", type);
    switch (type) {
        case FrameMessageType::DECISION:
            return host_.OnDecisionMade.InvokeSafe(decision, ToDecision(Fields::GetInt(data, "decision", -1)), data);
        case FrameMessageType::PACK_UPDATE_REQUEST:
            UpdatePack(decision, data);
            break;
        case FrameMessageType::LOAD_FRAME:
            loadedActions_.insert(decision);
            RegisterUIEvent("CAMPAIGN_LOADED_ACTION");
            break;
        default:
            break;
    }
}

void GenericCampaignInteraction::ProcessEvalMessage(const std::string& zoneId, const std::string& status,
                                                    const std::string& message) {
    CoreLogger::Campaigns().Info()("ProcessEvalMessage status: {0}", status);
    auto zone = zones_.extract(zoneId);
    if (!zone)
        return CoreLogger::Campaigns().Error()(
            "ProcessEvalMessage no callback on zone '{0}'. status: '{1}' message: '{2}'", zoneId, status, message);
    if (status == "OK") return void(zone.mapped().Complete());
    const engine::Ref<GenericCampaignInteraction> self(this);
    zone.mapped().Fail(std::make_exception_ptr(Problem("has failed")));
    if (self) host_.OnFailed.InvokeSafe();
}

// What the game says

engine::Task<> GenericCampaignInteraction::RunJavascript(const std::string& zone, const std::string& code) {
    const engine::CompletionSource<> answer;
    const std::string zoneId = zone + KestrowLib::StringUtils::NewGuid();
    zones_.emplace(zoneId, answer);
    // A page without these scripts, or one that broke, won't answer.
    widget_.EvaluateJavascript(Scripts::BuildStringJavaScript(code, zoneId),
                               {*this, [this, zoneId](const WebView::ScriptResult& result) {
                                    if (result.resultCode == "0" || !zones_.contains(zoneId)) return;
                                    CoreLogger::Campaigns().Error()("Failed to run javascript for zone '{0}'", zoneId);
                                    ProcessEvalMessage(zoneId, result.resultCode, "");
                                }});
    return answer.Task();
}

/// The addresses of the steps hold the player's login.
engine::Task<> GenericCampaignInteraction::GenerateCarouselCampaigns() {
    try {
        co_await RunJavascript("GenerateCarouselCampaigns",
                               Scripts::BuildStringCarrousel(page_.decisions, page_.metaData));
        jsCarouselIsInitialized_ = true;
        CoreLogger::Campaigns().Info()("[Webview] Carousel run JS result (initialized): {0}", true);
    } catch (const engine::EngineException& error) {
        CoreLogger::Campaigns().Error()("No campaign on this page: {0}", error.what());
    }
}

engine::Task<> GenericCampaignInteraction::ShowActionDecision(std::int32_t id) {
    RegisterUIEvent("CAMPAIGN_SHOW_ACTION");
    const std::function<bool()> isReady = [this] { return jsCarouselIsInitialized_; };
    co_await engine::UntilOrAfter(Patience, isReady);
    if (!isReady()) throw Problem("doesn't get ready");
    co_await RunJavascript("ShowActionDecision", Scripts::BuildStringActionDecision(id));
}

/// The page asks for the price that the store has for a pack.
engine::Task<> GenericCampaignInteraction::UpdatePack(std::int32_t decision, engine::Table data) {
    using Extensions::HashtableExtensions::GetHash;
    engine::Table offer = GetHash(data, "pack_data"), pack = GetHash(offer, "pack");
    const auto record = Actors::CurrencyPack::CreateOrEmpty(pack);
    CoreLogger::Campaigns().Info()(
        "Process PackUpdateRequest for currency pack: Id {0}. FormatPrice: {1}. Paymend UID: {2}. Data: {3}",
        record.IdCurrencyPack, record.FormatPrice, record.PaymentUID,
        [&] { return Extensions::JSONExtensions::ToJSONString(pack).value_or("?"); });
    const std::vector<Actors::CurrencyPack> packs{record};
    const bool isRegistered = co_await store_->RegisterProducts(packs, true);
    CoreLogger::Campaigns().Info()("Registering product (inApps) {0} with price: {1} ended {2}", record.IdCurrencyPack,
                                   record.FormatPrice, isRegistered);
    if (!isRegistered) co_return store_->ShowPurchaseError(PurchaseResult::ProductUnavailable);
    const auto product = store_->GetOrAddProductData(record);
    CoreLogger::Campaigns().Info()("Retrieved product data (inApps) {0}", *product);
    // Of a pack that the store doesn't list, there is only what the page itself has said.
    const bool isSold = product->AvailableToPurchase && !product->Price.empty();
    if (!isSold) CoreLogger::Campaigns().Error()("The store doesn't sell {0}", product->Sku);
    pack.Set("formatPrice", isSold ? product->Price : "StorePack.NoSKUPrize");
    offer.Set("pack", pack);
    data.Set("pack_data", offer);
    RunJavascript("MessagePackUpdateRequest", Scripts::BuildStringPackUpdateRequest(decision, data));
    if (!store_->IsReady()) store_->ShowPurchaseError(PurchaseResult::StoreNotReady);
}

/// Campaigns are told apart by their first step.
void GenericCampaignInteraction::RegisterUIEvent(const std::string& name) const {
    RegisterUICampaignEvent(page_.decisionPoint, name, std::to_string(page_.firstDecision),
                            std::to_string(page_.campaignId));
}

}  // namespace Kestrow::SDK::Campaign
