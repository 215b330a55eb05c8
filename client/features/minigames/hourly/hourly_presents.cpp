#include "client/features/minigames/hourly/hourly_presents.h"

#include <algorithm>

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/features/lobby/doors.h"
#include "client/features/minigames/records/api.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/travel/way_in.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

HourlyPresents& HourlyPresents::Current() { return engine::Application::Current().Get<HourlyPresents>(); }

void HourlyPresents::Start() {
    Events::GlobalEventManager::AddListener<&HourlyPresents::OnLogin>(this);
    Events::GlobalEventManager::AddListener<&HourlyPresents::OnLogout>(this);
    Events::GlobalEventManager::AddListener<&HourlyPresents::OnTaken>(this);
}

engine::Task<> HourlyPresents::AskOnceThere() {
    const int question = ++questions_;
    co_await AfterTheWayIn();
    if (question == questions_) Refresh();
}

void HourlyPresents::Forget() {
    ++questions_;
    again_.Settle();
    presents_ = {};
    Tell();
}

void HourlyPresents::Refresh() {
    ++questions_;
    const auto& settings = Settings::DefaultGameServerSettings::Current().StoreHourlyBonus;
    presents_[0].uid = settings.UidStoreHourlyBonusCoins;
    presents_[1].uid = settings.UidStoreHourlyBonusCredits;
    for (std::size_t i = 0; i < presents_.size(); ++i)
        if (!presents_[i].uid.empty()) Follow(i);
}

/// Until it can be taken.
engine::Task<> HourlyPresents::Follow(std::size_t index) {
    const int question = questions_;
    const std::string uid = presents_[index].uid;
    while (question == questions_) {
        REST::Minigames::ExtrabonusResponseWrapper state;
        bool isKnown = true;
        try {
            state = co_await REST::Minigames::Api::GetExtrabonus(uid);
        } catch (const std::exception&) {  // the log has why
            isKnown = false;
        }
        if (question != questions_) co_return;
        presents_[index].canBeTaken = state.CanCollect;
        Tell();
        if (!isKnown) co_return again_.Later();
        if (state.CanCollect || state.NextCollect == 0) co_return;
        const std::int64_t due = TimeUtils::CurrentAdjustedServerTimeMillis() + state.TimeToWait();
        const std::function<bool()> isDue = [this, question, due] {
            return question != questions_ || TimeUtils::CurrentAdjustedServerTimeMillis() >= due;
        };
        co_await engine::Until(isDue);
    }
}

void HourlyPresents::Tell() {
    Doors::Current().SetBadge("shop", int(std::ranges::count(presents_, true, &Present::canBeTaken)));
    OnChanged.InvokeSafe();
}

}  // namespace KestrowLib
