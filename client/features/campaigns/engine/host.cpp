#include "client/features/campaigns/engine/host.h"

#include "client/features/campaigns/pages/viewer.h"

namespace Kestrow::SDK::Campaign {
namespace {

class CampaignManagerEmptyCommandProcessor : public ICampaignManagerCommandProcessor {
public:
    void Add(const std::string&, Command) override {}
    void AddNative(const std::string&, Question) override {}
    void ProcessCommand(const std::string&, const engine::Table&, const engine::Table&) override {}
    engine::Task<bool> ProcessNativeCommand(std::string) override { return engine::Task<bool>::Done(false); }
};

}  // namespace

void ICampaignManagerWebView::Describe(engine::ClassBuilder<ICampaignManagerWebView>& type) {
    type.With(KestrowLib::IOC::ServiceAttribute().Null<CampaignManagerGenericWebView>());
}
void ICampaignManagerCommandProcessor::Describe(engine::ClassBuilder<ICampaignManagerCommandProcessor>& type) {
    type.With(KestrowLib::IOC::ServiceAttribute().Null<CampaignManagerEmptyCommandProcessor>());
}

}  // namespace Kestrow::SDK::Campaign
