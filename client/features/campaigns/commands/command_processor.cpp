#include "client/features/campaigns/commands/command_processor.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/util/json/json_extensions.h"
#include "client/features/campaigns/commands/command_rows.h"
#include "client/features/game_client/game_client.h"

namespace Kestrow::SDK::Services::Campaign {

using Diagnostics::CoreLogger;
using KestrowLib::GameClient;

CampaignManagerCommandProcessorService::CampaignManagerCommandProcessorService() {
    for (const auto& rows : {Commands::Screens(), Commands::Money(), Commands::Play()})
        for (const auto& [name, run] : rows) Add(std::string(name), Command::Free(run));
}

void CampaignManagerCommandProcessorService::ProcessCommand(const std::string& name, const engine::Table& content,
                                                            const engine::Table& data) {
    using Extensions::JSONExtensions::ToJSONString;
    CoreLogger::Campaigns().Debug()(
        ":CampaignCommandProcessor: Received command {0} with params: content [{1}] data [{2}]", name,
        ToJSONString(content).value_or("?"), ToJSONString(data).value_or("?"));
    const auto command = commands_.find(name);
    if (command != commands_.end() && command->second.IsAlive()) {
        const Command run = command->second;
        return run(content, data);
    }
    CoreLogger::Campaigns().Warning()("The command '{0}' isn't one of this game", name);
    if (GameClient* const game = GameClient::Get()) game->ProcessCommand(name, content);
}

engine::Task<bool> CampaignManagerCommandProcessorService::ProcessNativeCommand(std::string name) {
    const auto known = questions_.find(name);
    if (known == questions_.end()) {
        CoreLogger::Campaigns().Warning()("The question '{0}' isn't one of this game", name);
        co_return false;
    }
    const Question ask = known->second;
    engine::CompletionSource<bool> answer;
    const engine::Task<bool> answered = answer.Task();
    ask(std::move(answer));
    try {
        co_return co_await answered;
    } catch (const std::exception& error) {
        CoreLogger::Campaigns().Warning()("Nobody answers the question '{0}': {1}", name, error.what());
    }
    co_return false;
}

}  // namespace Kestrow::SDK::Services::Campaign
