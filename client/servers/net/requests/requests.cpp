#include "client/servers/net/requests/requests.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/servers/settings/project_settings.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib::GameRequests {

namespace {

/// It was often done in another program, and the line may have died meanwhile without a word: nobody hears what is told
/// there. So the server has to answer something first.
engine::Task<> TellOnceServerAnswers(engine::GameServerObject deed) {
    constexpr GameRequest<> question{"lobby.timeserver"};
    const std::function<bool()> isLoggedIn = [] { return IGameClient::Current().MySelf() != nullptr; };
    const int player = ILoginState::Current().PlayerNumber();
    for (;;) {
        const auto answer = co_await question.Ask();
        if (player != ILoginState::Current().PlayerNumber()) co_return;
        if (answer.Success()) break;
        co_await engine::Delay(1);
        co_await engine::Until(isLoggedIn);
    }
    SendGameRequest("lobby.action", deed);
}

}  // namespace

void RequestLobbyAction(const std::string& action, Int usages, Int benefitId) {
    engine::GameServerObject parameters{{"d", action}, {"u", usages}};
    if (benefitId >= 0) parameters.Put("idBenefit", benefitId);
    // Whoever invites all friends at once has also invited friends.
    if (action == "inviteAllFriendsDirectPrize") RequestLobbyAction("social.invite", usages);
    TellOnceServerAnswers(parameters);
}

bool RequestInventory(ItemScope scope, const OptionalText& equipmentType, Int requestId) {
    constexpr GameRequest<Int, bool, Int, OptionalText> inventory{"store.inventory", {"s", "t", "c", "et"}};
    return inventory(Int(scope), false, requestId, equipmentType);
}

/// The server wants the lower half of the id.
bool RequestAcceptGift(Long giftId, bool accept) {
    return SendGameRequest("store.actionGift", {{"g", Int(std::uint64_t(giftId))}, {"a", accept}});
}

bool RequestCurrencyPacks(CurrencyType currency, const std::string& paymentMethod, const std::string& country,
                          const OptionalText& zone) {
    constexpr GameRequest<Text, Text, Int, OptionalText> packs{"currency.packs",
                                                               {"pm", IfAny("country"), "ct", "zone"}};
    return packs(paymentMethod.empty() ? ProjectSettings::GetPaymentPlatform() : paymentMethod, country,
                 CurrencyTypeConv::ToInt(currency), zone);
}

bool RequestAllPacks(const OptionalText& zone) {
    constexpr GameRequest<Text, OptionalText> packs{"currency.packs", {"pm", "zone"}};
    return packs(ProjectSettings::GetPaymentPlatform(), zone);
}

bool RequestCampaignShowed(Int campaignId) {
    return SendGameRequest("campaign.showed", {{"a", false}, {"ad", campaignId}});
}

bool RequestCampaignAccepted(Int campaignId) {
    return SendGameRequest("campaign.showed", {{"a", true}, {"ad", campaignId}});
}

bool RequestGeneric(const std::string& command, const std::map<std::string, std::string>& parameters) {
    if (command.empty()) return false;
    engine::GameServerObject texts;
    for (const auto& [key, value] : parameters) texts.Put(key, value);
    return SendGameRequest(command, texts);
}

}  // namespace KestrowLib::GameRequests
