#include "client/features/rewards/gifts/promised_presents.h"

#include <openssl/rand.h>

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/base/util/text/cipher_ext.h"
#include "client/base/util/text/string_utils.h"
#include "client/features/game_client/game_client.h"
#include "client/features/rewards/gifts/promotions.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/settings/prefs.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/travel/way_in.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

using engine::Table;
using engine::Task;
using Kestrow::SDK::Http::Exceptions::RestResponseException;
using Reward = PromisedPresents::Reward;
using Extensions::MiscExt::GetBool;
using Extensions::MiscExt::GetString;

constexpr float ShortestPause = 15, LongestPause = 600;  ///< seconds between two tries

std::int64_t PlayerId() { return IGameClient::Current().GetPlayerKestrowId(); }

/// By which the backend knows a call again. No two runs may draw the same one, as they may with the game's own chance.
std::string NewKey() {
    std::string bytes(16, '\0');
    const bool isDrawn = RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(bytes.size())) == 1;
    return isDrawn ? Kestrow::SDK::Converters::HexConverter::ToString(bytes) : StringUtils::NewGuid();
}

/// As the device keeps it.
Table CallOf(const Reward& reward) {
    return {{"key", NewKey()},
            {"path", reward.path},
            {"query", reward.query},
            {"isGet", reward.isGet},
            {"moment", reward.moment}};
}
Table CallOf(const std::string& promotion) {
    const auto [path, query] = PromoCall(promotion);
    return CallOf(Reward{.path = path, .query = query});
}

/// What is promised to one player: presents by their promotions, whatever else by the key of its call.
class Promises {
public:
    explicit Promises(std::int64_t player) : key_("presents.promised." + std::to_string(player)) {}

    Table All() const { return Prefs::Get(key_, Table()); }
    bool Contains(const std::string& name) const { return All().Contains(name); }
    /// Unless it is there already.
    void Add(const std::string& name, const Table& call) const {
        Table all = All();
        if (all.Add(name, call)) Keep(all);
    }
    void Remove(const std::string& name) const {
        Table all = All();
        if (all.Remove(name)) Keep(all);
    }
    /// Early versions of the game kept the names of promotions alone.
    Table CallFor(const std::string& name) const {
        const Table all = All();
        const Table* const call = std::as_const(all)[name].If<Table>();
        return call ? *call : CallOf(name);
    }

private:
    void Keep(const Table& all) const {
        all.IsEmpty() ? Prefs::DeleteKey(key_) : Prefs::Set(key_, all);
        Prefs::Save(true);
    }

    const std::string key_;
};

Task<Table> Send(const Table& call) {
    const std::string key = GetString(call, "key"), path = GetString(call, "path");
    const Table* const kept = call["query"].If<Table>();
    Table query = kept ? *kept : Table();
    if (!GetBool(call, "isGet")) return Backend::PostByKey<Table>(key, path, query);
    query.Set("kestrowToken", RESTClient::GetKestrowToken());
    return Backend::GetByKey<Table>(key, path, query);
}

/// In the backend's own words: it would say so again.
bool IsRefusedForGood(const std::exception& error) {
    if (!Kestrow::SDK::Http::Exceptions::IsRefusal(error)) return false;
    const IRESTClientResponse& answer = *dynamic_cast<const RestResponseException&>(error).Response;
    const auto& words = answer.GetResultHash();
    return words && words->Contains("errorCode");
}

/// Nothing as long as the backend doesn't answer. Ends with the player: the promise stays, and the next one has no part
/// in it.
Task<std::optional<Table>> Ask(std::string name) {
    const Promises promises(PlayerId());
    try {
        const Task<Table> call = Send(promises.CallFor(name));
        const Table answer = co_await call;
        promises.Remove(name);
        co_return answer;
    } catch (const engine::OperationCanceledException&) {
        throw;
    } catch (const std::exception& error) {
        KWLog::W(CommonLogCategories::HTTP)("The present {0} has to wait: {1}", name, error.what());
        if (!IsRefusedForGood(error)) co_return std::nullopt;
        promises.Remove(name);
        throw;
    }
}

/// When it was asked for before, the call that seemed to have failed may have brought it.
void SayWhyNot(const FastPromoResponse& response, bool isNew) {
    const bool isThereAlready = !isNew && response.Status == FastPromoResponse::PromoStatus::KO_ALREADY_GRANTED;
    GameClient* const game = GameClient::Get();
    if (game && !isThereAlready) game->ProcessFastPromoResponse(response);
}

}  // namespace

PromisedPresents& PromisedPresents::Current() { return engine::Application::Current().Get<PromisedPresents>(); }

void PromisedPresents::Start() { Events::GlobalEventManager::AddListener<&PromisedPresents::OnLogin>(this); }

bool PromisedPresents::IsOwed(const std::string& moment) {
    const Table all = Promises(PlayerId()).All();
    return std::ranges::any_of(all, [&](const auto& promise) {
        const Table* const call = promise.second.template If<Table>();
        return call && GetString(*call, "moment") == moment;
    });
}

Task<> PromisedPresents::Give(std::string promotion) {
    const Promises promises(PlayerId());
    const bool isNew = !promises.Contains(promotion);
    FastPromoResponse response;  // of a promotion that nobody knows
    try {
        promises.Add(promotion, CallOf(promotion));
        const std::optional<Table> answer = co_await AskNow(promotion);
        if (!answer) co_return IToasts::Current().SayThatItComesLater();
        response = FromJson<FastPromoResponse>(*answer);
    } catch (const engine::OperationCanceledException&) {
        throw;
    } catch (const std::exception&) {  // the log has it
    }
    SayWhyNot(response, isNew);
}

Task<std::optional<Table>> PromisedPresents::Claim(Reward reward) {
    const Table call = CallOf(reward);
    const std::string name = GetString(call, "key");
    Promises(reward.player).Add(name, call);
    if (reward.player != PlayerId()) co_return std::nullopt;
    co_return co_await AskNow(name);
}

/// What doesn't come is asked for again.
Task<std::optional<Table>> PromisedPresents::AskNow(std::string name) {
    const std::optional<Table> answer = co_await Ask(name);
    if (!answer) {
        pause_ = ShortestPause;
        GiveTheRest();
    }
    co_return answer;
}

Task<> PromisedPresents::GiveTheRest() {
    const int player = ILoginState::Current().PlayerNumber();
    if (std::exchange(receiver_, player) == player) co_return;
    co_await AfterTheWayIn();
    const Promises promises(PlayerId());
    pause_ = ShortestPause;
    for (Table waiting = promises.All(); !waiting.IsEmpty(); waiting = promises.All()) {
        const double begin = engine::GameSeconds();
        const std::function<bool()> isDue = [this, begin] { return engine::GameSeconds() >= begin + pause_; };
        co_await engine::Until(isDue);
        if (player != ILoginState::Current().PlayerNumber()) co_return;
        pause_ = std::clamp(2 * pause_, ShortestPause, LongestPause);
        for (const auto& [name, call] : waiting) {
            if (!promises.Contains(name)) continue;
            FastPromoResponse response;  // of a promotion that nobody knows
            try {
                const std::optional<Table> answer = co_await Ask(name);
                if (!answer) continue;
                response = FromJson<FastPromoResponse>(*answer);
            } catch (const engine::OperationCanceledException&) {
                throw;
            } catch (const std::exception&) {  // the log has it: nothing will come of this one
            }
            const Table* const kept = call.If<Table>();
            const bool isPromotion = !kept || GetString(*kept, "key") != name;
            if (isPromotion) SayWhyNot(response, false);
        }
    }
    if (receiver_ == player) receiver_ = Nobody;
}

}  // namespace KestrowLib
