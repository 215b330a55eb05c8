#include "client/features/rewards/chests/chests_manager.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/adverts/ad_service.h"
#include "client/features/lobby/doors.h"
#include "client/features/rewards/gifts/promised_presents.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/logged_call.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/net/rest/video_ads_api_requests.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/application.h"
#include "engine/culture/culture.h"

namespace KestrowLib {
namespace {

using engine::ValueList;
using Chest = ChestsManager::Chest;
using EquipmentType = ChestsManager::EquipmentType;
using Kestrow::SDK::ApiRest::Common::Models::Benefit;

constexpr const char* ChestPopup = "PopupPromo";

bool IsOfKind(const Chest& entry, EquipmentType kind) {
    const std::string tag = ChestsManager::GetEquipmentType(kind);
    return std::ranges::any_of(entry.Item.Types, [&](const auto& type) { return type.Id == tag; });
}

int UsesOf(const Chest& chest) { return std::clamp(chest.RemainingUses, 1, ChestsManager::MOST_AT_ONCE); }

std::string PathOf(const char* path) {
    return RESTClient::MakePath(path, {ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel()});
}

}  // namespace

ChestsManager& ChestsManager::Current() { return engine::Application::Current().Get<ChestsManager>(); }

void ChestsManager::Start() {
    TakeChests({});
    ConnectionEvents::OnLoginComplete.AddListener({*this, [this] {
                                                       isOffered_ = false;
                                                       GetChests();
                                                   }});
    ConnectionEvents::OnPlayerGone.AddListener({*this, [this] { TakeChests({}); }});
    IOC::ActiveContainer::Resolve<Events::ICommandService>()->Register<&ChestsManager::OnGranted>(this);
}

std::string ChestsManager::GetEquipmentType(EquipmentType kind) {
    constexpr const char* Names[] = {"pack", "packpowerup", "level", "chest"};
    return engine::Culture::Invariant().ToLower(ProjectSettings::GetGameName()) + "." + Names[int(kind)];
}

int ChestsManager::Count() const { return int(GetChestsQueue(EquipmentType::Chest).size()); }

std::vector<Chest> ChestsManager::GetChestsQueue(EquipmentType kind) const {
    std::vector<Chest> queue, again;
    for (const Chest& chest : chests_) {
        if (!IsOfKind(chest, kind)) continue;
        queue.push_back(chest);
        again.insert(again.end(), std::size_t(UsesOf(chest) - 1), chest);
    }
    queue.insert(queue.end(), again.begin(), again.end());
    if (kind == EquipmentType::Level) std::ranges::stable_sort(queue, {}, &Chest::GetLevel);
    return queue;
}

void ChestsManager::TakeChests(std::vector<Chest> chests) {
    chests_ = std::move(chests);
    Doors::Current().SetClosed("chests", Count() == 0);
    Doors::Current().SetBadge("chests", Count());
}

engine::Task<bool> ChestsManager::GetChests() {
    try {
        const std::string path = PathOf("/game/{0}/{1}/equipmentType");
        const engine::Table query{{"equipmentTypes", "chest"}};
        const ValueList answer = co_await Backend::Get<ValueList>(path, query);
        TakeChests(Chest::CreateFromArray(engine::Value(answer)));
        co_return true;
    } catch (const engine::OperationCanceledException&) {  // somebody else plays by now
        co_return false;
    } catch (const std::exception& error) {
        KWLog::E(CommonLogCategories::HTTP)("Error receiving chests: {0}", error.what());
        co_return false;
    }
}

engine::Task<std::vector<BenefitPtr>> ChestsManager::OpenChests(EquipmentType kind, bool openAll) {
    ValueList ids;
    std::vector<Chest> queue = GetChestsQueue(kind);
    queue.resize(std::min(queue.size(), std::size_t(openAll ? MOST_AT_ONCE : 1)));
    for (const Chest& chest : queue) ids.push_back(std::to_string(chest.Id));
    std::vector<BenefitPtr> benefits;
    if (ids.empty()) {
        KWLog::E(CommonLogCategories::HTTP)("There are no chests!");
        co_return benefits;
    }
    const std::string path = PathOf("/game/chest/{0}/{1}/open");
    const engine::Table query{{"chests", ids}};
    using Opened = Kestrow::SDK::ApiRest::Common::Models::OpenedChest;
    const auto call = Backend::Logged(Backend::Post<std::vector<Opened>>(path, query), "Error opening chests");
    const std::vector<Opened> opened = co_await call;
    for (const Opened& chest : opened)
        for (const auto& benefit : chest.Benefits) benefits.push_back(std::make_shared<Benefit>(benefit));
    std::vector<Chest> left = chests_;  // they may have been asked for meanwhile: without those that are open
    for (const Chest& chest : queue) {
        const auto held = std::ranges::find(left, chest.Id, &Chest::Id);
        if (held != left.end()) --held->RemainingUses;
    }
    std::erase_if(left, [](const Chest& chest) { return chest.RemainingUses <= 0; });
    TakeChests(std::move(left));
    GetChests();
    co_return benefits;
}

engine::Task<bool> ChestsManager::CheckForAllChests() {
    if (std::exchange(isChecking_, true)) co_return true;
    const bool isKnown = co_await GetChests();
    if (isKnown) {
        co_await ShowChests();
    }
    isChecking_ = false;
    co_return false;
}

/// Ends when the player has closed them.
engine::Task<> ChestsManager::ShowChests() {
    isOffered_ = false;
    if (Count() == 0 || !IPopups::Current().Open({.popup = ChestPopup, .unique = true})) co_return;
    const std::function<bool()> isClosed = [] { return !IPopups::Current().IsOpen(ChestPopup); };
    co_await engine::Until(isClosed);
}

engine::Task<std::optional<std::vector<BenefitPtr>>> ChestsManager::DoubleReward(std::vector<BenefitPtr> benefits) {
    const AdShowResult result = co_await AdService::Current().RequestAd(AdZone::FillMeters);
    if (result.Code == AdShowResultCode::Failed) throw engine::EngineException("There is no video");
    std::vector<BenefitPtr> prizes;
    if (result.Code != AdShowResultCode::Finished) co_return prizes;
    ValueList ids;
    for (const BenefitPtr& benefit : benefits) ids.push_back(std::to_string(benefit->Id));
    const PromisedPresents::Reward reward{.player = result.Ticket.KestrowId,
                                          .path = VideoAdsApiRequests::DoubleRewardPath(),
                                          .query = {{"zone", NameOf(AdZone::FillMeters)}, {"idBenefits", ids}},
                                          .isGet = true};
    const std::optional<engine::Table> answer = co_await PromisedPresents::Current().Claim(reward);
    if (!answer) co_return std::nullopt;
    std::vector<BenefitWrapper> told;
    for (const engine::Value& each : Extensions::MiscExt::GetList(*answer, "prizes")) {
        prizes.push_back(std::make_shared<Benefit>(FromJson<Benefit>(each)));
        told.push_back(BenefitWrapper::CreateOrEmpty(FromJson<engine::Table>(each)));
    }
    AdService::Current().OnRewarded.InvokeSafe(result.Ticket, told);
    co_return prizes;
}

/// By the time the player is free, those who had a chest open may have opened the new one with it.
engine::Task<> ChestsManager::ShowNewOnes() {
    const int known = Count();
    const bool isKnown = co_await GetChests();
    if (!isKnown || Count() <= known || std::exchange(isOffered_, true)) co_return;
    using Kestrow::SDK::Views::ScreenQueue;
    ScreenQueue::Current().Add(
        *this, [this] { return ShowChests(); }, ScreenMoment::InLobby);
}

}  // namespace KestrowLib
