#pragma once

#include <map>

#include "client/servers/net/requests/game_request.h"
#include "client/servers/net/users/currency_type.h"

/// What the screens ask of the game server. Each answers whether the request left; what the server says to it comes to
/// those who listen to its command, or to whoever awaits `Ask`, see GameRequest. Requests after which the player sits
/// somewhere else are those of RoomRequests.
namespace KestrowLib::GameRequests {

using Int = std::int32_t;
using Long = std::int64_t;
using Text = std::string;
using OptionalText = std::optional<std::string>;

// clang-format off

// Players
inline constexpr GameRequest<>                      RequestLobbyUsers{"lobby.listUsers"};
inline constexpr GameRequest<Long, OptionalText>    RequestUserVariables{"lobby.userVariables", {"id", "z"}};
inline constexpr GameRequest<Long, OptionalText>    RequestUserProfile{"lobby.profile", {"id", "zone"}};
inline constexpr GameRequest<Long, Text>            RequestBasicVariables{"lobby.basicVariables", {"id", IfAny("z")}};
inline constexpr GameRequest<>                      RequestRanges{"lobby.listRanges"};
inline constexpr GameRequest<Long>                  RequestAchievementList{"lobby.achievedAchievements", {"id"}};
inline constexpr GameRequest<Text, bool>            RequestChangeNickName{"lobby.changeNickname", {"nickname", "test"}};
inline constexpr GameRequest<>                      RequestResendValidationMail{"lobby.resendValidationMail0"};
/// The player's words, and the lines of the chat that they are about.
inline constexpr GameRequest<Text, Text>            SendLobbyReport{"lobby.report", {"m", "h"}};
inline constexpr GameRequest<Text>                  RequestAdminAction{"lobby.admin", {"value"}};

// Money and gifts
/// From the newest on: the first, how many, and the dates between which they lie, in milliseconds.
inline constexpr GameRequest<Int, Int, Long, Long>  RequestUserPayments{"currency.userPayments", {"firstResult", "maxResults", IfAny("firstDate"), IfAny("lastDate")}};
/// Pays for something: why, how much, and the wire number of the currency. By its key the server tells afterwards
/// whether this was the last payment, see LotteryTickets.
inline constexpr GameRequest<Text, Long, Int, Long> RequestDeleteCurrency{"lobby.deleteCurrency", {"reason", "amount", "currencyType", IfAny("key")}};
inline constexpr GameRequest<Text, Int>             RequestHaveRewardAction{"lobby.haveRewardAction", {"d", "u"}};
inline constexpr GameRequest<>                      CollectDailyBonus{"lobby.collectbonus"};
inline constexpr GameRequest<>                      RequestStoreGifts{"store.gifts"};

// The store. Equipment types are texts such as "lobby.private.game".
inline constexpr GameRequest<Text, Text>            RequestItemsByEquipmentType{"store.itemsByEquipmentType", {"et", "zone"}};
inline bool RequestPrivateGameItem() { return RequestItemsByEquipmentType("lobby.private.game"); }
inline bool RequestPairsGameItem() { return RequestItemsByEquipmentType("lobby.pair.game"); }
inline bool RequestFastGameItem() { return RequestItemsByEquipmentType("lobby.fast.game"); }
inline constexpr GameRequest<Text, Int, Int>        RequestOpenInventory{"store.openInventory", {"equipmentTypeInventory", IfAny("firstResult"), IfAny("maxResults")}};
inline constexpr GameRequest<Long, Int>             RequestStoreUse{"store.use", {"id", "c"}};

// Rankings, tournaments, campaigns
inline constexpr GameRequest<>                      RequestRankingStatus{"ranking.rankingstatus"};
/// Of this week or, with 1, of the last one.
inline constexpr GameRequest<std::int16_t, bool>    RequestRankingRanking{"ranking.ranking", {"prev", "total"}};
inline constexpr GameRequest<std::optional<Int>>    RequestTournamentInfo{"tournament.info", {"idRound"}};
inline constexpr GameRequest<>                      RequestTournamentNext{"tournament.next"};
inline constexpr GameRequest<>                      RequestTournamentJoin{"tournament.join"};
inline constexpr GameRequest<>                      RequestCampaignList{"campaign.list"};

// In the room that the player is in
/// This client's screen for the match is there. With the account.
inline constexpr GameRequest<Long>                  SendPlayerReady{"game.clientReady", {"id"}, RequestTarget::Room};
/// Back to the lobby: whether the player only watched, or the match hadn't begun.
inline constexpr GameRequest<bool>                  RequestExitRoom{"room.lobby", {"notPlaying"}};
/// The server plays for the player until they are back.
inline constexpr GameRequest<bool>                  RequestManualAbsent{"game.manualAbsent", {"manualAbsent"}, RequestTarget::Room};
/// The only opponent has left. With the step of the match that this client knows.
inline constexpr GameRequest<bool, Int>             RequestAcceptWin{"game.acceptWin", {"accept", "sp"}, RequestTarget::Room};
inline constexpr GameRequest<>                      RequestGameStart{"game.start", {}, RequestTarget::Room};
inline constexpr GameRequest<bool>                  RequestGameConfirm{"game.confirm", {"confirm"}, RequestTarget::Room};
/// With the account of the one to play with.
inline constexpr GameRequest<Long>                  RequestGamePartner{"game.partner", {"id"}, RequestTarget::Room};
inline constexpr GameRequest<>                      RequestTimeTurnEnd{"timeTurnEnd", {}, RequestTarget::Room};
inline constexpr GameRequest<Long>                  RequestIncreaseBet{"game.increaseBet", {"coins"}, RequestTarget::Room};
inline constexpr GameRequest<bool>                  RequestIncreaseBetResponse{"game.increaseBetResponse", {"accept"}, RequestTarget::Room};
inline constexpr GameRequest<>                      RequestDoubleOrNothingStatus{"doubleOrNothing.status", {}, RequestTarget::Room};
inline constexpr GameRequest<bool, Int>             RequestDoubleOrNothingExecute{"doubleOrNothing.execute", {"play", "attempts"}, RequestTarget::Room};

// clang-format on

/// The player has done something that is rewarded: what, how often, and for which benefit, if any. Told once the line
/// to the server is sure to live.
void RequestLobbyAction(const std::string& action, Int usages, Int benefitId = -1);

enum class ItemScope : Int { Other = -1, Global, Lobby, Game };
/// The answer repeats the id.
bool RequestInventory(ItemScope scope, const OptionalText& equipmentType, Int requestId);
/// The answer, "store.buy", names the item.
inline bool RequestStoreBuy(Int itemId, CurrencyType currency) {
    constexpr GameRequest<Int, Int> purchase{"store.buy", {"id", "type"}};
    return purchase(itemId, CurrencyTypeConv::ToInt(currency));
}
bool RequestAcceptGift(Long giftId, bool accept);

/// By the payment platform of this build, unless another method is named.
bool RequestCurrencyPacks(CurrencyType currency, const std::string& paymentMethod = {}, const std::string& country = {},
                          const OptionalText& zone = {});
bool RequestAllPacks(const OptionalText& zone = {});

bool RequestCampaignShowed(Int campaignId);
bool RequestCampaignAccepted(Int campaignId);

/// Any other command, with texts as parameters. Nothing without a name.
bool RequestGeneric(const std::string& command, const std::map<std::string, std::string>& parameters);

}  // namespace KestrowLib::GameRequests
