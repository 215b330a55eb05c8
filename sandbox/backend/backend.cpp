#include "sandbox/backend/backend.h"

#include "engine/files/files.h"
#include "sandbox/adverts/adverts.h"
#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/battle_pass/battle_pass.h"
#include "sandbox/buying/store.h"
#include "sandbox/campaigns/campaigns.h"
#include "sandbox/campaigns/promotions.h"
#include "sandbox/chat/talks.h"
#include "sandbox/community/daily_gifts.h"
#include "sandbox/community/friends.h"
#include "sandbox/community/past_matches.h"
#include "sandbox/device/device_services.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/goods/goods.h"
#include "sandbox/help_desk/help_desk.h"
#include "sandbox/lobby/table_offers.h"
#include "sandbox/minigames/minigames.h"
#include "sandbox/minigames/quiz.h"
#include "sandbox/missions/missions.h"
#include "sandbox/payments/web_payments.h"
#include "sandbox/pets/pets.h"
#include "sandbox/progress/achievements.h"
#include "sandbox/progress/administration.h"
#include "sandbox/progress/levels.h"
#include "sandbox/progress/ranking.h"
#include "sandbox/push/push_messages.h"
#include "sandbox/rewards/chests.h"
#include "sandbox/rewards/collections.h"
#include "sandbox/rewards/daily_bonus.h"
#include "sandbox/rewards/gifts.h"
#include "sandbox/rewards/payouts.h"
#include "sandbox/rewards/reward_actions.h"
#include "sandbox/tournaments/tournaments.h"

namespace sandbox {
namespace {

using engine::WebServer;

constexpr std::size_t kRememberedCalls = 1'000;
constexpr const char* kTalksFolder = "talks";
constexpr std::chrono::seconds kTimeBetweenTries{1};
constexpr const char* kNotSaved = "HTTP/1.1 500 Internal Server Error\r\nContent-Length: 0\r\n\r\n";

/// Spoils what would have been sent.
WebServer::Reply Spoil(WebServer::Reply reply, const CallMishap& mishap) {
    std::string& bytes = reply.bytes;
    const std::size_t body = bytes.find("\r\n\r\n") + 4;
    const std::size_t part = std::min(mishap.bytes.value_or((bytes.size() - body) / 2), bytes.size() - body);
    switch (mishap.kind) {
        case CallMishap::Kind::Dropped:
            bytes.clear();
            reply.keepsLine = false;
            break;
        case CallMishap::Kind::Cut:
        case CallMishap::Kind::Stalled:
            bytes.resize(body + part);
            reply.keepsLine = mishap.kind == CallMishap::Kind::Stalled;
            break;
        case CallMishap::Kind::Misstated: {
            constexpr std::string_view Name = "Content-Length: ";
            const std::size_t length = bytes.find(Name) + Name.size();
            bytes.replace(length, bytes.find('\r', length) - length, std::to_string(part));
            reply.keepsLine = false;
            break;
        }
        default:
            break;
    }
    reply.delay = mishap.delay;
    return reply;
}

}  // namespace

Backend::Backend(GameServer& game, BackendOptions options)
    : game_(game),
      options_(std::move(options)),
      players_(game.People(), options_.playersFile),
      server_([this](const std::string& request) { return Answer(request); }, options_.port, game.Options().clock),
      services_(std::make_unique<BackendServices>(game, players_, faults_, options_, Url(""),
                                                  [this](BackendCall call) { return Receive(std::move(call)); })),
      pushes_(std::make_unique<PushMessages>(*services_, game)),
      store_(std::make_unique<sandbox::Store>(*services_, game, players_, options_.data + "/packs.json")),
      webPayments_(
          std::make_unique<WebPayments>(*services_, *store_, players_, options_.data + "/content/pages", Url("/"))),
      goods_(std::make_unique<sandbox::Goods>(*services_, game, players_, options_.data + "/goods.json")),
      pets_(std::make_unique<sandbox::Pets>(*services_, game, players_, options_.data + "/pets.json")),
      promotions_(std::make_unique<Promotions>(*services_, game, players_, *goods_, options_.data)),
      campaigns_(std::make_unique<Campaigns>(*services_, game, players_, *store_, *promotions_, options_)),
      friends_(std::make_unique<sandbox::Friends>(*services_, game, players_)),
      tournaments_(std::make_unique<sandbox::Tournaments>(game)),
      payouts_(std::make_unique<Payouts>(players_, *goods_, *pets_, options_.data + "/goods.json")),
      gifts_(std::make_unique<sandbox::Gifts>(*services_, game, players_, *payouts_)),
      missions_(std::make_unique<Missions>(*services_, game, players_, *payouts_, options_.data + "/missions.json")),
      battlePass_(std::make_unique<BattlePass>(*services_, game, players_, *payouts_, *goods_, *gifts_,
                                               options_.data + "/battle_pass.json")),
      minigames_(std::make_unique<sandbox::Minigames>(*services_, game, players_, *goods_, *payouts_,
                                                      options_.data + "/minigames.json")),
      quiz_(std::make_unique<Quiz>(*services_, game, players_, *payouts_, options_.data + "/quiz.json")),
      ranking_(std::make_unique<Ranking>(*services_, game, players_, *gifts_)) {
    store_->grantItem = [this](const Account& account, std::int32_t item) {
        PlayerRecord* const player = players_.FindByAccount(account.id);
        if (player && item == BattlePass::PresentPremium)
            battlePass_->MakePremium(*player);
        else if (player)
            goods_->Grant(*player, {item});
    };
    store_->hasItem = [this](const Account& account, std::int32_t item) {
        PlayerRecord* const player = players_.FindByAccount(account.id);
        return player && goods_->Count(*player, item) > 0;
    };
    AddDailyBonus(game, players_, *payouts_, friends_->Ties());
    AddAdverts(*services_, game, *payouts_);
    AddChests(*services_, *goods_, *payouts_);
    AddCollections(*services_, *goods_, *payouts_, options_.data + "/goods.json");
    AddRewardActions(game, players_, *payouts_);
    AddDeviceServices(*services_);
    AddPastMatches(*services_, game, players_);
    AddDailyGifts(*services_, game, players_, friends_->Ties(), *gifts_);
    AddLevels(*services_, game, *pets_, [this](const Account& account) {
        if (PlayerRecord* const player = players_.FindByAccount(account.id)) goods_->Grant(*player, {ChestItem});
    });
    AddAchievements(game, players_, options_.data + "/achievements.json");
    AddAdministration(game);
    AddHelpDesk(*services_, options_.data + "/help_desk.json");
    AddTableOffers(*services_, game, players_);
    game.Talks().Recall(ListIn(players_.more, kTalksFolder));
    lastWords_ = game.Talks().LastWords();
    // Whoever came first to data that nobody can read would lack their things for ever.
    for (const std::string& name : engine::FilesIn(options_.data)) {
        const std::string file = options_.data + "/" + name;
        if (name.ends_with(".json") && !ReadJsonFile(file)) throw std::runtime_error(file + " is no JSON.");
    }
}

Backend::~Backend() = default;

void Backend::Update() {
    server_.Update();
    pushes_->Update();
    friends_->Update();
    tournaments_->Update();
    ranking_->Update();
    KeepTalks();
    SavePlayers();
}

/// On a full disk the players play on.
void Backend::SavePlayers() {
    const auto now = game_.Options().clock();
    if (now < nextSave_) return;
    players_.SaveAccounts();
    const bool wasDiskFull = std::exchange(isDiskFull_, players_.problem.has_value());
    if (!isDiskFull_) return;
    nextSave_ = now + kTimeBetweenTries;
    if (!wasDiskFull && options_.log) options_.log("The players can't be saved: " + *players_.problem);
}

void Backend::KeepTalks() {
    const std::int64_t last = game_.Talks().LastWords();
    if (std::exchange(lastWords_, last) == last) return;
    players_.more.Set(kTalksFolder, game_.Talks().Keep());
    players_.SaveSoon();
}

WebServer::Reply Backend::Answer(const std::string& request) {
    mishap_ = {};
    players_.problem.reset();
    WebServer::Reply reply = services_->Answer(request);
    if (players_.problem) reply.bytes = kNotSaved;  // so nobody relies on it
    return Spoil(std::move(reply), mishap_);
}

CallMishap Backend::Receive(BackendCall call) {
    calls_.push_back(std::move(call));
    if (calls_.size() > kRememberedCalls) calls_.pop_front();
    mishap_ = faults_.Take(calls_.back().path);
    const bool isUntouched = mishap_.kind == CallMishap::Kind::None && mishap_.delay.count() == 0;
    if (options_.mishap && isUntouched) mishap_ = options_.mishap(calls_.back());
    return mishap_;
}

}  // namespace sandbox
