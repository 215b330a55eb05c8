#include "sandbox/campaigns/older_campaigns.h"

#include "sandbox/backend/backend.h"
#include "sandbox/buying/store.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using OlderAnswer = std::optional<GameServerObject>;

constexpr char Lottery[] = "campaign.christmasLottery";
constexpr std::uint8_t ToPlay = 12;

/// A text with a picture and a button.
GameServerObject Message(std::int32_t id, const char* title, const char* text, const char* picture) {
    return {{"id", id}, {"gr", true}, {"tit", title}, {"m", text}, {"g", picture}, {"d", ToPlay}};
}

GameServerObject FirstPack(const Store& store, const Account& account, std::int64_t currency) {
    return store.Page(account, currency).Get<GameServerArray>("cp").Get<GameServerObject>(0);
}

}  // namespace

void AddOlderCampaigns(GameServer& game, const Store& store, const BackendOptions& options) {
    game.Add("campaign.list", [&store, &options](Account& account, const GameServerObject&) -> OlderAnswer {
        if (options.campaigns.empty()) return GameServerObject();
        const GameServerObject greeting{
            {"a", Message(1, "Welcome back", "The tables are open. Who begins?", "campaigns/pawn")},
            {"onlyShow", true}};
        const GameServerObject packs{
            {"a", GameServerObject{{"id", std::int32_t(2)}, {"gr", false}}},
            {"pk", GameServerArray::Of(FirstPack(store, account, 0), FirstPack(store, account, 1))}};
        const GameServerObject lottery{{"a", Message(3, "Lottery", "Choose your number.", "campaigns/present")},
                                       {"extraInfo", Lottery}};
        return GameServerObject{{"c", GameServerArray::Of(greeting, packs, lottery)}};
    });
}

}  // namespace sandbox
