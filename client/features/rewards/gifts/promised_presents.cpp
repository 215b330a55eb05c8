#include "client/features/rewards/gifts/promised_presents.h"

#include <algorithm>
#include <optional>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/features/game_client/game_client.h"
#include "client/features/rewards/gifts/promotions.h"
#include "client/servers/settings/prefs.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/travel/way_in.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

constexpr float ShortestPause = 15, LongestPause = 600;  ///< seconds between two tries

std::int64_t PlayerId() { return IGameClient::Current().GetPlayerKestrowId(); }

/// What is promised to one player, by the names of the promotions.
class Promises {
public:
    explicit Promises(std::int64_t player) : key_("presents.promised." + std::to_string(player)) {}

    std::string First() const {
        const engine::Table all = Prefs::Get(key_, engine::Table());
        return all.IsEmpty() ? std::string() : all.begin()->first;
    }
    /// False when it is promised already.
    bool Add(const std::string& promotion) const {
        engine::Table all = Prefs::Get(key_, engine::Table());
        if (all.Contains(promotion)) return false;
        all.Set(promotion, true);
        Keep(all);
        return true;
    }
    void Remove(const std::string& promotion) const {
        engine::Table all = Prefs::Get(key_, engine::Table());
        all.Remove(promotion);
        Keep(all);
    }

private:
    void Keep(const engine::Table& all) const {
        all.IsEmpty() ? Prefs::DeleteKey(key_) : Prefs::Set(key_, all);
        Prefs::Save(true);
    }

    const std::string key_;
};

/// Nothing as long as the backend doesn't answer. Ends with the player: the promise stays, and the next one has no part
/// in it.
engine::Task<std::optional<FastPromoResponse>> Ask(std::string promotion) {
    const Promises promises(PlayerId());
    std::optional<FastPromoResponse> answer;
    try {
        answer = co_await OpenPromo(promotion);
    } catch (const engine::OperationCanceledException&) {
        throw;
    } catch (const std::exception& error) {
        KWLog::W(CommonLogCategories::HTTP)("The present {0} has to wait: {1}", promotion, error.what());
    }
    if (answer) promises.Remove(promotion);
    co_return answer;
}

}  // namespace

PromisedPresents& PromisedPresents::Current() { return engine::Application::Current().Get<PromisedPresents>(); }

void PromisedPresents::Start() { Events::GlobalEventManager::AddListener<&PromisedPresents::OnLogin>(this); }

engine::Task<> PromisedPresents::Give(std::string promotion) {
    const bool isNew = Promises(PlayerId()).Add(promotion);
    const auto answer = co_await Ask(promotion);
    if (!answer) {
        const ILocales& texts = ILocales::Current();
        IToasts::Current().FireErrorToast(texts.Get("CollectGiftPopup.Failed"),
                                          texts.Get("CollectGiftPopup.FailedMessage"));
        GiveTheRest();
        co_return;
    }
    // The call before, which seemed to have failed, may have brought it.
    const bool isThereAlready = !isNew && answer->Status == FastPromoResponse::PromoStatus::KO_ALREADY_GRANTED;
    GameClient* const game = GameClient::Get();
    if (game && !isThereAlready) game->ProcessFastPromoResponse(*answer);
}

engine::Task<> PromisedPresents::GiveTheRest() {
    const int player = ILoginState::Current().PlayerNumber();
    if (std::exchange(receiver_, player) == player) co_return;
    co_await AfterTheWayIn();
    const Promises promises(PlayerId());
    float pause = ShortestPause;
    for (std::string next = promises.First(); !next.empty(); next = promises.First()) {
        co_await engine::Delay(pause);
        if (player != ILoginState::Current().PlayerNumber()) co_return;
        const auto answer = co_await Ask(next);
        pause = answer ? 0 : std::min(2 * std::max(pause, ShortestPause), LongestPause);
    }
    if (receiver_ == player) receiver_ = Nobody;
}

}  // namespace KestrowLib
