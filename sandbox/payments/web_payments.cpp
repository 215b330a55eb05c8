#include "sandbox/payments/web_payments.h"

#include <algorithm>
#include <random>

#include "engine/data/json.h"
#include "engine/files/files.h"
#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/backend/signature.h"
#include "sandbox/buying/store.h"

namespace sandbox {
namespace {

using engine::Table;
using httplib::Request;
using httplib::Response;

constexpr const char* kHtml = "text/html;charset=utf-8";
/// Of the page's messages to the game.
constexpr const char *kPaid = "1", *kCancelled = "2", *kDeclined = "7";
/// Of the store's own page.
constexpr const char* kOwned = "owned";

std::string RandomText() {
    std::random_device random;
    return std::to_string(random()) + std::to_string(random());
}

}  // namespace

WebPayments::WebPayments(BackendServices& services, Store& store, PlayerRecords& players, std::string pagesFolder,
                         std::string address)
    : store_(store),
      players_(players),
      pages_(std::move(pagesFolder)),
      address_(std::move(address)),
      key_(RandomText()) {
    AddCheckout(services);
    AddPhoneBills(services);
}

std::string WebPayments::Begin(Order wanted) {
    const std::string order = "web-" + RandomText();
    orders_[order] = std::move(wanted);
    return order;
}

std::string WebPayments::Proof(const std::string& order) const { return SignatureOf(key_, order); }

const WebPayments::Order* WebPayments::Find(const std::string& order, const std::string& proof) const {
    const auto found = orders_.find(order);
    return found == orders_.end() || proof != Proof(order) ? nullptr : &found->second;
}

std::string WebPayments::Page(const std::string& name, const Table& texts) const {
    std::string page = engine::ReadWholeFile(pages_ + "/" + name).value_or("");
    for (const auto& [key, value] : texts) {
        const std::string place = "{{" + key + "}}", text = EscapeHtml(*value.If<std::string>());
        for (std::size_t at = page.find(place); at != page.npos; at = page.find(place, at + text.size()))
            page.replace(at, place.size(), text);
    }
    return page;
}

std::string WebPayments::OrderPage(const std::string& order) const {
    const auto& [account, pack, language, begun] = orders_.at(order);
    const bool isByPhone = begun == Place::PhoneBill;
    return Page("checkout.html",
                {{"title", TextIn(pack, "title")},
                 {"price", TextIn(pack, "formatPrice")},
                 {"asks", isByPhone ? "This is where your phone number would be asked for. Nobody takes any money here."
                                    : "This is where your card would be asked for. Nobody takes any money here."},
                 {"refusal", isByPhone ? "Pay without credit" : "Pay with an empty card"},
                 {"order", order},
                 {"proof", Proof(order)},
                 {"language", language}});
}

/// Another page may have sold the same since this one opened. Who presses twice has paid once.
std::string WebPayments::Pay(const std::string& name, const Order& order) {
    const PlayerRecord* const player = players_.FindByAccount(order.account);
    const bool isPaid = store_.Credited().Contains(name);
    if (!isPaid && player && store_.IsOwned(*player, order.pack)) return kOwned;
    store_.Deliver(order.account, order.pack, name);
    return kPaid;
}

/// The backend prepares an order, the checkout takes the money, and tells the backend before it tells the player.
void WebPayments::AddCheckout(BackendServices& services) {
    services.Add("GET", "/api/payment/boacompra/[^/]+/[A-Z]+/(\\d+)/\\d+",
                 [this](const Request& request, Response& response) {
                     const PlayerRecord* const player = players_.FindByToken(request.get_param_value("kestrowToken"));
                     const std::string language = player ? TextIn(player->more, "language") : "";
                     const Table pack = store_.FindPack(std::atoll(request.matches[1].str().c_str()), language);
                     if (!player || pack.IsEmpty()) return void(response.status = player ? 404 : 401);
                     const std::string order = Begin({player->account, pack, language});
                     const Table parameters{{"store_id", "sandbox"},
                                            {"return", address_ + "checkout/result"},
                                            {"notify_url", address_ + "checkout/pay"},
                                            {"currency_code", "EUR"},
                                            {"order_id", order},
                                            {"order_description", pack["title"]},
                                            {"amount", pack["formatPrice"]},
                                            {"client_email", "player@example.com"},
                                            {"hash_key", Proof(order)},
                                            {"test_mode", "0"},
                                            {"payment_id", order},
                                            {"language", language},
                                            {"url", address_ + "checkout"}};
                     response.set_content(engine::WriteJson(parameters).value(), "application/json;charset=utf-8");
                 });
    services.Post("/checkout", [this](const Request& request, Response& response) {
        const std::string order = BackendServices::Field(request, "order_id");
        if (!Find(order, BackendServices::Field(request, "hash_key"))) return void(response.status = 403);
        response.set_content(OrderPage(order), kHtml);
    });
    services.Post("/checkout/pay", [this](const Request& request, Response& response) {
        const std::string order = BackendServices::Field(request, "order");
        const std::string proof = BackendServices::Field(request, "proof");
        const std::string answer = BackendServices::Field(request, "answer");
        const Order* const found = Find(order, proof);
        if (!found || found->pack.IsEmpty()) return void(response.status = 403);
        const std::string result = answer == "pay" ? Pay(order, *found) : answer == "cancel" ? kCancelled : kDeclined;
        const std::string language = found->language.substr(0, 2);
        const bool isName = std::ranges::all_of(language, [](char letter) { return letter >= 'a' && letter <= 'z'; });
        response.set_redirect("/checkout/result?result=" + result + "&lang=" + (isName ? language : "en") +
                              "&order=" + order + "&proof=" + proof);
    });
    services.Get("/checkout/result", [this](const Request& request, Response& response) {
        const std::string result = request.get_param_value("result");  // goes into the page's script
        const auto results = {kPaid, kCancelled, kDeclined, kOwned};
        if (std::ranges::find(results, result) == results.end()) return void(response.status = 400);
        const Order* const order = Find(request.get_param_value("order"), request.get_param_value("proof"));
        const Place begun = order ? order->begun : Place::Game;
        const char* const teller = begun == Place::Game ? "game" : begun == Place::WebStore ? "store" : "phone";
        const Table news{{"result", result},
                         {"teller", teller},
                         {"title", order ? TextIn(order->pack, "title") : ""},
                         {"language", order ? order->language : ""}};
        response.set_content(Page("checkout_result.html", news), kHtml);
    });
    // The maker's own store sells by the same checkout.
    services.Post("/webstore/order", [this](const Request& request, Response& response) {
        const PlayerRecord* const player = players_.FindByToken(BackendServices::Field(request, "token"));
        const std::string language = BackendServices::Field(request, "language");
        const Table pack = store_.FindPack(std::atoll(BackendServices::Field(request, "pack").c_str()), language);
        if (!player || pack.IsEmpty()) return void(response.status = player ? 404 : 401);
        const bool isOwned = store_.IsOwned(*player, pack);  // the page may be older than the purchase
        const Table news{
            {"result", kOwned}, {"teller", "store"}, {"title", TextIn(pack, "title")}, {"language", language}};
        response.set_content(isOwned ? Page("checkout_result.html", news)
                                     : OrderPage(Begin({player->account, pack, language, Place::WebStore})),
                             kHtml);
    });
}

void WebPayments::AddPhoneBills(BackendServices& services) {
    services.AddForPlayer(
        "GET", "/web/payment/fortumo/info/\\d+/\\d+", [this](PlayerRecord& player, const Request& request) {
            const std::string language = BackendServices::LanguageOf(request);
            const std::string order = Begin({player.account, {}, language, Place::PhoneBill});
            return BackendReply{
                .body =
                    Table{{"sig", Proof(order)}, {"cuid", order}, {"service_id", "sandbox"}, {"credit_name", "coins"}}};
        });
    services.Get("/phonebill/sandbox", [this](const Request& request, Response& response) {
        const std::string name = request.get_param_value("cuid"), proof = request.get_param_value("sig");
        const Order* const order = Find(name, proof);
        if (!order) return void(response.status = 403);
        const Table texts{{"order", name}, {"proof", proof}, {"language", order->language}};
        response.set_content(Page("phone_bill.html", texts), kHtml);
    });
    services.Post("/phonebill/order", [this](const Request& request, Response& response) {
        const std::string name = BackendServices::Field(request, "order");
        const Order* const order = Find(name, BackendServices::Field(request, "proof"));
        if (!order) return void(response.status = 403);
        const Table pack =
            store_.FindPack(std::atoll(BackendServices::Field(request, "pack").c_str()), order->language);
        if (pack.IsEmpty()) return void(response.status = 404);
        // The page may be used again: each choice is an order of its own.
        response.set_content(OrderPage(Begin({order->account, pack, order->language, Place::PhoneBill})), kHtml);
    });
}

}  // namespace sandbox
