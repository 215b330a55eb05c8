#include "client/servers/net/rest/loading_cover.h"

#include <utility>

#include "client/base/core/neighbours/i_loading_popup.h"
#include "client/base/core/neighbours/i_traveler.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

std::shared_ptr<LoadingCover> LoadingCover::Share() {
    static std::weak_ptr<LoadingCover> current;
    auto cover = current.lock();
    if (!cover) current = cover = std::make_shared<LoadingCover>();
    return cover;
}

LoadingCover::LoadingCover() {
    if (ITraveler::Current().IsOnTheWay()) return;
    isShown_ = true;
    ILoadingPopup::Current().ShowLoadingPopup();
    HideInTime();
}

engine::Task<> LoadingCover::HideInTime() {
    co_await engine::Delay(LongestWait);
    Hide();
}

void LoadingCover::Hide() {
    if (std::exchange(isShown_, false) && !ITraveler::Current().IsOnTheWay())
        ILoadingPopup::Current().HideLoadingPopup();
}

}  // namespace KestrowLib
