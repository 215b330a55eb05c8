#pragma once

#include <functional>
#include <optional>

#include "client/base/core/events/player_events.h"
#include "client/base/core/react/event.h"
#include "client/features/battle_pass/season/battle_pass_records.h"
#include "client/features/goods/inventory/granted_items.h"
#include "client/servers/net/requests/ask_again.h"
#include "client/servers/net/rest/rest_exceptions.h"
#include "engine/tasks/cancellation.h"
#include "engine/tasks/task.h"

namespace Kestrow::SDK::Services::Feature::BattlePass {

/// The backend has paid that reward before.
class BattlePassMilestoneAlreadyCollectedException : public Kestrow::SDK::Http::Exceptions::RestResponseException {
public:
    using RestResponseException::RestResponseException;
};
/// The player can't go on along the path, as the backend sees it.
class BattlePassUnableToAdvancePathException : public Kestrow::SDK::Http::Exceptions::RestResponseException {
public:
    using RestResponseException::RestResponseException;
};

/// What came of a wish: an error for the log, or nothing and what the player has got.
struct BattlePassResponse {
    std::string Error;
    std::vector<Models::Benefit> Benefits;
    bool IsUnknown = false;  ///< with an error: it may have been done all the same

    bool HasError() const { return !Error.empty(); }
    std::optional<bool> IsDone() const { return IsUnknown ? std::nullopt : std::optional(!HasError()); }
};

/// The season and the player's way along its path.
struct BattlePassStatus {
    enum class State { Advanceable, NoAdvanceable };

    Models::ActiveBattlePassResponse ActiveBattlePass;
    std::int32_t ProgressPriceAmount = 0;  ///< of the next step
    std::int32_t UnlockPriceAmount = 0;    ///< to skip it
    std::int64_t EndDate = 0;              ///< of the season, in milliseconds on the server's clock

    const Models::BattlePassDto& Season() const { return ActiveBattlePass.BattlePass; }
    const Models::UserBattlePassDto& User() const { return ActiveBattlePass.UserBattlePass; }
    const std::vector<Models::BattlePassMilestoneDto>& Milestones() const {
        return ActiveBattlePass.UserPath.Milestones;
    }

    State CurrentState() const {
        return User().CurrentMilestone >= std::int32_t(Milestones().size()) ? State::NoAdvanceable : State::Advanceable;
    }
    bool BattlePassCompleted() const { return CurrentState() == State::NoAdvanceable; }
    /// Below 0 once the season is over.
    std::int64_t GetRemainingTimeForExpiration() const;
    /// What the player has towards the next step.
    std::int64_t GetCurrentMilestoneProgression() const;
    bool HasEnoughUnlockCurrency() const;
};

/// Knows the season's pass, as the backend told it last, and walks along its path: by itself with what matches bring,
/// and for money when the player wants to. One wish after the other; none throws.
///   const auto response = co_await BattlePassService::Get().RequestUnlock();
class BattlePassService : public virtual engine::Tracked {
public:
    using Response = engine::Task<BattlePassResponse>;

    static BattlePassService& Get();
    /// Once the services are there. Without the feature "battle.pass.enabled" there is no pass.
    void Start();

    /// None before the first answer. Later the last one, also when its season is over.
    const BattlePassStatus* Status() const { return status_ ? &*status_ : nullptr; }
    bool IsBattlePassActive() const;

    /// Asks only when nothing is known, or what is known is over; or in any case.
    Response GetBattlePassStatus(bool forceUpdate = false);
    Response RequestAdvance();
    /// Pays for the next milestone.
    Response RequestUnlock();
    Response RequestCollect(std::int32_t milestone, bool premium);

    /// The player looks at the season: it stays as it is until he is done.
    void HoldBattlePassStatusAfterExpiration() { isHeld_ = true; }
    void ReleaseBattlePassStatusAfterExpiration() { isHeld_ = false; }

    React::Event<> Activated, Advanced, UpdatedToPremium, Expired, RewardCollected;

private:
    /// The next wish waits for its end.
    struct Turn {
        engine::CompletionSource<> end;
        ~Turn() { end.Complete(); }
    };
    /// Ends with the wish before it.
    engine::Task<> Begin(const Turn& turn) { return std::exchange(last_, turn.end.Task()); }

    /// Within the turn of whoever needs it. The error, or nothing.
    engine::Task<std::string> Fetch();
    /// After a wish that failed. When only its answer got lost it was done, as `isDone` finds in what the backend has.
    Response FindOut(std::string error, bool isRefused, std::function<bool()> isDone);
    Response Step(bool isPaid);
    void TellDoor() const;

    engine::Task<> Expire(engine::CancellationToken isLatest);
    void OnCurrency(const KestrowLib::Events::UserCurrencyUpdatedEvent& event);
    void OnGranted(const Items::Events::GrantInventoryItemsEvent& event);
    engine::Task<> BecomePremium();
    void OnPlayerGone();
    void OnLogin();
    void OnLocalesUpdated(const std::string& language);

    std::optional<BattlePassStatus> status_;
    engine::Task<> last_ = engine::Task<>::Done();  ///< the end of the newest wish
    engine::CancellationSource player_;             ///< as long as the same one plays
    engine::CancellationSource nextFetch_;          ///< at the end of the season
    KestrowLib::AskAgain again_{{*this, [this] { GetBattlePassStatus(true); }}};
    bool isHeld_ = false;
    bool wasShown_ = false;  ///< the pass of whoever has gone
    std::string language_;   ///< in which the season was asked for
};

}  // namespace Kestrow::SDK::Services::Feature::BattlePass
