#include "client/servers/net/rest/loading_cover.h"

#include <utility>

#include "client/base/core/neighbours/i_loading_popup.h"
#include "client/base/core/neighbours/i_traveler.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

LoadingCover::LoadingCover() {
    if (ITraveler::Current().IsOnTheWay()) return;
    static int covers = 0;
    waiter_ = "Call " + std::to_string(++covers);
    ILoadingPopup::Current().ShowLoadingPopup(waiter_);
    HideInTime();
}

engine::Task<> LoadingCover::HideInTime() {
    co_await engine::Delay(LongestWait);
    Hide();
}

void LoadingCover::Hide() {
    if (!waiter_.empty()) ILoadingPopup::Current().HideLoadingPopup(std::exchange(waiter_, {}));
}

}  // namespace KestrowLib
