#pragma once

#include <map>

#include "client/features/campaigns/engine/host.h"

namespace Kestrow::SDK::Services::Campaign {

class CampaignManagerCommandProcessorService : public SDK::Campaign::ICampaignManagerCommandProcessor {
public:
    CampaignManagerCommandProcessorService();

    void Add(const std::string& name, Command command) override { commands_[name] = std::move(command); }
    void AddNative(const std::string& name, Question question) override { questions_[name] = std::move(question); }
    void ProcessCommand(const std::string& name, const engine::Table& content, const engine::Table& data) override;
    engine::Task<bool> ProcessNativeCommand(std::string name) override;

private:
    std::map<std::string, Command> commands_;
    std::map<std::string, Question> questions_;
};

}  // namespace Kestrow::SDK::Services::Campaign
