#include "client/features/rewards/gifts/gift_manager.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

std::string PathOf(const char* call) {
    return RESTClient::MakePath("/game/gift/{0}/{1}/",
                                {ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel()}) +
           call;
}

bool CanHandleGifts() {
    const auto* const scene = CurrentScene::Get();
    return scene && !ICurrentScene::Current().IsLogin() && scene->CanHandleGifts();
}

IShowGiftService& Display() { return IOC::ActiveContainer::Resolve<IShowGiftService>().Service(); }

}  // namespace

void DefaultGiftManager::Start() {
    if (!Settings::BaseGameSettings::Current().AutoSubscribeToGiftCheck) return;
    GameController::OnPostAwake().AddListener<&DefaultGiftManager::OnControllerReady>(this);
    OnControllerReady();
}

void DefaultGiftManager::OnControllerReady() {
    if (auto* const controller = GameController::Instance())
        controller->OnGiftsCounted.AddListener<&DefaultGiftManager::CheckForGifts>(this);
}

int DefaultGiftManager::CountKnown() const {
    return int(std::ranges::count_if(known_, [](const auto& gift) { return !gift.second.expired(); }));
}

void DefaultGiftManager::CheckForGifts(int count) {
    const std::pair now{IGameClient::Current().GetPlayerKestrowId(), count};
    const bool isFirst = !counted_ || counted_->first != now.first;
    const bool isNews = std::exchange(counted_, now) != now;
    const double waited = engine::Application::Current().Clock().PreciseTime() - lastCheck_;
    const bool isMissing = count > CountKnown() && (isNews || waited >= SECONDS_BETWEEN_CHECKS);
    if (!isFirst && !isMissing) return;
    isDue_ = true;
    Refresh();
}

engine::Task<> DefaultGiftManager::Refresh() {
    if (std::exchange(isRefreshing_, true)) co_return;
    const std::function<bool()> canAsk = CanHandleGifts;
    while (isDue_) {
        co_await engine::Until(canAsk);
        isDue_ = false;
        lastCheck_ = engine::Application::Current().Clock().PreciseTime();
        try {
            const std::string path = PathOf("list/");
            const engine::ValueList gifts = co_await Backend::Get<engine::ValueList>(path);
            Queue(gifts);
        } catch (const engine::OperationCanceledException&) {
            // Somebody else plays by now, whose gifts are counted anew.
        } catch (const std::exception& error) {
            // The next count comes within a minute.
            KWLog::W(CommonLogCategories::RESTClient)("Error getting gifts: {0}", error.what());
        }
    }
    isRefreshing_ = false;
}

void DefaultGiftManager::Queue(const engine::ValueList& gifts) {
    std::erase_if(known_, [](const auto& gift) { return gift.second.expired(); });
    std::vector<std::shared_ptr<GiftModel>> fresh;
    ServerArray(engine::Value(gifts)).Read(fresh);
    std::erase_if(fresh, [this](const auto& gift) { return !known_.emplace(gift->Id, gift).second; });
    if (fresh.empty()) return;
    const std::vector<GiftPtr> shown(fresh.begin(), fresh.end());
    if (auto* const scene = CurrentScene::Get()) scene->OnGiftsPreCollection(shown);
    Events::GlobalEventManager::TriggerEvent(PreCollectGiftsEvent(shown));
    for (const GiftPtr& gift : shown) {
        Kestrow::SDK::Views::ScreenQueue::Current().Add(
            *this, [this, gift] { return OpenOneGift(gift); }, ScreenMoment::InLobby);
    }
}

/// What isn't shown now is asked for again.
engine::Task<> DefaultGiftManager::OpenOneGift(GiftPtr gift) {
    const auto* const scene = CurrentScene::Get();
    if (!scene || scene->MustBlockGiftPopups()) return engine::Task<>::Done();
    const std::string message = gift->CustomMessage();
    return Display().ShowGift(std::move(gift), message, {*this, [this](const GiftPtr& taken) { CollectGift(taken); }});
}

/// Whether the backend has given it; none when nobody knows. A call that failed may have brought it all the same: then
/// it doesn't wait any more.
engine::Task<std::optional<bool>> DefaultGiftManager::Collect(std::int32_t id) {
    try {
        const std::string path = PathOf("collect/");
        const engine::Table query{{"idGift", std::to_string(id)}};
        co_await Backend::Post(path, query);
        co_return true;
    } catch (const engine::OperationCanceledException&) {
        throw;  // somebody else plays by now
    } catch (const std::exception& error) {
        KWLog::W(CommonLogCategories::RESTClient)("Error accepting gift: {0}", error.what());
        if (Kestrow::SDK::Http::Exceptions::IsRefusal(error)) co_return false;
    }
    try {
        const std::string path = PathOf("list/");
        const engine::ValueList waiting = co_await Backend::Get<engine::ValueList>(path);
        std::vector<std::shared_ptr<GiftModel>> gifts;
        ServerArray(engine::Value(waiting)).Read(gifts);
        co_return std::ranges::none_of(gifts, [id](const auto& gift) { return gift->Id == id; });
    } catch (const engine::OperationCanceledException&) {
        throw;
    } catch (const std::exception&) {
        co_return std::nullopt;
    }
}

engine::Task<> DefaultGiftManager::CollectGift(GiftPtr gift) {
    const std::optional<bool> isGiven = co_await Collect(gift->Id);
    const bool isCollected = isGiven.value_or(false);
    if (isCollected) {
        if (counted_) --counted_->second;
        IShowGiftService::TellReceived(gift->Give());
    } else if (CurrentScene::Get()) {
        const char* const text = isGiven ? "CollectGiftPopup.FailedMessage" : "LostAnswer.Unknown";
        Display().ShowError(ILocales::Current().Get(text));
    }
    Events::GlobalEventManager::TriggerEvent(PostCollectGiftEvent(gift, isCollected));
    if (auto* const scene = CurrentScene::Get(); scene && isCollected) scene->OnGiftCollected(*gift);
}

}  // namespace KestrowLib
