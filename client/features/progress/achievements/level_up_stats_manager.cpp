#include "client/features/progress/achievements/level_up_stats_manager.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

std::string PathOf(const char* call) {
    return RESTClient::MakePath(call, {ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel()});
}
engine::Table QueryOf(LevelUpType type) { return {{"type", Kestrow::SDK::Extensions::EnumExtensions::ToString(type)}}; }

}  // namespace

std::vector<engine::EnumValue> EnumNames(LevelUpType*) { return {{"None", 0}, {"EXTRA_PRIZE", 1}}; }
std::vector<engine::EnumValue> EnumNames(LevelUpStatsBenefit::BenefitType*) {
    return {{"None", 0}, {"DAILY_BONUS", 1}};
}

void LevelUpStatsBenefit::UpdateObject(const ServerObject& source) {
    source.Read("benefit", Benefit);
    Type = source.GetEnumFromStr("type", BenefitType::None);
}

void LevelUpStats::UpdateObject(const ServerObject& source) {
    Id = source.GetInt("id", -1);
    MinPoints = source.GetInt("minPoints", 0);
    CurrentPoints = source.GetInt("currentPoints", 0);
    source.Read("benefits", Benefits);
}

LevelUpStatsManager& LevelUpStatsManager::Current() {
    return engine::Application::Current().Get<LevelUpStatsManager>();
}

LevelUpStatsManager::Place LevelUpStatsManager::PlaceOf(LevelUpType type) {
    return {IGameClient::Current().GetPlayerKestrowId(), type};
}

engine::Task<> LevelUpStatsManager::UpdateLevelUpStats(LevelUpType type) {
    const Place place = PlaceOf(type);
    try {
        const std::string path = PathOf("/levelup/{0}/{1}/user");
        const engine::Table query = QueryOf(type);
        const LevelUpStats told = co_await Backend::Get<LevelUpStats>(path, query);
        std::optional<LevelUpStats> former;
        if (const auto known = levelUpStatsUser_.find(place); known != levelUpStatsUser_.end()) former = known->second;
        if (former && former->Id == told.Id && former->CurrentPoints == told.CurrentPoints) co_return;
        levelUpStatsUser_[place] = told;
        OnLevelUpStatsUpdated.InvokeSafe(type, former);
    } catch (const engine::OperationCanceledException&) {
        co_return;  // somebody else plays by now
    } catch (const std::exception& error) {
        Kestrow::SDK::Diagnostics::CoreLogger::Http().Error()("Error receiving levelUp stats: {0}", error.what());
    }
}

std::optional<LevelUpStats> LevelUpStatsManager::GetLevelUpStatsUser(LevelUpType type, bool forceRequest) {
    const auto known = levelUpStatsUser_.find(PlaceOf(type));
    const auto found = known == levelUpStatsUser_.end() ? std::nullopt : std::optional(known->second);
    if (forceRequest || !found) UpdateLevelUpStats(type);
    return found;
}

engine::Task<std::vector<LevelUpStats>> LevelUpStatsManager::GetLevelUpStats(LevelUpType type) {
    if (const auto known = levelUpStats_.find(type); known != levelUpStats_.end()) co_return known->second;
    const std::string path = PathOf("/levelup/{0}/{1}");
    const engine::Table query = QueryOf(type);
    const std::vector<LevelUpStats> told = co_await Backend::Get<std::vector<LevelUpStats>>(path, query);
    levelUpStats_[type] = told;
    co_return told;
}

engine::Task<std::int32_t> LevelUpStatsManager::GetNextLevelUpPointsNeeded(LevelUpType type, std::int32_t statsId) {
    const std::vector<LevelUpStats> steps = co_await GetLevelUpStats(type);
    if (steps.empty()) co_return 0;
    const auto own = std::ranges::find(steps, statsId, &LevelUpStats::Id);
    if (own == steps.end()) co_return steps.front().MinPoints;
    co_return (own + 1 == steps.end() ? own : own + 1)->MinPoints;
}

}  // namespace KestrowLib
