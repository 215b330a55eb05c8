#include "sandbox/rewards/reward_actions.h"

#include "sandbox/backend/json_reading.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/rewards/payouts.h"

namespace sandbox {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;

struct Reward {
    const char* action;
    std::int32_t id;  ///< of the benefit
    const char* what;
    std::int32_t amount;
};
constexpr Reward Rewards[] = {{"social.share", 1, "lobby.coins", 60},
                              {"social.dailyGift", 2, "lobby.coins", 120},
                              {"social.dailyGift", 3, "lobby.credits", 4}};
/// The older lobby asks for it before it shows the lottery of a campaign.
constexpr char Lottery[] = "campaign.christmasLottery";
constexpr std::int32_t LotteryIsOpen = 100001;
constexpr std::int32_t ShareForGift = 2;  ///< what is asked for the gift of the day

std::string ActionOf(const GameServerObject& params) {
    const auto* const action = params.Find<std::string>("d");
    return action ? *action : std::string();
}

}  // namespace

void AddRewardActions(GameServer& game, PlayerRecords& players, Payouts& payouts) {
    const auto today = [&game] { return game.Options().UnixTime() / 86'400'000; };
    const auto isOpen = [=, &players](const Account& account, const std::string& action) {
        PlayerRecord* const player = players.FindByAccount(account.id);
        return player && NumberIn(TableOf(player->more["rewardActions"]), action) != today();
    };
    const auto describe = [=](const Account& account, const std::string& action) {
        GameServerObject answer{{"d", action}};
        if (action == Lottery) return answer.Put("required", LotteryIsOpen);
        GameServerArray benefits;
        for (const Reward& reward : Rewards)
            if (reward.action == action)
                benefits.Add(
                    GameServerObject{{"id", reward.id}, {"t", 2}, {"de", reward.what}, {"int", reward.amount}});
        if (benefits.IsEmpty() || !isOpen(account, action)) return answer;
        return answer.Put("benefits", benefits).Put("required", ShareForGift);
    };
    game.Add("lobby.haveRewardAction",
             [=](Account& account, const GameServerObject& params) { return describe(account, ActionOf(params)); });
    game.Add("lobby.action", [=, &game, &players, &payouts](Account& account, const GameServerObject& params) {
        const std::string action = ActionOf(params);
        const auto* const chosen = params.Find<std::int32_t>("idBenefit");
        for (const Reward& reward : Rewards) {
            if (reward.action != action || (chosen && *chosen != reward.id) || !isOpen(account, action)) continue;
            PlayerRecord& player = *players.FindByAccount(account.id);
            engine::Table taken = TableOf(player.more["rewardActions"]);
            taken.Set(action, today());
            player.more.Set("rewardActions", taken);
            payouts.Pay(player, {{reward.what, reward.amount}});
        }
        game.Tell(account, "lobby.haveRewardAction", describe(account, action));
        return std::optional<GameServerObject>();
    });
}

}  // namespace sandbox
